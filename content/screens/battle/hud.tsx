// Battle HUD: both houses, title with time and progress, buttons, player skills, and the progress to the next
// card offer.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Shape,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { emoji } from '../../art/icons';
import { outlinedText } from '../../art/outlinedText';
import { house } from '../../art/scenery';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../../art/svg';
import { icon, starDrawing } from '../../uiKit/badges';
import { SquareButton } from '../../uiKit/buttons';
import { BUTTON_COLORS, color } from '../../uiKit/palette';
import { barFill, barTrack } from '../../uiKit/panels';
import { DEEP_SHADOW } from '../../uiKit/shapes';
import { style } from '../../uiKit/text';
import { AnimationAnchor } from '../common/components';
import { PROGRESS_FONT, TITLE_FONT } from './components';

/** Extends the top bar beyond the top edge, because taller screens show more. */
const BAR_OVERSCAN = 130;
const topBar = svgImage(
  648,
  BAR_OVERSCAN + 60,
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#4a4299'],
      [0.7, '#4a4299'],
      [1, '#2a2261'],
    ]);
    return `
    <rect x="0" y="3" width="648" height="${BAR_OVERSCAN + 56}" rx="20" fill="${DEEP_SHADOW}" opacity=".35"/>
    <rect x="0" y="0" width="648" height="${BAR_OVERSCAN + 56}" rx="20" fill="${OUTLINE_COLOR}" />
    <rect x="3" y="0" width="642" height="${BAR_OVERSCAN + 53}" rx="17" fill="#1a1440" />
    <rect x="3" y="0" width="642" height="${BAR_OVERSCAN + 49}" rx="17" fill="${gradient}" />`;
  }),
);
const TITLE_OVERSCAN = 24;
const titleBackground = svgImage(
  232,
  TITLE_OVERSCAN + 92,
  draw(
    (defs) => `
    <rect x="0" y="4" width="232" height="${TITLE_OVERSCAN + 86}" rx="24" fill="${DEEP_SHADOW}" opacity=".4"/>
    <rect x="0" y="0" width="232" height="${TITLE_OVERSCAN + 86}" rx="24" fill="${OUTLINE_COLOR}" />
    <rect x="3.5" y="3.5" width="225" height="${TITLE_OVERSCAN + 79}" rx="20.5" fill="#241e6a" />
    <rect x="3.5" y="3.5" width="225" height="${TITLE_OVERSCAN + 73.5}" rx="20.5" fill="${defs.gradient('#6b69dd', '#3a359a')}" />
    <rect x="7" y="7" width="218" height="${TITLE_OVERSCAN + 66}" rx="17" fill="none" stroke="#ffc94a" stroke-width="2.5"/>`,
  ),
);

const houseIcon = (camp: 'own' | 'enemy') =>
  svgImage(50, 48, transform(house(camp), { x: 23, y: 43, scale: 0.235 }));

interface HouseBarProps {
  name: string;
  camp: 'own' | 'enemy';
}
/** Health bar of a house. The enemy's bar shrinks towards the right edge. */
const HouseBar = ({ name, camp }: HouseBarProps) => (
  <Component
    name={name}
    size={[154, 28]}
    progress={{ title: 'percent', reverse: camp === 'enemy' }}
    blocksTouches={false}
  >
    <Image name="img_track" src={barTrack(28)} size={[154, 28]} />
    <Image name="bar" src={barFill(camp === 'own' ? 'blue' : 'red', 28)} position={[3, 3]} size={[148, 22]} />
    <Text name="title" {...style.hud} size={[154, 26]} />
    <Image name="img_house" src={houseIcon(camp)} position={[camp === 'own' ? -46 : 150, -12]} />
  </Component>
);

/** Two vertical lines, thicker than the symbols of `SquareButton`. */
const PAUSE_PATH = 'M13 9 V29 M27 9 V29';
const pauseOutline = `<path d="${PAUSE_PATH}" stroke="${BUTTON_COLORS.secondary.outline}" stroke-width="13"/>`;
const pauseLines = `<path d="${PAUSE_PATH}" stroke="#fff" stroke-width="7"/>`;
const pauseIcon = svgImage(40, 40, `<g stroke-linecap="round" fill="none">${pauseOutline}${pauseLines}</g>`);

const buttons = [
  <SquareButton name="PauseButton" kind="secondary">
    <Image name="img_pause" src={pauseIcon} position={[7, 7]} />
  </SquareButton>,
  <SquareButton name="SmallHelpButton" kind="secondary" symbol="help" />,
  <Component name="BattleButtonSpeed" id="kqs225" size={[54, 54]} button>
    <StateController name="cntlr_type" states={['unlocked', 'locked']} />
    <Instance name="btn_background" is="SpeedButtonBackground" touchable={false} />
    <DynamicImage name="icon" url="speed_1" position={[0, 8]} size={[54, 36]} fit="none" />
  </Component>,
  <SquareButton name="SpeedButtonBackground" kind="primary" symbol="none" />,
];

const title = (
  <Component name="BattleTitleCopyComp" id="kqs25e" size={[232, 64]} blocksTouches={false}>
    <Image name="img_background" src={titleBackground} position={[0, -TITLE_OVERSCAN - 20]} />
    <Text
      name="txt_copy"
      font={TITLE_FONT}
      fontSize={36}
      align="center"
      valign="middle"
      position={[0, -16]}
      size={[232, 36]}
    />
    <Image name="img_watch" src={icon('stopwatch', 26)} position={[24, 21]} />
    <Text
      name="txt_time"
      text="00:00"
      {...style.hud}
      fontSize={21}
      align="left"
      position={[54, 19]}
      size={[76, 30]}
    />
    <Text
      name="txt_progress"
      text="进0%"
      font={PROGRESS_FONT}
      fontSize={27}
      align="left"
      valign="middle"
      position={[124, 19]}
      size={[106, 30]}
    />
  </Component>
);

const buttonRing = svgImage(
  76,
  80,
  draw(
    (defs) => `
    <circle cx="38" cy="42" r="37" fill="${DEEP_SHADOW}" opacity=".45"/><circle cx="38" cy="38" r="37" fill="${OUTLINE_COLOR}"/>
    <circle cx="38" cy="38" r="33.5" fill="${defs.gradient('#ffe98a', '#d9790b')}"/><circle cx="38" cy="38" r="29" fill="${OUTLINE_COLOR}"/>`,
  ),
);
const buttonFill = (light: string, dark: string) =>
  svgImage(
    56,
    56,
    draw((defs) => {
      const fillGradient = defs.radialGradient(
        [
          [0, light],
          [1, dark],
        ],
        { center: [0.4, 0.3], radius: 0.8 },
      );
      return `<circle cx="28" cy="28" r="28" fill="${fillGradient}"/><path d="M8 18 Q14 5 28 4" stroke="#fff" stroke-opacity=".6" stroke-width="3" fill="none" stroke-linecap="round"/>`;
    }),
  );
/** Badge that shows how a skill is triggered: by dragging or by tapping. */
const triggerBadge = (fill: string, symbol: string) =>
  svgImage(
    32,
    32,
    `<circle cx="16" cy="16" r="15.5" fill="${OUTLINE_COLOR}"/><circle cx="16" cy="16" r="12.5" fill="${fill}"/>${symbol}`,
  );
const DRAG_BADGE = triggerBadge(
  BUTTON_COLORS.secondary.bottom,
  '<g fill="none" stroke="#fff" stroke-width="2.6" stroke-linecap="round"><circle cx="16" cy="16" r="5.4"/><path d="M16 6.4 V10 M16 22 V25.6 M6.4 16 H10 M22 16 H25.6"/></g>',
);
const TAP_BADGE = triggerBadge(
  BUTTON_COLORS.confirm.bottom,
  transform(emoji('backhand-index-pointing-up', 20), { x: 16.5, y: 16.5 }),
);
const cooldownOverlay = svgImage(56, 56, '<circle cx="28" cy="28" r="28" fill="#140a2d" opacity=".74"/>');

const skills = [
  /** Round button of a tactic, with its cooldown. */
  <Component name="BattleSkillButton" id="ei1379" size={[76, 80]} button>
    <StateController name="state_ctrl" states={['empty', 'skill', 'locked']} />
    <Image name="img_ring" src={buttonRing} />
    <Image
      name="img_off"
      src={buttonFill('#a9a2c4', '#5b5380')}
      position={[10, 10]}
      show={{ state_ctrl: ['empty', 'locked'] }}
    />
    <Image
      name="img_on"
      src={buttonFill('#ffd9a0', '#d9502c')}
      position={[10, 10]}
      show={{ state_ctrl: ['skill'] }}
    />
    <DynamicImage
      name="icon"
      position={[11, 11]}
      size={[54, 54]}
      fit="contain"
      show={{ state_ctrl: ['skill'] }}
    />
    <Image
      name="img_mask"
      src={cooldownOverlay}
      position={[10, 10]}
      fill={{ method: 'radial', amount: 0, clockwise: false }}
      show={{ state_ctrl: ['skill'] }}
    />
    <Image name="img_lock" src={icon('locked', 36)} position={[20, 17]} show={{ state_ctrl: ['locked'] }} />
    <Text name="txt_time" {...style.hud} fontSize={28} position={[8, 18]} size={[60, 38]} />
  </Component>,
  /** The same button with a name, and a badge for the way to trigger it. */
  <Component name="BattleSkillButtonItem" id="ei137h" size={[84, 94]} blocksTouches={false}>
    <StateController name="cntrl_type" states={['none', 'aimed', 'direct']} />
    <Instance name="btn_skill" is="BattleSkillButton" position={[4, 0]} />
    <DynamicImage
      name="loader_type"
      position={[54, -2]}
      size={[32, 32]}
      fit="contain"
      stateChanges={{ cntrl_type: { aimed: { icon: DRAG_BADGE }, direct: { icon: TAP_BADGE } } }}
      touchable={false}
    />
    <Text
      name="txt_skillName"
      {...style.label}
      fontSize={20}
      position={[-8, 62]}
      size={[100, 28]}
      autoSize="shrink"
      touchable={false}
    />
    <AnimationAnchor name="ani_container" position={[42, 38]} />
  </Component>,
  /** Target area of a skill. */
  <Component name="BattleSkillAreaComp" id="ei137a" size={[300, 300]} blocksTouches={false}>
    <StateController name="cntlr_color" states={['valid', 'invalid']} />
    <DynamicImage
      name="loader_bg"
      size={[300, 300]}
      fit="fill"
      color="#8fe6ff"
      stateChanges={{ cntlr_color: { invalid: { color: '#ff5a5a' } } }}
      touchable={false}
    />
    <Transition
      name="tween_alpha"
      steps={[
        {
          startMs: 0,
          target: 'loader_bg',
          prop: 'alpha',
          from: 0.95,
          to: 0.55,
          ms: 450,
          ease: 'sineInOut',
          repeat: -1,
          yoyo: true,
        },
      ]}
    />
  </Component>,
];

/** Height of the progress bar. Must match `BAR_HEIGHT` in `offer.ts`, which moves the glow at its end. */
const BAR_HEIGHT = 463;
/** Images of the progress bar: background, filled part, and the card at its end. */
const offerBarTrack = svgImage(
  24,
  BAR_HEIGHT + 8,
  draw((defs) => {
    const shadow = `<rect x="0" y="2" width="24" height="${BAR_HEIGHT + 6}" rx="12" fill="${DEEP_SHADOW}" opacity=".35"/>`;
    const outline = `<rect x="0" y="0" width="24" height="${BAR_HEIGHT + 6}" rx="12" fill="${OUTLINE_COLOR}" />`;
    return `
    ${shadow}${outline}
    <rect x="3" y="3" width="18" height="${BAR_HEIGHT}" rx="9" fill="${defs.gradient('#2a2261', '#4a4299', { end: [1, 0] })}" />`;
  }),
);
const offerBarFill = svgImage(
  18,
  60,
  draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#fff6b0'],
      [0.3, '#ffb42e'],
      [1, '#f0642a'],
    ]);
    const highlight =
      '<path d="M5 8 V52" stroke="#fff" stroke-opacity=".5" stroke-width="3" stroke-linecap="round"/>';
    return `
    <rect x="0" y="0" width="18" height="60" rx="8" fill="${gradient}" />${highlight}`;
  }),
  { nineSlice: [8, 8, 24, 12] },
);
const offerCardImage = svgImage(
  46,
  54,
  draw((defs) => {
    const shadow = `<rect x="4" y="5" width="38" height="46" rx="10" fill="${DEEP_SHADOW}" opacity=".4"/>`;
    const outline = `<rect x="4" y="2" width="38" height="46" rx="10" fill="${OUTLINE_COLOR}" />`;
    return `<g transform="rotate(-8 23 27)">
    ${shadow}${outline}
    <rect x="7" y="5" width="32" height="40" rx="7" fill="${defs.gradient('#e3c8ff', '#6a35d6', { end: [1, 1] })}" />
    <rect x="9.5" y="7.5" width="27" height="35" rx="5" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="2"/>
    ${transform(starDrawing(), { x: 23, y: 25, scale: 0.85 })}</g>`;
  }),
);

const nextOfferTimer = [
  <Component name="TimeBar" size={[24, BAR_HEIGHT + 8]} progress={{ reverse: true }} blocksTouches={false}>
    <Image name="img_track" src={offerBarTrack} />
    <Image name="bar_v" src={offerBarFill} position={[3, 3]} size={[18, BAR_HEIGHT]} />
  </Component>,
  <Component
    name="BattleRogueTimeEffectComp"
    id="r18196"
    size={[24, BAR_HEIGHT]}
    mask="gp_mask"
    blocksTouches={false}
  >
    {/* The mask grows from the bottom of the bar. */}
    <Shape
      name="gp_mask"
      shape="rect"
      color="#ffffff"
      position={[24, BAR_HEIGHT]}
      size={[24, 1]}
      rotation={180}
    />
    <AnimationAnchor name="ani_effect" position={[12, BAR_HEIGHT / 2]} />
  </Component>,
  <Component name="BattleRogueTimeComp" id="r18195" size={[24, BAR_HEIGHT + 10]} blocksTouches={false}>
    <Instance name="bar_rogueTime" is="TimeBar" position={[0, 2]} value={0} />
    <Instance name="comp_effect" is="BattleRogueTimeEffectComp" position={[0, 5]} />
    <AnimationAnchor name="gp_headEff" position={[12, BAR_HEIGHT + 5]} />
    <Image name="img_card" src={offerCardImage} position={[-8, -48]} />
  </Component>,
];

/** Top edge of the area with the hero cards. */
const CARD_AREA_Y = 964;

const battleScreen = (
  <Component name="BattleUIMain" id="kqs20" size={[640, 1136]} blocksTouches={false}>
    <StateController name="cntlr_showCard" states={['heroes', 'offer', 'dice']} />
    <StateController name="cntlr_skillArea" states={['none', 'aiming']} />
    <Image
      name="img_background"
      src={topBar}
      position={[-4, -BAR_OVERSCAN]}
      constraints={[{ to: 'comp_titleCopy', kinds: ['top-top'] }]}
    />
    {/* Starts at y = 20. Code moves the group down on screens with a notch. */}
    <Group name="gp_top">
      <Instance name="bar_l" is="OwnHouseBar" position={[48, 20]} value={100} />
      <Instance name="bar_r" is="EnemyHouseBar" position={[438, 20]} value={100} />
      <Instance name="comp_titleCopy" is="BattleTitleCopyComp" position={[204, 20]} />
      <Instance name="btn_speed" is="BattleButtonSpeed" position={[460, 96]} />
      <Instance name="btn_pause" is="PauseButton" position={[520, 96]} />
      <Instance name="btn_helper" is="SmallHelpButton" position={[580, 96]} />
    </Group>
    <Instance
      name="comp_rogueTime"
      is="BattleRogueTimeComp"
      position={[6, 350]}
      constraints="middle-middle"
    />
    {/* Unused so far. `comp_rogueTime` contains the visible bar. */}
    <Instance name="bar_rogueTime" is="TimeBar" position={[6, 350]} visible={false} touchable={false} />
    {/* Current tick, for debugging. */}
    <Text
      name="txt_frame"
      {...style.caption}
      align="left"
      position={[40, 170]}
      size={[120, 26]}
      visible={false}
    />

    {/* Ground line between the battlefield and the cards. */}
    <DynamicImage
      name="loader_line"
      position={[0, CARD_AREA_Y]}
      size={[640, 176]}
      fit="fill"
      constraints="bottom-bottom"
      touchable={false}
    />
    <Instance
      name="comp_cardList"
      is="BattleCardListComp"
      position={[0, CARD_AREA_Y + 16]}
      constraints="bottom-bottom"
    />
    {/* Unused so far. */}
    <Instance name="btn_resonate" is="SmallHelpButton" position={[580, 160]} visible={false} />
    <List
      name="list_skill"
      item="BattleSkillButtonItem"
      layout="row"
      gap={[-4, 0]}
      align="right"
      position={[226, CARD_AREA_Y - 92]}
      size={[410, 94]}
      constraints="bottom-bottom"
    />
    {/* Follows the pointer while the player aims a tactic. */}
    <Instance
      name="comp_skillArea"
      is="BattleSkillAreaComp"
      position={[170, 400]}
      show={{ cntlr_skillArea: ['aiming'] }}
      touchable={false}
    />
    <Instance name="comp_monReminder" is="BattleMonReminderComp" position={[4, 884]} visible={false} />
    <Instance
      name="comp_dice"
      is="DicePanel"
      constraints={['width', 'height']}
      show={{ cntlr_showCard: ['dice'] }}
    />
    <Instance
      name="comp_roguelike"
      is="BattleRoguelikeComp"
      constraints="bottom-bottom"
      show={{ cntlr_showCard: ['offer'] }}
    />
  </Component>
);

const diceText = outlinedText('击败首领，奖励卡牌！', {
  size: 38,
  fill: color.gold,
  outlineColor: '#7a2a0a',
  outlineWidth: 9,
});
/** Die animation in the centre, which a tap skips. */
const dice = (
  <Component name="DicePanel" size={[640, 1136]}>
    <Shape
      shape="rect"
      color="#180e38"
      alpha={0.6}
      size={[640, 1136]}
      constraints={['width', 'height']}
      touchable={false}
    />
    <Image
      name="img_label"
      src={svgImage(480, 60, diceText, { topLeft: [-240, -30] })}
      position={[80, 340]}
      constraints="middle-middle"
      touchable={false}
    />
  </Component>
);

export const hud = [
  <HouseBar name="OwnHouseBar" camp="own" />,
  <HouseBar name="EnemyHouseBar" camp="enemy" />,
  <Component name="HpBarComp" id="dsyl74" size={[154, 28]} blocksTouches={false}>
    <Instance name="bar" is="OwnHouseBar" />
  </Component>,
  buttons,
  title,
  skills,
  nextOfferTimer,
  dice,
  battleScreen,
];
