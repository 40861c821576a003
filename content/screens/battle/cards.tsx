// Hero cards at the bottom edge, and the offered battle cards.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  RichText,
  Shape,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { mix } from '../../art/color';
import { draw, OUTLINE_COLOR, svgImage } from '../../art/svg';
import { careerBadge, tag } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { buttonBackground } from '../../uiKit/buttonImages';
import { SquareButton } from '../../uiKit/buttons';
import { TitleRibbon } from '../../uiKit/components';
import { color, QUALITIES } from '../../uiKit/palette';
import { cacheImage } from '../../uiKit/shapes';
import { style } from '../../uiKit/text';
import { AnimationAnchor } from '../common/components';
import { COUNT_FONT } from './components';

const heroes = [
  /** Career badge with its pennant. */
  <Component name="BattleHeroJobComp" id="mx2s7v" size={[42, 90]} blocksTouches={false}>
    <DynamicImage name="img_bg" position={[6, 6]} size={[30, 90]} fit="fill" />
    <DynamicImage name="loader_job" size={[42, 42]} fit="contain" />
  </Component>,
  <Component name="BattleHeroLevelComp" id="cp5h77" size={[32, 90]} blocksTouches={false}>
    <DynamicImage name="img_bg" position={[1, 0]} size={[30, 90]} fit="fill" />
    <Text name="txt_lv" {...style.hud} fontSize={24} position={[-4, 5]} size={[40, 30]} />
  </Component>,
  <ProgressBar name="CardBar" size={[101, 16]} color="gold" />,

  /** Hero card at the bottom of the screen, with the progress until the hero's next dispatch. */
  <Component name="BattleCardComp" id="kqs220" size={[121, 148]} pivot={[0.5, 0.5]}>
    <DynamicImage name="loader_quality" size={[121, 148]} fit="fill" />
    <AnimationAnchor name="loader_ani" position={[62, 116]} />
    <Instance name="comp_bar" is="CardBar" position={[10, 121]} value={0} touchable={false} />
    <Instance name="comp_level" is="BattleHeroLevelComp" position={[82, 2]} touchable={false} />
    <Instance name="comp_job" is="BattleHeroJobComp" position={[-5, -8]} touchable={false} />
    <AnimationAnchor name="gp_ani" position={[60.5, 72]} />
    {/* Plays while a dragged hero can be dropped here. */}
    <Transition
      name="tween_fly"
      steps={[
        { startMs: 0, prop: 'scale', from: [1, 1], to: [1.1, 1.1], ms: 120, ease: 'backOut' },
        { startMs: 0, target: 'loader_ani', prop: 'alpha', from: 1, to: 0.55, ms: 120 },
      ]}
    />
  </Component>,
  /** Dragged hero, which follows the pointer. */
  <Component name="BattleCardAvatarComp" id="rvik5x" size={[121, 148]} blocksTouches={false}>
    <AnimationAnchor name="loader_ani" position={[62, 116]} scale={1.12} />
  </Component>,
  <Component name="BattleCardListComp" id="omgt5w" size={[640, 152]} blocksTouches={false}>
    <List
      name="list_card"
      item="BattleCardComp"
      layout="row"
      gap={[4, 0]}
      position={[9, 4]}
      size={[622, 148]}
    />
    <Instance name="comp_card" is="BattleCardAvatarComp" visible={false} touchable={false} />
  </Component>,
];

const CARD_WIDTH = 198;

/** Top half of an offered card, in the colours of its quality. The bottom half is part of the card itself. */
const cardTopImage = (quality: number) =>
  cacheImage(`offer ${quality}`, () => {
    const { light, dark } = QUALITIES[quality]!.fill;
    const body = draw((defs) => {
      const clipPath = defs.clipPath(`<rect x="8" y="8" width="182" height="178" rx="17" fill="#fff" />`);
      const gradient = defs.verticalGradient([
        [0, mix(light, '#ffffff', 0.42)],
        [0.5, light],
        [1, dark],
      ]);
      const rays = Array.from(
        { length: 10 },
        (_, i) => `<path d="M0 0 L-17 -180 H17Z" transform="translate(99 92) rotate(${i * 36 + 9})"/>`,
      );
      return `<g clip-path="${clipPath}"><rect x="8" y="8" width="182" height="166" fill="${gradient}"/>
        <rect x="8" y="8" width="182" height="3" fill="#fff" opacity=".6"/><g fill="#fff" opacity=".24">${rays.join('')}</g></g>`;
    });
    return svgImage(CARD_WIDTH, 180, body);
  });
/** Band behind a card's name. It is dark, because names have the colour of their quality. */
const nameBackground = (quality: number) =>
  cacheImage(`offer name ${quality}`, () => {
    const { light } = QUALITIES[quality]!.frame;
    return svgImage(
      60,
      50,
      draw((defs) => {
        const shadow = '<rect x="0" y="3" width="60" height="47" rx="13" fill="#140a28" opacity=".25"/>';
        const outline = `<rect x="0" y="0" width="60" height="47" rx="13" fill="${OUTLINE_COLOR}" />`;
        const frame = `<rect x="3.5" y="3.5" width="53" height="40" rx="9.5" fill="${light}" />`;
        const surface = `<rect x="6" y="6" width="48" height="35" rx="7.5" fill="${defs.gradient('#2f2259', '#1b1238')}" />`;
        return `
        ${shadow}${outline}
        ${frame}${surface}`;
      }),
      { nineSlice: [20, 20, 22, 22] },
    );
  });
/** Property changes that select an image for each state of a controller. State 0 is for the quality or career 1. */
const iconsByState = (states: number, createIcon: (id: number) => ReturnType<typeof svgImage>) =>
  Object.fromEntries(Array.from({ length: states }, (_, state) => [state, { icon: createIcon(state + 1) }]));
const CAREER_STATES = 5;
const QUALITY_STATES = QUALITIES.length - 1;

/** Outlines on top of each other, narrower and less transparent towards the middle. */
const glowLines = [26, 21, 16, 11].map(
  (width, i) =>
    `<rect x="24" y="24" width="72" height="72" rx="26" fill="none" stroke="#ffd04a" stroke-opacity="${0.1 + i * 0.09}" stroke-width="${width}"/>`,
);
const suggestionGlow = svgImage(
  120,
  120,
  `
    ${glowLines.join('')}
    <rect x="24" y="24" width="72" height="72" rx="26" fill="none" stroke="#fff2a0" stroke-width="6"/>`,
  { nineSlice: [54, 54, 54, 54] },
);
const offerComponents = [
  <Component name="SuggestionHighlight" size={[CARD_WIDTH, 372]} blocksTouches={false}>
    <Image name="img_glow" src={suggestionGlow} position={[-25, -25]} size={[CARD_WIDTH + 50, 422]} />
    <Image name="img_tag" src={tag('推荐', 'danger', 22)} position={[134, -10]} rotation={4} />
  </Component>,
  /** Offered card: a skill or a hero. No career is selected until code sets one. */
  <Component
    name="BattleRoguelikeItem"
    id="xjw75j"
    size={[CARD_WIDTH, 380]}
    pivot={[0.5, 0.5]}
    button={{ pressEffectValue: 0.97 }}
  >
    {/* Career ("job"). */}
    <StateController name="cntlr_job" states={CAREER_STATES} selected={-1} />
    <StateController name="cntlr_quality" states={QUALITY_STATES} />
    <StateController name="cntlr_type" states={['skill', 'hero']} />
    <DynamicImage name="icon" url="" size={[CARD_WIDTH, 380]} fit="fill" />
    <Image
      name="img_cardTop"
      src={cardTopImage(1)}
      stateChanges={{ cntlr_quality: iconsByState(QUALITY_STATES, cardTopImage) }}
    />
    {/* Highlights the recommended card. */}
    <Instance name="img_suggest" is="SuggestionHighlight" visible={false} touchable={false} />
    <DynamicImage
      name="loader_skill"
      position={[24, 14]}
      size={[150, 150]}
      fit="contain"
      show={{ cntlr_type: ['skill'] }}
    />
    <AnimationAnchor name="loader_hero" position={[100, 162]} />
    <Image
      name="img_nameBackground"
      src={nameBackground(1)}
      position={[-9, 162]}
      size={[CARD_WIDTH + 18, 50]}
      stateChanges={{ cntlr_quality: iconsByState(QUALITY_STATES, nameBackground) }}
    />
    <Text
      name="txt_name"
      {...style.label}
      fontSize={25}
      position={[4, 162]}
      size={[CARD_WIDTH - 8, 45]}
      autoSize="shrink"
    />
    <RichText
      name="txt_desc"
      {...style.body}
      fontSize={19}
      leading={6}
      align="center"
      valign="middle"
      position={[14, 217]}
      size={[CARD_WIDTH - 28, 113]}
      autoSize="shrink"
      stateChanges={{ cntlr_type: { skill: { size: [CARD_WIDTH - 28, 149] } } }}
    />
    <Instance
      name="comp_starNew"
      is="Common/C_StarHero"
      position={[57.5, 334]}
      constraints="center-center"
      visible={false}
    />
    <Instance name="comp_level" is="BattleHeroLevelComp" position={[158, 4]} visible={false} />
    <DynamicImage name="img_banner" position={[2, 4]} size={[36, 108]} fit="fill" />
    <DynamicImage
      name="loader_job"
      url={careerBadge(0)}
      position={[-8, -10]}
      size={[54, 54]}
      fit="contain"
      stateChanges={{ cntlr_job: iconsByState(CAREER_STATES, careerBadge) }}
    />
  </Component>,

  /** Button that refreshes the offered cards, for free or for a rewarded ad. */
  <Component name="BattleRogueButton" id="kwd26y" size={[230, 64]} button>
    <StateController name="ctrl" states={['ad', 'free']} />
    <Image
      name="img_button"
      src={buttonBackground('ad', 64)}
      size={[230, 68]}
      stateChanges={{ ctrl: { free: { icon: buttonBackground('secondary', 64) } } }}
    />
    <Group name="gp_title">
      <Instance name="img_ad" is="Common/C_AdIcon" position={[50, 16]} show={{ ctrl: ['ad'] }} />
      <Text
        name="txt_num"
        text="X"
        font={COUNT_FONT}
        fontSize={36}
        align="center"
        valign="middle"
        position={[10, 10]}
        size={[210, 40]}
        stateChanges={{ ctrl: { ad: { position: [32, 10] } } }}
      />
    </Group>
  </Component>,
  <SquareButton name="HelpButton" kind="primary" size={64} symbol="help" />,

  <Component name="BattleRoguelikeComp" id="xjw75i" size={[640, 1136]} blocksTouches={false}>
    <StateController name="cntrl_type" states={['regular', 'boss']} />
    <Image
      name="img_overlay"
      src={offerOverlay()}
      position={[0, -400]}
      size={[640, 1536]}
      touchable={false}
    />
    {/* Above the cards, the exit button still works. Everything below them is blocked. */}
    <Shape shape="none" position={[0, 510]} size={[640, 626]} />
    <TitleRibbon text="选择一张卡牌" position={[130, 518]} width={380} color="indigo" />
    <Text
      name="txt_diceNum"
      {...style.hudGold}
      font={COUNT_FONT}
      fontSize={36}
      position={[350, 586]}
      size={[110, 36]}
      show={{ cntrl_type: ['boss'] }}
    />
    <Text
      text="击败首领的奖励"
      {...style.hudGold}
      fontSize={24}
      align="right"
      position={[150, 586]}
      size={[200, 36]}
      show={{ cntrl_type: ['boss'] }}
    />
    <List
      name="list_card"
      item="BattleRoguelikeItem"
      layout="row"
      gap={[13, 0]}
      align="center"
      position={[0, 644]}
      size={[640, 380]}
    />
    <Instance name="btn_ad" is="BattleRogueButton" position={[170, 1044]} visible={false} />
    {/* The same button without a rewarded ad. */}
    <Instance
      name="btn_refresh"
      is="BattleRogueButton"
      set={{ ctrl: 'free' }}
      position={[170, 1044]}
      visible={false}
    />
    <Instance name="btn_helper" is="HelpButton" position={[540, 1044]} />
  </Component>,
];

/** Dims the screen behind the cards. The battlefield above them stays visible. */
function offerOverlay() {
  return cacheImage('offerOverlay', () =>
    svgImage(
      16,
      384,
      draw((defs) => {
        const gradient = defs.verticalGradient([
          [0, color.overlay, 0.3],
          [0.45, color.overlay, 0.42],
          [0.66, color.overlay, 0.9],
          [1, color.overlay, 0.94],
        ]);
        return `<rect width="16" height="384" fill="${gradient}"/>`;
      }),
      { pixelRatio: 1 },
    ),
  );
}

export const cards = [heroes, offerComponents];
