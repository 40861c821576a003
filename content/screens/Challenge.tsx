// First page of the lobby: the team in front of the castle, the next level and the battle button.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  type JsxNode,
  Package,
  Shape,
  Text,
} from '#screen/elements';
import { featureTile } from '../art/files/featureIcons';
import { DAY_PALETTE } from '../art/landscape';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { icon } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { color } from '../uiKit/palette';
import { DEEP_SHADOW } from '../uiKit/shapes';
import { style } from '../uiKit/text';
import { level } from './challenge/level';
import { GUEST_POSITION, team } from './challenge/team';
import { AnimationAnchor, NotificationBadge } from './common/components';

/** Height of a camera notch on tall screens. The background extends behind it. */
const NOTCH_HEIGHT = 80;
/** Size of the sweep and chapter buttons. */
const SIDE_BUTTON_SIZE: [number, number] = [92, 92];
const arrowIcon = svgImage(
  54,
  42,
  `<g stroke-linejoin="round"><path d="M7 8 L26 21 L7 34Z M28 8 L47 21 L28 34Z" fill="#123a86" stroke="#123a86" stroke-width="9"/>
   <path d="M7 8 L26 21 L7 34Z M28 8 L47 21 L28 34Z" fill="#fff" stroke="#fff" stroke-width="2"/></g>`,
);

interface SideButtonProps {
  name: string;
  label: string;
  children?: JsxNode;
}
const SideButton = ({ name, label, children }: SideButtonProps) => (
  <Component name={name} size={SIDE_BUTTON_SIZE} button>
    <Image
      name="img_button"
      src={buttonBackground('secondary', 64)}
      position={[4, 0]}
      size={[84, 74 + BUTTON_SHADOW_HEIGHT]}
    />
    {children}
    <Text name="title" text={label} {...style.label} position={[-6, 60]} size={[104, 32]} />
    <NotificationBadge corner={[86, 4]} />
  </Component>
);
const TILE_SIZE = 76;
const TileButton = ({ name, label, symbol }: { name: string; label: string; symbol: string }) => (
  <Component name={name} size={[TILE_SIZE, TILE_SIZE]} button>
    <Image
      name="img_tile"
      src={svgImage(TILE_SIZE, TILE_SIZE, featureTile({ icon: symbol, tileColor: 'blue' }, label))}
    />
    <Image name="img_lock" src={icon('locked', 30)} position={[46, 28]} visible={false} />
    <NotificationBadge corner={[TILE_SIZE - 4, 8]} />
  </Component>
);

/** Paper strip with an outline, for texts on grass. */
const paperStrip = svgImage(
  56,
  63,
  draw((defs) => {
    const shadow = `<rect x="0" y="4" width="56" height="59" rx="20" fill="${DEEP_SHADOW}" opacity=".3"/>`;
    const outline = `<rect x="0" y="0" width="56" height="60" rx="20" fill="${OUTLINE_COLOR}" />`;
    const bottomEdge = '<rect x="3" y="3" width="50" height="54" rx="17" fill="#dcb47c" />';
    const surface = `<rect x="3" y="3" width="50" height="51" rx="17" fill="${defs.gradient('#fffdf7', '#fdebcb')}" />`;
    return `
    ${shadow}${outline}
    ${bottomEdge}${surface}`;
  }),
  { nineSlice: [22, 22, 22, 26] },
);
const taskPanel = (
  <Component name="LobbyTaskComp" id="xjdq5w" size={[416, 60]} blocksTouches={false}>
    <DynamicImage name="img_bg" url={paperStrip} size={[416, 63]} fit="fill" />
    <Image name="img_scroll" src={icon('scroll', 56)} position={[4, -8]} touchable={false} />
    <Text
      name="txt_name"
      {...style.body}
      valign="middle"
      position={[64, 0]}
      size={[196, 58]}
      autoSize="shrink"
      touchable={false}
    />
    <Text
      name="txt_value"
      {...style.attribute}
      color={color.accent}
      align="center"
      position={[262, 0]}
      size={[68, 58]}
      singleLine
      autoSize="shrink"
      touchable={false}
    />
    <AnimationAnchor name="gp_ani" position={[208, 29]} />
    <Instance name="sp_item" is="Common/C_ItemB" position={[334, -14]} scale={0.8} />
    <NotificationBadge name="img_red" corner={[416, -14]} />
  </Component>
);

export default (
  <Package name="Challenge" id="rh683s8h">
    {level}
    {team}
    {taskPanel}
    <SideButton name="SweepButton" label="扫荡">
      <Image name="img_forward" src={arrowIcon} position={[19, 12]} />
    </SideButton>
    <SideButton name="ChapterButton" label="章节">
      <Image
        name="img_chest"
        src={svgImage(64, 64, transform(chest('royal'), { x: 32, y: 34, scale: 0.9 }))}
        position={[14, 2]}
      />
    </SideButton>
    <TileButton name="ChatButton" label="聊天" symbol="speech-balloon" />
    <TileButton name="GuestButton" label="客人" symbol="beer-mug" />

    <Component name="ChallengeMain" id="k7595l" size={[640, 1136]}>
      <DynamicImage
        name="img_bg"
        position={[0, -NOTCH_HEIGHT]}
        size={[640, 1136 + 2 * NOTCH_HEIGHT]}
        fit="cover"
        constraints={['width', 'height']}
        placeholder={DAY_PALETTE.sky[0][1]}
        touchable={false}
      />
      <Instance name="comp_middle" is="LobbyMiddleComp" constraints="middle-middle" />
      {/* The guest can be tapped. */}
      <Shape
        name="gp_role"
        shape="rect"
        color="#ffffff"
        alpha={0}
        position={[GUEST_POSITION.x - 50, GUEST_POSITION.y - 110]}
        size={[100, 130]}
        constraints="middle-middle"
      />
      <Instance name="comp_level" is="LevelInfoComp" position={[150, 112]} />
      <Instance name="comp_award" is="LevelInfo2Comp" position={[70, 184]} />
      <Instance name="comp_task" is="LobbyTaskComp" position={[112, 804]} constraints="bottom-bottom" />
      <Instance name="btn_fight" is="LobbyFightButton" position={[168, 876]} constraints="bottom-bottom" />
      {/* Sweep button ("saodang"). */}
      <Instance name="mc_sd" is="SweepButton" position={[62, 890]} constraints="bottom-bottom" />
      <Instance name="btn_copy_reward" is="ChapterButton" position={[486, 890]} constraints="bottom-bottom" />
      <Instance name="btn_chat" is="ChatButton" position={[8, 796]} constraints="bottom-bottom" />
      <NotificationBadge name="img_chat_redPoint" corner={[80, 804]} constraints="bottom-bottom" />
      {/* Unused so far. `mc_sd` is the visible button. */}
      <Instance name="btn_sweep" is="SweepButton" position={[62, 890]} visible={false} />
      <Instance name="btn_attendant" is="GuestButton" position={[556, 796]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
