// Battle result: outcome, stars, rewards and damage ranking.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { rays } from '../art/light';
import { resultCrowd } from '../art/resultCrowd';
import { icon, star } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { BitmapFont, DIGITS } from '../uiKit/bitmapFont';
import { buttonBackground } from '../uiKit/buttonImages';
import { PushButton } from '../uiKit/buttons';
import { Heading, HudPanel, InsetPanel, LightPanel, TitleRibbon } from '../uiKit/components';
import { BUTTON_COLORS, color } from '../uiKit/palette';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, Backdrop, ItemRow, NoPickedCards } from './common/components';

const CONTENT_WIDTH = 536;
const CONTENT_X = 52;
const PINNED_TO_CENTER = 'middle-middle';
/** Also covers tall screens. */
const BACKDROP_SIZE: [number, number] = [640, 1800];

const background = (
  <Component name="BattleResultBgComp" id="hyq3q" size={[640, 1136]} blocksTouches={false}>
    <StateController name="cntlr_type" states={['defeat', 'victory']} />
    <StateController name="cntlr_reward" states={['rewards', 'statistics']} />
    <Image
      name="img_light"
      src={rays()}
      position={[-80, -190]}
      pivot={[0.5, 0.5]}
      show={{ cntlr_type: ['victory'] }}
    />
    <DynamicImage
      name="img_won"
      url={resultCrowd('victory')}
      position={[0, 0]}
      size={[640, 290]}
      show={{ cntlr_type: ['victory'] }}
    />
    <DynamicImage
      name="img_lost"
      url={resultCrowd('defeat')}
      position={[0, 0]}
      size={[640, 290]}
      show={{ cntlr_type: ['defeat'] }}
    />
    <Image name="img_panel" src={panel()} position={[26, 256]} size={[588, 684]} />
    <Group name="gp_victory" show={{ cntlr_type: ['victory'] }}>
      <TitleRibbon text="胜利" position={[92, 230]} width={456} height={80} color="gold" />
    </Group>
    <Group name="gp_defeat" show={{ cntlr_type: ['defeat'] }}>
      <TitleRibbon text="失败" position={[92, 230]} width={456} height={80} color="indigo" />
    </Group>
    <AnimationAnchor name="gp_ani" position={[320, 150]} />
    <Transition
      name="rotateRays"
      autoPlay={{ repeat: -1 }}
      steps={[
        { startMs: 0, target: 'img_light', prop: 'rotation', from: 0, to: 360, ms: 24000, ease: 'linear' },
      ]}
    />
  </Component>
);

/** The star in the middle is larger, the others are tilted outwards. */
const STAR_POSITIONS = [
  { position: [6, 18], size: 106, rotation: -10 },
  { position: [114, 0], size: 128, rotation: 0 },
  { position: [236, 18], size: 106, rotation: 10 },
] as const;
/** Stars of a won battle, which appear one by one. */
const stars = (
  <Component name="BattleResultStarComp" id="hyq3p" size={[348, 130]} blocksTouches={false}>
    {/* State: number of stars. */}
    <StateController name="cntlr_num" states={4} />
    {STAR_POSITIONS.map(({ position: [x, y], size, rotation }, i) => [
      <Image
        name={`img_emptyStar${i}`}
        src={largeStar('off')}
        position={[x, y]}
        size={[size, size]}
        rotation={rotation}
        pivot={[0.5, 0.5]}
      />,
      <Image
        name={`img_star${i}`}
        src={largeStar('gold')}
        position={[x, y]}
        size={[size, size]}
        rotation={rotation}
        pivot={[0.5, 0.5]}
        // Star i is gold if more than i stars were won.
        show={{ cntlr_num: [1, 2, 3].slice(i) }}
      />,
    ])}
    {/* Explains after a defeat what the progress of the battle means. */}
    <Group name="gp_hint" show={{ cntlr_num: [0] }}>
      <HudPanel position={[-12, 88]} size={[372, 36]} />
      <Text
        name="txt_hint"
        text="进度100%时敌军到齐，全歼就赢"
        {...style.caption}
        position={[-12, 88]}
        size={[372, 36]}
      />
    </Group>
    <Transition
      name="showStars"
      autoPlay={{ repeat: 1 }}
      steps={STAR_POSITIONS.flatMap((_star, i) => [
        { startMs: 0, target: `img_star${i}`, prop: 'alpha' as const, to: 0 },
        { startMs: 200 + i * 200, target: `img_star${i}`, prop: 'alpha' as const, from: 0, to: 1, ms: 60 },
        {
          startMs: 200 + i * 200,
          target: `img_star${i}`,
          prop: 'scale' as const,
          from: [1.5, 1.5],
          to: [1, 1],
          ms: 220,
          ease: 'cubicIn' as const,
        },
      ])}
    />
  </Component>
);

/** The texture has a higher resolution than usual, because these stars are almost four times as large. */
function largeStar(kind: 'gold' | 'off') {
  return { ...star(kind), pixelRatio: 8 };
}

const rows = [
  <ProgressBar name="DamagePercentBar" size={[226, 26]} color="gold" title="percent" fontSize={19} />,
  <Component name="BattleResultHurtItem" id="s1qdx" size={[CONTENT_WIDTH, 52]}>
    <LightPanel position={[0, 0]} size={[CONTENT_WIDTH, 48]} />
    <DynamicImage name="img_rank" position={[8, 4]} size={[38, 38]} />
    <Instance name="sp_item" is="Common/C_ItemB" position={[50, 1]} scale={0.45} touchable={false} />
    <Text name="txt_name" {...style.attribute} position={[106, 0]} size={[94, 47]} autoSize="shrink" />
    <Text
      name="txt_hurt"
      {...style.bodySecondary}
      align="right"
      valign="middle"
      position={[200, 0]}
      size={[92, 47]}
      autoSize="shrink"
    />
    <Instance name="bar" is="DamagePercentBar" position={[298, 11]} value={0} />
  </Component>,

  <Component name="JobTitle" size={[120, 32]} blocksTouches={false}>
    <DynamicImage name="img_title" size={[120, 32]} fit="contain" align="left" />
  </Component>,
  <Component name="BattleResultRogueItem" id="m22u1h" size={[164, 34]}>
    <InsetPanel position={[0, 1]} size={[164, 32]} />
    <Text
      name="txt_skillname"
      {...style.attribute}
      fontSize={20}
      align="center"
      position={[6, 0]}
      size={[152, 33]}
      autoSize="shrink"
    />
  </Component>,
  /** Cards of one career. The height grows with their number. */
  <Component name="BattleResultSkillItem" id="s1qd14" size={[CONTENT_WIDTH, 58]}>
    <Instance name="title_job" is="JobTitle" position={[0, -6]} />
    <List
      name="list"
      item="BattleResultRogueItem"
      layout="flowRow"
      perLine={3}
      gap={[6, 0]}
      position={[20, 26]}
      size={[CONTENT_WIDTH - 24, 34]}
      constraints="height"
    />
  </Component>,
];

const StatisticsButton = ({ name, label, symbol }: { name: string; label: string; symbol: string }) => (
  <Component name={name} size={[80, 84]} button>
    <Image name="img_button" src={buttonBackground('secondary', 52)} position={[8, 0]} size={[64, 64]} />
    <Image name="img_icon" src={icon(symbol, 48)} position={[16, 4]} />
    <Text name="title" text={label} {...style.label} position={[-8, 50]} size={[96, 32]} />
  </Component>
);

/** Code writes "S（1-3）", which is displayed as 双倍领取(1/3). */
const DOUBLE_REWARD_FONT = 'ui://BattleResult/DoubleRewardFont';
const buttons = [
  <BitmapFont
    name="DoubleRewardFont"
    size={25}
    textByChar={{ ...DIGITS, S: '双倍领取', '（': '(', '）': ')', '-': '/' }}
    outlineColor={BUTTON_COLORS.ad.outline}
  />,
  <Component name="BattleResultButton" id="hyq3r" size={[268, 84]} button>
    <Image name="img_button" src={buttonBackground('ad', 84)} size={[268, 88]} />
    <Instance name="img_ad" is="Common/C_AdIcon" position={[20, 26]} />
    <Text
      name="txt_num"
      font={DOUBLE_REWARD_FONT}
      fontSize={35}
      align="center"
      valign="middle"
      position={[52, 21]}
      size={[206, 35]}
    />
  </Component>,
  <PushButton name="ConfirmButton" kind="primary" size={[268, 84]} title="确定" />,
  <StatisticsButton name="DamageButton" label="伤害" symbol="bar-chart" />,
  <StatisticsButton name="SkillButton" label="技能" symbol="sparkles" />,
  <Component name="CardContainer" size={BACKDROP_SIZE}>
    <Backdrop size={BACKDROP_SIZE} />
  </Component>,
];

const ON_REWARD_PAGE = { ctrl: ['rewards'] };

const mainScreen = (
  <Component name="BattleResultMain" id="hyq30" size={[640, 1136]} blocksTouches={false}>
    {/* Values of `ModeType`: levels of the campaign, and the tower. */}
    <StateController name="cntrl_mode" states={['1', '10']} />
    <StateController name="ctrl" states={['rewards', 'damage', 'skills']} />
    <Instance name="comp_bg" is="BattleResultBgComp" constraints={PINNED_TO_CENTER} />
    <Instance name="btn_hurt" is="DamageButton" position={[54, 340]} constraints={PINNED_TO_CENTER} />
    <Instance name="btn_skill" is="SkillButton" position={[506, 340]} constraints={PINNED_TO_CENTER} />
    <InsetPanel position={[CONTENT_X, 440]} size={[CONTENT_WIDTH, 48]} constraints={PINNED_TO_CENTER} />
    <Image name="img_watch" src={icon('stopwatch', 36)} position={[70, 445]} constraints={PINNED_TO_CENTER} />
    <Text
      name="txt_timeLabel"
      text="用时"
      {...style.body}
      valign="middle"
      position={[112, 440]}
      size={[48, 47]}
      constraints={PINNED_TO_CENTER}
    />
    <Text
      name="txt_time"
      {...style.heading}
      color={color.text}
      position={[164, 440]}
      size={[110, 47]}
      constraints={PINNED_TO_CENTER}
    />
    <Image
      name="img_heart"
      src={icon('red-heart', 35)}
      position={[358, 446]}
      constraints={PINNED_TO_CENTER}
    />
    <Text
      name="txt_hpLabel"
      text="大屋血量"
      {...style.body}
      valign="middle"
      position={[400, 440]}
      size={[88, 47]}
      constraints={PINNED_TO_CENTER}
    />
    <Text
      name="txt_hp"
      {...style.heading}
      color={color.text}
      position={[492, 440]}
      size={[92, 47]}
      constraints={PINNED_TO_CENTER}
    />

    <Group name="gp_reward" show={ON_REWARD_PAGE}>
      <Heading text="奖励" position={[CONTENT_X, 496]} width={CONTENT_WIDTH} constraints={PINNED_TO_CENTER} />
      {/* Levels grant up to eight rewards. */}
      <ItemRow
        name="list_reward"
        gap={6}
        position={[CONTENT_X, 536]}
        size={[842, 108]}
        scale={0.636}
        isScrollable
        constraints={PINNED_TO_CENTER}
      />
      <Heading
        text="伤害排行"
        position={[CONTENT_X, 610]}
        width={CONTENT_WIDTH}
        constraints={PINNED_TO_CENTER}
      />
    </Group>
    <List
      name="list_hurt"
      item="BattleResultHurtItem"
      layout="column"
      scroll="vertical"
      position={[CONTENT_X, 644]}
      size={[CONTENT_WIDTH, 260]}
      show={{ ctrl: ['rewards', 'damage'] }}
      stateChanges={{ ctrl: { damage: { position: [CONTENT_X, 500], size: [CONTENT_WIDTH, 398] } } }}
      constraints={PINNED_TO_CENTER}
    />
    <List
      name="list_skill"
      item="BattleResultSkillItem"
      layout="column"
      gap={[0, 6]}
      scroll="vertical"
      position={[CONTENT_X, 500]}
      size={[CONTENT_WIDTH, 398]}
      show={{ ctrl: ['skills'] }}
      constraints={PINNED_TO_CENTER}
    />
    <NoPickedCards
      position={[CONTENT_X, 680]}
      size={[CONTENT_WIDTH, 40]}
      show={{ ctrl: ['skills'] }}
      constraints={PINNED_TO_CENTER}
    />

    {/* Drawn on top, because the stars are larger than their slots while they land. */}
    <Instance
      name="comp_star"
      is="BattleResultStarComp"
      position={[146, 306]}
      constraints={PINNED_TO_CENTER}
    />
    {/* Doubles the rewards for a rewarded ad. */}
    <Instance name="btn_doub" is="BattleResultButton" position={[40, 964]} constraints={PINNED_TO_CENTER} />
    <Instance name="btn_yes" is="ConfirmButton" position={[332, 964]} constraints={PINNED_TO_CENTER} />

    {/* Always hidden, because videos of battles can't be shared yet. */}
    <Group name="gp_share" visible={false}>
      <Text
        name="txt_share"
        text="分享战斗视频"
        {...style.label}
        position={[40, 1052]}
        size={[180, 40]}
        constraints={PINNED_TO_CENTER}
      />
      <List
        name="list_shareReward"
        item="Common/C_ItemB"
        layout="row"
        position={[230, 1044]}
        size={[120, 60]}
        constraints={PINNED_TO_CENTER}
      />
      <Instance
        name="btn_share"
        is="Common/C_ButtonP9"
        title="分享"
        position={[470, 1048]}
        constraints={PINNED_TO_CENTER}
      />
    </Group>
    {/* Details of a card. */}
    <Group name="gu_rogue" visible={false}>
      <Instance name="rogue" is="CardContainer" position={[0, (1136 - BACKDROP_SIZE[1]) / 2]} />
    </Group>
  </Component>
);

export default (
  <Package name="BattleResult" id="0tr0opu5">
    {background}
    {stars}
    {rows}
    {buttons}
    {mainScreen}
  </Package>
);
