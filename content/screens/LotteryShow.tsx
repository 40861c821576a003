// Reveals the drawn heroes: their cards turn over one by one.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  Package,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../src/data/qualities';
import { rays } from '../art/light';
import { PAW } from '../art/paw';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { tag } from '../uiKit/badges';
import { TitleRibbon } from '../uiKit/components';
import { color, QUALITIES } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { AnimationAnchor, SpecialHeroTag, StageBackdrop } from './common/components';
import { Flash, fadeFlashSteps } from './lottery/components';

const [CARD_WIDTH, CARD_HEIGHT] = [116, 168];
const COLUMNS = 5;
const CARD_GAP = 8;
const ROW_WIDTH = COLUMNS * (CARD_WIDTH + CARD_GAP) - CARD_GAP;
/** Distance between the top edges of both rows. */
const ROW_HEIGHT = CARD_HEIGHT + 26;

interface CardColors {
  /** Gradients from top to bottom. */
  border: [string, string];
  face: [string, string];
}
const cardImage = ({ border, face }: CardColors, symbol = '') =>
  svgImage(
    CARD_WIDTH,
    CARD_HEIGHT,
    draw(
      (
        defs,
      ) => `<rect x="0" y="0" width="${CARD_WIDTH}" height="${CARD_HEIGHT}" rx="20" fill="${OUTLINE_COLOR}" />
      <rect x="4" y="4" width="${CARD_WIDTH - 8}" height="${CARD_HEIGHT - 8}" rx="16" fill="${defs.gradient(...border)}" />
      <rect x="9" y="9" width="${CARD_WIDTH - 18}" height="${CARD_HEIGHT - 18}" rx="12" fill="${defs.gradient(...face)}" />${symbol}`,
    ),
    { pixelRatio: 3 },
  );
const cardBack = cardImage(
  { border: ['#a5a8f7', '#37329a'], face: ['#4b4fc4', '#2a2261'] },
  `<g transform="translate(58 84) scale(2.6)" fill="#ffd04a" opacity=".85">${PAW}</g>`,
);
const cards = Array.from({ length: HeroMaxQuality }, (_, i) => {
  const { frame, fill } = QUALITIES[heroGrade(i + 1).quality]!;
  const image = cardImage({ border: [frame.light, frame.dark], face: [frame.light, fill.dark] });
  return <ImageItem name={`card_${i + 1}`} image={image} />;
});

/** Slots for ten cards in two rows. */
const cardPositions = Array.from({ length: 10 }, (_, i): [number, number] => [
  (i % COLUMNS) * (CARD_WIDTH + CARD_GAP),
  Math.floor(i / COLUMNS) * ROW_HEIGHT,
]);
/** Position of a single card. Ten cards fly in from here. */
const CENTER_POSITION: [number, number] = [(ROW_WIDTH - CARD_WIDTH) / 2, ROW_HEIGHT / 2];
const SINGLE_CARD_SCALE = 2;

export default (
  <Package name="LotteryShow" id="k9vi2mu8">
    <ImageItem name="card_0" image={cardBack} />
    {cards}
    {/* Card with a drawn hero, which is turned over. */}
    <Component name="LotteryCard" id="igred" size={[CARD_WIDTH, CARD_HEIGHT]} pivot={[0.5, 0.5]}>
      <DynamicImage
        name="img_card"
        url="card_0"
        size={[CARD_WIDTH, CARD_HEIGHT]}
        pivot={[0.5, 0.5]}
        fit="fill"
      />
      <Group name="gp_info">
        <DynamicImage name="img_hero" position={[8, 18]} size={[100, 100]} fit="contain" />
        <DynamicImage name="img_banner" position={[8, 6]} size={[28, 84]} fit="fill" />
        <DynamicImage name="img_job" position={[2, 2]} size={[40, 40]} fit="contain" />
        <SpecialHeroTag position={[80, 84]} />
        <DynamicImage name="img_name" position={[6, 116]} size={[104, 26]} fit="contain" />
        <Text name="txt_num" {...style.hud} fontSize={19} position={[20, 138]} size={[76, 24]} />
        <Image name="img_new" src={tag('新', 'danger', 18)} position={[80, -8]} pivot={[0.5, 0.5]} />
      </Group>
      {/* Burst of light when the card is turned over. */}
      <AnimationAnchor name="gp_role1" position={[CARD_WIDTH / 2, CARD_HEIGHT / 2]} scale={0.6} />
      {/* First half of turning over: the back becomes narrow. */}
      <Transition
        name="roll"
        steps={[
          {
            startMs: 0,
            target: 'img_card',
            prop: 'scale',
            from: [1, 1],
            to: [0, 1.1],
            ms: 150,
            ease: 'quadIn',
          },
        ]}
      />
      {/* Second half of turning over: the front becomes wide, and its content fades in. */}
      <Transition
        name="face"
        steps={[
          {
            startMs: 0,
            target: 'img_card',
            prop: 'scale',
            from: [0, 1.1],
            to: [1, 1],
            ms: 200,
            ease: 'backOut',
          },
          { startMs: 0, target: 'gp_info', prop: 'alpha', from: 0, to: 0 },
          { startMs: 90, target: 'gp_info', prop: 'alpha', from: 0, to: 1, ms: 110 },
        ]}
      />
      {/* Cards of special heroes shake instead of turning over. */}
      <Transition
        name="shake"
        steps={[-5, 5, -6, 6, -5, 5, 0].map((x, i, offsets) => ({
          startMs: i * 60,
          target: 'img_card',
          prop: 'xy' as const,
          from: [i === 0 ? 0 : offsets[i - 1], 0] satisfies [number, number],
          to: [x, 0] satisfies [number, number],
          ms: 60,
        }))}
      />
      {/* The tag for new heroes lands on the card. */}
      <Transition
        name="new"
        steps={[
          {
            startMs: 0,
            target: 'img_new',
            prop: 'scale',
            from: [2, 2],
            to: [1, 1],
            ms: 220,
            ease: 'backOut',
          },
        ]}
      />
    </Component>

    {/* A single large card, or ten cards in two rows. */}
    <Component
      name="LotteryCardComp"
      id="hqkij"
      size={[ROW_WIDTH, ROW_HEIGHT + CARD_HEIGHT]}
      blocksTouches={false}
    >
      <StateController name="ctrl" states={['one', 'ten']} />
      <Group name="gp_1">
        <Instance
          name="img_card"
          is="LotteryCard"
          position={CENTER_POSITION}
          scale={SINGLE_CARD_SCALE}
          pivot={[0.5, 0.5]}
        />
      </Group>
      <Group name="gp_10">
        {cardPositions.map((position, i) => (
          <Instance name={`img_card${i}`} is="LotteryCard" position={position} pivot={[0.5, 0.5]} />
        ))}
      </Group>
      {/* The ten cards fly from the centre to their slots. */}
      <Transition
        name="move"
        steps={cardPositions.map((to, i) => ({
          startMs: i * 45,
          target: `img_card${i}`,
          prop: 'xy' as const,
          from: CENTER_POSITION,
          to,
          ms: 260,
          ease: 'backOut' as const,
        }))}
      />
    </Component>

    <Component name="LotteryShowMain" id="igre0" size={[640, 1136]}>
      <StateController name="ctrl" states={['one', 'ten']} />
      <StageBackdrop name="img_overlay" alpha={0.93} />
      <Image
        name="img_bg"
        src={rays()}
        position={[320, 520]}
        pivot={[0.5, 0.5]}
        anchor
        alpha={0.8}
        constraints="middle-middle"
        touchable={false}
      />
      <TitleRibbon
        text="招募成功"
        position={[150, 164]}
        width={340}
        height={80}
        constraints="middle-middle"
      />
      <Instance
        name="gp_card"
        is="LotteryCardComp"
        position={[(640 - ROW_WIDTH) / 2, 350]}
        constraints="middle-middle"
      />
      <Instance
        name="btn_ok"
        is="Common/C_ButtonP2"
        title="确定"
        position={[84, 880]}
        size={[220, 64]}
        constraints="middle-middle"
      />
      <Instance
        name="btn_again"
        is="Common/C_ButtonP1"
        title="再抽1次"
        position={[336, 880]}
        size={[220, 64]}
        constraints="middle-middle"
        stateChanges={{ ctrl: { ten: { text: '再抽10次' } } }}
      />
      <Text
        text="点击卡牌可以查看英雄"
        {...style.caption}
        color={color.white}
        position={[120, 800]}
        size={[400, 34]}
        constraints="middle-middle"
      />
      <AnimationAnchor name="gp_ani" position={[320, 230]} constraints="middle-middle" />
      <Flash name="gp_role1" position={[320, 520]} />
      <Transition name="flash" steps={fadeFlashSteps} />
      <Transition
        name="rotateRays"
        autoPlay={{ repeat: -1 }}
        steps={[{ startMs: 0, target: 'img_bg', prop: 'rotation', from: 0, to: 360, ms: 40000 }]}
      />
    </Component>
  </Package>
);
