// Title screen, which also shows the loading progress until the lobby opens.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Input,
  Instance,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { getMaxLength } from '../../../src/protocol/messages';
import { logo } from '../../art/logo';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../../art/svg';
import { createTitleBackground } from '../../art/titleBackground';
import { coin } from '../../art/treasure';
import { icon } from '../../uiKit/badges';
import { Checkbox, IconButton, PushButton, SquareButton } from '../../uiKit/buttons';
import { color } from '../../uiKit/palette';
import { barFill, barTrack, hudPanel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { DEFAULT_SERVER_STATE, SERVER_STATES, serverStateIcon } from './servers';

const [WIDTH, HEIGHT]: Vec2 = [640, 1136];
const titleImage = createTitleBackground();
const titleLogo = svgImage(600, 330, transform(logo('爪印王国'), { x: 300, y: 170 }));
const LOGO_NAMES = ['img_logodef', 'img_logopemu', 'img_logoH5'];

/** Background gradient until the image is loaded. */
const skyGradient = svgImage(
  8,
  160,
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#4648c2'],
      [0.28, '#7d78e8'],
      [0.46, '#e9a5c0'],
      [0.5, '#8fce5c'],
      [0.78, '#7cc04e'],
      [1, '#2f6a3c'],
    ]);
    return `<rect width="8" height="160" fill="${gradient}"/>`;
  }),
  { pixelRatio: 1 },
);

interface BackgroundProps {
  name: string;
  /** States of the controller "login" in which the image is visible. Default: all. */
  loginStates?: string[];
}
/** The image is larger than the standard size, so that it covers tall screens. */
const Background = ({ name, loginStates }: BackgroundProps) => (
  <DynamicImage
    name={name}
    fit="fill"
    position={[0, -titleImage.overscan]}
    size={titleImage.image.size}
    constraints="middle-middle"
    touchable={false}
    show={loginStates && { login: loginStates }}
  />
);

const LINK_STYLE = {
  fontSize: 19,
  weight: 700,
  color: color.gold,
  underline: true,
  outline: { width: 3, color: OUTLINE_COLOR },
};

/** Selected server with its status light, or the field for a nickname with the random button. */
const ServerOrNickname = () => [
  <Instance
    name="btn_changeZone"
    is="ServerButton"
    position={[130, 924]}
    constraints="bottom-bottom"
    show={{ showname: ['server'] }}
  />,
  <Image
    name="img_light"
    {...serverStateIcon('state')}
    position={[148, 942]}
    constraints="bottom-bottom"
    show={{ showname: ['server'] }}
  />,
  <Text
    name="txt_zoneName"
    {...style.name}
    valign="middle"
    position={[176, 924]}
    size={[240, 55]}
    autoSize="shrink"
    constraints="bottom-bottom"
    show={{ showname: ['server'] }}
  />,
  <Image
    name="img_name"
    src={hudPanel(20)}
    position={[130, 924]}
    size={[320, 61]}
    constraints="bottom-bottom"
    show={{ showname: ['nickname'] }}
  />,
  <Input
    name="txt_inputName"
    {...style.name}
    align="center"
    valign="middle"
    position={[146, 924]}
    size={[288, 55]}
    input={{
      placeholder: '请输入昵称',
      placeholderColor: '#b3adea',
      maxLength: getMaxLength('SetNickname', 'nickname'),
    }}
    constraints="bottom-bottom"
    show={{ showname: ['nickname'] }}
  />,
  <Instance
    name="btn_change"
    is="RandomNameButton"
    position={[458, 926]}
    constraints="bottom-bottom"
    show={{ showname: ['nickname'] }}
  />,
];

const Agreement = () => [
  <Instance
    name="btn_read"
    is="CheckBox"
    position={[118, 1074]}
    constraints="bottom-bottom"
    touchable={false}
  />,
  // Receives the taps. `btn_read` below it contains the saved consent, which the start button checks.
  <Instance name="btn_read2" is="CheckBox" position={[118, 1074]} constraints="bottom-bottom" />,
  <Text
    name="txt_read"
    text="已阅读并同意"
    {...style.caption}
    align="left"
    position={[156, 1074]}
    size={[120, 30]}
    constraints="bottom-bottom"
  />,
  <Instance
    name="btn_agreement0"
    is="TextButton"
    title="《用户协议》"
    position={[272, 1074]}
    constraints="bottom-bottom"
  />,
  <Text
    name="txt_and"
    text="和"
    {...style.caption}
    position={[390, 1074]}
    size={[20, 30]}
    constraints="bottom-bottom"
  />,
  <Instance
    name="btn_agreement1"
    is="TextButton"
    title="《隐私政策》"
    position={[410, 1074]}
    constraints="bottom-bottom"
  />,
];

const IN_SERVER_STATE = { login: ['server'] };

export const titleScreen = [
  <PushButton name="StartButton" kind="primary" size={[320, 84]} title="进入游戏" hasShine />,
  <IconButton name="SideButton" />,
  <Checkbox name="CheckBox" size={30} />,
  <SquareButton name="RandomNameButton" kind="secondary" iconName="game-die" />,
  <Component name="TextButton" size={[120, 30]} button>
    <Text name="title" {...LINK_STYLE} align="center" valign="middle" size={[120, 30]} constraints="width" />
  </Component>,
  <Component name="ServerButton" size={[380, 58]} button>
    <Image name="img_background" src={hudPanel(20)} size={[380, 61]} />
    <Text
      name="title"
      text="换区"
      {...style.hudGold}
      fontSize={23}
      align="right"
      position={[290, 0]}
      size={[72, 55]}
    />
  </Component>,
  <Component name="LoadingBar" size={[460, 28]} progress={{ title: 'percent' }}>
    <Image name="img_track" src={barTrack(28)} size={[460, 28]} />
    <Image name="bar" src={barFill('gold', 28)} position={[3, 3]} size={[454, 22]} />
    <Text name="title" {...style.hud} size={[460, 26]} />
    <Text name="txt_wait" text="正在集结英雄…" {...style.label} position={[0, -38]} size={[460, 30]} />
  </Component>,

  <Component name="LoginInterfacePanelSkin" id="tgclu" size={[WIDTH, HEIGHT]}>
    <StateController name="state" states={SERVER_STATES} selected={DEFAULT_SERVER_STATE} />
    <StateController name="login" states={['server', 'loading']} />
    {/* Whether the player selects a server, or enters a nickname. */}
    <StateController name="showname" states={['server', 'nickname']} />
    {/* Some platforms have their own logo. */}
    <StateController name="platformLogo" states={['default', 'pemuwx', 'orvaH5']} />
    {/* Visible until the title image is loaded. */}
    <Image
      name="img_placeholder"
      src={skyGradient}
      position={[0, -titleImage.overscan]}
      size={titleImage.image.size}
      constraints="middle-middle"
    />
    {/* Code loads the title image into both. */}
    <Background name="img_bg" />
    <Background name="img_bg2" loginStates={['loading']} />
    {/* Darkens the lower part of the image, so that texts on it are readable. */}
    <Image
      name="img_bottomGradient"
      src={titleImage.bottomGradient}
      position={[0, HEIGHT - 292]}
      size={[WIDTH, 292]}
      constraints="bottom-bottom"
    />
    {LOGO_NAMES.map((name, state) => (
      <Image name={name} src={titleLogo} position={[20, 2]} show={{ platformLogo: [state] }} />
    ))}
    <Text
      name="txt_ver"
      {...style.caption}
      fontSize={18}
      align="left"
      position={[12, HEIGHT - 38]}
      size={[100, 24]}
      constraints="bottom-bottom"
    />
    <Instance
      name="btn_notice"
      is="SideButton"
      title="公告"
      icon={icon('megaphone', 44)}
      position={[562, 310]}
      show={IN_SERVER_STATE}
    />
    {/* Age rating notice. */}
    <Instance
      name="btn_tips"
      is="SideButton"
      title="适龄"
      icon={icon('locked-with-key', 44)}
      position={[562, 396]}
      show={IN_SERVER_STATE}
    />
    {/* Health advice, which depends on the platform. */}
    <DynamicImage
      name="img_advice"
      fit="contain"
      position={[120, 1104]}
      size={[400, 26]}
      constraints="bottom-bottom"
      touchable={false}
      show={IN_SERVER_STATE}
    />
    <Group name="gp_start" show={IN_SERVER_STATE}>
      <ServerOrNickname />
      <Instance name="btn_startGame" is="StartButton" position={[160, 986]} constraints="bottom-bottom" />
    </Group>
    <Group name="gp_privacy" show={IN_SERVER_STATE}>
      <Agreement />
    </Group>
    <Instance
      name="sp_bar"
      is="LoadingBar"
      position={[90, 1030]}
      constraints="bottom-bottom"
      show={{ login: ['loading'] }}
    />
  </Component>,

  /** Rotating coin as loading indicator. */
  <Component name="LoadingPanelSkin" id="tgclr" size={[120, 120]}>
    <Image
      name="image"
      src={svgImage(84, 84, transform(coin(), { scale: 84 / 37 }), { topLeft: [-42, -42] })}
      position={[18, 18]}
      pivot={[0.5, 0.5]}
    />
    <Transition
      name="group1"
      steps={[
        { startMs: 0, target: 'image', prop: 'scale', from: [1, 1], to: [0.08, 1], ms: 280, ease: 'sineIn' },
        {
          startMs: 280,
          target: 'image',
          prop: 'scale',
          from: [0.08, 1],
          to: [1, 1],
          ms: 280,
          ease: 'sineOut',
        },
        { startMs: 560, target: 'image', prop: 'scale', from: [1, 1], to: [1, 1], ms: 240 },
      ]}
    />
  </Component>,
];
