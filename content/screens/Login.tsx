// Everything before the lobby: the title screen, zone choice, notices and agreements.

import {
  Component,
  Controller,
  Group,
  Image,
  Input,
  List,
  Loader,
  Package,
  PictureItem,
  RichText,
  Text,
  Transition,
  Use,
} from '#screen/elements';
import { emoji } from '../art/icons';
import { words } from '../art/lettering';
import { logo } from '../art/logo';
import { INK, picture, place } from '../art/svg';
import { titleView } from '../art/titleView';
import { design } from '../figures/roster';
import { still } from '../figures/still';
import { CheckButton, IconButton, PushButton, SquareButton } from '../kit/buttons';
import { tab } from '../kit/faces';
import { icon } from '../kit/marks';
import { color } from '../kit/palette';
import { RIBBON_TAIL, ribbon } from '../kit/ribbon';
import { barFill, barTrack, card, hudPlate, panel, well } from '../kit/surfaces';
import { style } from '../kit/text';

const WIDTH = 640;
const HEIGHT = 1136;

const lettering = picture(600, 330, place(logo('爪印王国'), { x: 300, y: 170 }));

const view = titleView();

const advice = picture(400, 24, words('适度游戏益脑  沉迷游戏伤身', { size: 17, rim: '#1f3a2c' }), {
  from: [-200, -12],
  file: 'fguibg/login/advice_orvaH5.png',
});

const lights = ['#8f8aa8', '#7fe05a', '#ffb23e', '#ff6a5e'].map((fill) =>
  picture(18, 18, `<circle cx="9" cy="9" r="7.5" fill="${fill}" stroke="${INK}" stroke-width="3"/>`),
);

/** The state of a zone as a coloured light: maintenance, free, busy, full. */
const ZoneLight = ({ at, controller }: { at: [number, number]; controller: string }) => (
  <Image
    name="img_light"
    src={lights[1]}
    at={at}
    pages={{ [controller]: { 0: { icon: lights[0] }, 2: { icon: lights[2] }, 3: { icon: lights[3] } } }}
  />
);

/** The panels of this package are all built alike. */
const Sheet = ({ size: [width, height], title }: { size: [number, number]; title?: string }) => [
  <Image name="img_panel" src={panel()} size={[width, height + 8]} />,
  title && (
    <Image
      name="img_ribbon"
      src={ribbon('red')}
      at={[(width - 280) / 2 - RIBBON_TAIL, -34]}
      size={[280 + 2 * RIBBON_TAIL, 80]}
    />
  ),
  title && (
    <Text name="txt_title" text={title} {...style.ribbon} at={[(width - 280) / 2, -32]} size={[280, 58]} />
  ),
];

const LINKED = {
  fontSize: 19,
  weight: 700,
  color: color.gold,
  underline: true,
  outline: { width: 3, color: INK },
};

export default (
  <Package name="Login">
    <PictureItem name="BeiJing" of={view.picture} />
    <PictureItem name="advice" of={advice} />
    <PictureItem
      name="appIcon"
      of={picture(64, 64, still(design('fox'), { shadow: false, only: ['head', 'hat', 'ears'] }), {
        from: [-32, -84],
        file: 'icon.png',
        density: 1,
      })}
    />
    <PushButton name="StartButton" kind="main" size={[320, 84]} title="进入游戏" />
    <PushButton name="AgreeButton" kind="main" size={[210, 64]} title="同意" />
    <PushButton name="RefuseButton" kind="second" size={[210, 64]} title="不同意" />
    <SquareButton name="CloseButton" />
    <SquareButton name="DiceButton" kind="second" mark="none" />
    <IconButton name="SideButton" />
    <CheckButton name="CheckBox" size={30} />
    <Component name="TextButton" size={[120, 30]} button>
      <Text name="title" {...LINKED} align="center" valign="middle" size={[120, 30]} follow="width" />
    </Component>
    <Component name="ZoneButton" size={[380, 58]} button>
      <Image name="img_plate" src={hudPlate(20)} size={[380, 61]} />
      <Text
        name="title"
        text="换区"
        {...style.hudGold}
        fontSize={23}
        align="right"
        at={[290, 0]}
        size={[72, 55]}
      />
    </Component>

    <Component name="C_ScrollText" size={[440, 560]} overflow="scroll" scroll={{ direction: 'vertical' }}>
      <RichText name="lab_desc" {...style.body} weight={500} size={[432, 40]} autoSize="height" />
    </Component>

    <Component name="C_ButtonP5" size={[180, 58]} button={{ mode: 'radio' }}>
      <Controller name="button" pages={['up', 'down']} />
      <Image name="imgUp" src={tab(false)} at={[0, 4]} size={[180, 50]} show={{ button: [0] }} />
      <Image name="imgDown" src={tab(true)} size={[180, 58]} show={{ button: [1] }} />
      <Text name="title" {...style.tab} size={[180, 56]} />
    </Component>

    <Component name="GameNoticePanelSkin" size={[588, 820]}>
      {Sheet({ size: [588, 820], title: '公告' })}
      <List
        name="list_tab"
        item="C_ButtonP5"
        layout="row"
        gap={[8, 0]}
        at={[40, 48]}
        size={[508, 58]}
        align="center"
        overflow="hidden"
      />
      <Image name="img_well" src={well()} at={[34, 112]} size={[520, 664]} />
      <Use name="txt_content" is="C_ScrollText" at={[74, 128]} size={[440, 632]} />
      <Use name="btn_close" is="CloseButton" at={[536, -20]} />
    </Component>

    <Component name="LoginAgeSkin" size={[588, 760]}>
      {Sheet({ size: [588, 760], title: '适龄提示' })}
      <Image name="img_well" src={well()} at={[34, 52]} size={[520, 664]} />
      <Use name="txt_content" is="C_ScrollText" at={[74, 70]} size={[440, 628]} />
      <Use name="btn_close" is="CloseButton" at={[536, -20]} />
    </Component>

    <Component name="C_LoginPanelTitle" size={[332, 80]}>
      <Image name="img_ribbon" src={ribbon('red')} size={[332, 80]} />
      <Text name="title" text="选择区服" {...style.ribbon} at={[26, 2]} size={[280, 58]} />
    </Component>

    <Component name="C_LoginPanelBg" size={[588, 760]}>
      <Image name="img_panel" src={panel()} size={[588, 768]} follow={['width', 'height']} />
      <Use name="comp_title" is="C_LoginPanelTitle" at={[128, -34]} follow="center-center" />
      <Use name="btn_close" is="CloseButton" at={[536, -20]} follow="right-right" />
    </Component>

    <Component name="LoginProtocolSkin" size={[588, 880]}>
      {Sheet({ size: [588, 880] })}
      <Image
        name="img_ribbon"
        src={ribbon('red')}
        at={[(588 - 280) / 2 - RIBBON_TAIL, -34]}
        size={[280 + 2 * RIBBON_TAIL, 80]}
      />
      <Text name="img_titlec0" text="用户协议" {...style.ribbon} at={[154, -32]} size={[280, 58]} />
      <Text
        name="img_titlec1"
        text="隐私政策"
        {...style.ribbon}
        at={[154, -32]}
        size={[280, 58]}
        visible={false}
      />
      <Image name="img_well" src={well()} at={[34, 52]} size={[520, 784]} />
      <Use name="txt_content" is="C_ScrollText" at={[76, 70]} size={[436, 748]} />
      <Use name="btn_close" is="CloseButton" at={[536, -20]} />
    </Component>

    <Component name="LoginSelectProtocolSkin" size={[560, 380]}>
      {Sheet({ size: [560, 380], title: '温馨提示' })}
      <Text
        name="txt_desc"
        text="进入游戏前，请阅读并同意以下内容："
        {...style.body}
        at={[50, 74]}
        size={[460, 60]}
        align="center"
      />
      <Use name="img0" is="DocumentLink" title="《用户协议》" at={[60, 140]} />
      <Use name="img1" is="DocumentLink" title="《隐私政策》" at={[290, 140]} />
      <Use name="btn_disagree" is="RefuseButton" at={[56, 260]} />
      <Use name="btn_agree" is="AgreeButton" at={[294, 260]} />
      <Use name="btn_close" is="CloseButton" at={[508, -20]} />
    </Component>
    <Component name="DocumentLink" size={[210, 64]} button>
      <Image name="img_card" src={card()} size={[210, 67]} />
      <Text name="title" {...style.heading} fontSize={22} align="center" at={[0, -2]} size={[210, 64]} />
    </Component>

    <Component name="LoadingPanelSkin" size={[120, 120]}>
      <Image
        name="image"
        src={picture(96, 96, emoji('paw-prints', 84), { from: [-48, -48] })}
        at={[12, 12]}
        pivot={[0.5, 0.5]}
      />
      <Transition
        name="group1"
        steps={[
          { at: 0, target: 'image', prop: 'rotation', from: -14, to: 14, ms: 450, ease: 'sineInOut' },
          { at: 450, target: 'image', prop: 'rotation', from: 14, to: -14, ms: 450, ease: 'sineInOut' },
          { at: 0, target: 'image', prop: 'scale', from: [1, 1], to: [1.1, 1.1], ms: 450, ease: 'sineInOut' },
          {
            at: 450,
            target: 'image',
            prop: 'scale',
            from: [1.1, 1.1],
            to: [1, 1],
            ms: 450,
            ease: 'sineInOut',
          },
        ]}
      />
    </Component>

    <Component name="LoginInterfacePanelSkin" size={[WIDTH, HEIGHT]}>
      <Controller name="state" pages={['maintenance', 'free', 'busy', 'full']} selected={1} />
      <Controller name="login" pages={['zone', 'loading']} />
      <Controller name="showname" pages={['zone', 'nickname']} />
      <Controller name="platformLogo" pages={['default', 'pemuwx', 'orvaH5']} />
      <Loader
        name="img_bg"
        fit="fill"
        at={[0, -view.spare]}
        size={view.picture.size}
        follow="middle-middle"
        touchable={false}
      />
      <Loader
        name="img_bg2"
        fit="fill"
        at={[0, -view.spare]}
        size={view.picture.size}
        follow="middle-middle"
        touchable={false}
        show={{ login: [1] }}
      />
      <Image
        name="img_foot"
        src={view.foot}
        at={[0, HEIGHT - 292]}
        size={[WIDTH, 292]}
        follow="bottom-bottom"
      />
      <Image name="img_logodef" src={lettering} at={[20, 2]} show={{ platformLogo: [0] }} />
      <Image name="img_logopemu" src={lettering} at={[20, 2]} show={{ platformLogo: [1] }} />
      <Image name="img_logoH5" src={lettering} at={[20, 2]} show={{ platformLogo: [2] }} />
      <Text
        name="txt_ver"
        {...style.dense}
        fontSize={18}
        align="left"
        at={[12, HEIGHT - 62]}
        size={[120, 24]}
        follow="bottom-bottom"
      />

      <Use name="btn_notice" is="SideButton" title="公告" icon={icon('megaphone', 44)} at={[562, 310]} />
      <Use name="btn_tips" is="SideButton" title="适龄" icon={icon('locked-with-key', 44)} at={[562, 396]} />
      <Loader
        name="img_advice"
        at={[120, 908]}
        size={[400, 24]}
        follow="bottom-bottom"
        touchable={false}
        show={{ login: [0] }}
      />

      <Group name="gp_start" show={{ login: [0] }}>
        <Use
          name="btn_changeZone"
          is="ZoneButton"
          at={[130, 938]}
          follow="bottom-bottom"
          show={{ login: [0], showname: [0] }}
        />
        <Image
          name="img_light"
          src={lights[1]}
          at={[148, 956]}
          follow="bottom-bottom"
          show={{ login: [0], showname: [0] }}
          touchable={false}
        />
        <Text
          name="txt_zoneName"
          {...style.name}
          valign="middle"
          at={[176, 938]}
          size={[240, 55]}
          autoSize="shrink"
          follow="bottom-bottom"
          show={{ login: [0], showname: [0] }}
        />
        <Image
          name="img_name"
          src={hudPlate(20)}
          at={[130, 938]}
          size={[320, 61]}
          follow="bottom-bottom"
          show={{ login: [0], showname: [1] }}
        />
        <Input
          name="txt_inputName"
          {...style.name}
          align="center"
          valign="middle"
          at={[146, 938]}
          size={[288, 55]}
          input={{ prompt: '请输入昵称', maxLength: 12 }}
          follow="bottom-bottom"
          show={{ login: [0], showname: [1] }}
        />
        <Use
          name="btn_change"
          is="DiceButton"
          at={[458, 940]}
          follow="bottom-bottom"
          show={{ login: [0], showname: [1] }}
        />
        <Image
          name="img_dice"
          src={icon('game-die', 34)}
          at={[468, 948]}
          follow="bottom-bottom"
          show={{ login: [0], showname: [1] }}
          touchable={false}
        />
        <Use
          name="btn_startGame"
          is="StartButton"
          at={[160, 1006]}
          follow="bottom-bottom"
          show={{ login: [0] }}
        />
      </Group>

      <Group name="gp_privacy" show={{ login: [0] }}>
        <Use
          name="btn_read"
          is="CheckBox"
          at={[118, 1100]}
          follow="bottom-bottom"
          touchable={false}
          show={{ login: [0] }}
        />
        <Use name="btn_read2" is="CheckBox" at={[118, 1100]} follow="bottom-bottom" show={{ login: [0] }} />
        <Text
          name="txt_read"
          text="已阅读并同意"
          {...style.dense}
          align="left"
          at={[156, 1100]}
          size={[120, 30]}
          follow="bottom-bottom"
          show={{ login: [0] }}
        />
        <Use
          name="btn_agreement0"
          is="TextButton"
          title="《用户协议》"
          at={[272, 1100]}
          follow="bottom-bottom"
          show={{ login: [0] }}
        />
        <Text
          name="txt_and"
          text="和"
          {...style.dense}
          at={[390, 1100]}
          size={[20, 30]}
          follow="bottom-bottom"
          show={{ login: [0] }}
        />
        <Use
          name="btn_agreement1"
          is="TextButton"
          title="《隐私政策》"
          at={[410, 1100]}
          follow="bottom-bottom"
          show={{ login: [0] }}
        />
      </Group>

      <Use name="sp_bar" is="LoadingBar" at={[90, 1030]} follow="bottom-bottom" show={{ login: [1] }} />
    </Component>
    <Component name="LoadingBar" size={[460, 28]} progress={{ title: 'percent' }}>
      <Image name="img_track" src={barTrack(28)} size={[460, 28]} />
      <Image name="bar" src={barFill('gold', 28)} at={[3, 3]} size={[454, 22]} />
      <Text name="title" {...style.hud} size={[460, 26]} />
      <Text name="txt_wait" text="正在集结英雄…" {...style.label} at={[0, -38]} size={[460, 30]} />
    </Component>

    <Component name="SelectServerPanelSkin" size={[588, 760]}>
      <Use name="comp_panelbg" is="C_LoginPanelBg" />
      <Image name="img_well" src={well()} at={[32, 52]} size={[152, 664]} />
      <List
        name="gp_list0"
        item="Button1"
        layout="column"
        gap={[0, 8]}
        at={[40, 62]}
        size={[136, 644]}
        overflow="scroll"
      />
      <List
        name="gp_list1"
        item="Button2"
        layout="column"
        gap={[0, 8]}
        at={[196, 56]}
        size={[358, 656]}
        overflow="scroll"
      />
    </Component>
    <Component name="Button1" size={[136, 56]} button={{ mode: 'radio' }}>
      <Controller name="button" pages={['up', 'down']} />
      <Image name="img_off" src={tab(false)} size={[136, 54]} show={{ button: [0] }} />
      <Image name="img_on" src={tab(true)} size={[136, 56]} show={{ button: [1] }} />
      <Text name="lbl_zone" {...style.tab} size={[136, 52]} />
    </Component>
    <Component name="Button2" size={[358, 64]} button>
      <Controller name="c1" pages={['maintenance', 'free', 'busy', 'full']} selected={1} />
      <Image name="img_card" src={card()} size={[358, 67]} />
      <ZoneLight at={[18, 22]} controller="c1" />
      <Text
        name="lbl_info"
        {...style.heading}
        fontSize={23}
        align="left"
        at={[48, -2]}
        size={[220, 64]}
        autoSize="shrink"
      />
      <Text
        name="txt_state"
        text="流畅"
        {...style.bodySoft}
        weight={700}
        align="right"
        valign="middle"
        at={[260, -2]}
        size={[80, 64]}
        pages={{
          c1: {
            0: { text: '维护' },
            2: { text: '繁忙', color: '#d9790b' },
            3: { text: '爆满', color: '#d9304a' },
          },
        }}
      />
    </Component>
  </Package>
);
