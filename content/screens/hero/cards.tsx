// Heroes in a team and in the list below it.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  type JsxNode,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { draw, OUTLINE_COLOR, svgImage } from '../../art/svg';
import { icon, tag } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { color } from '../../uiKit/palette';
import { style } from '../../uiKit/text';
import { AnimationAnchor, NotificationBadge, SpecialHeroTag } from '../common/components';

export const CARD = { width: 148, height: 168, feetY: 122 };
/** Card in a list, with padding for the badge over its corner. */
const CARD_CELL = { x: 6, y: 8, width: 154, height: 180 };

/** Round platform under the heroes of a team. Their feet are at (66, 24). */
export const heroPedestal = svgImage(
  132,
  50,
  draw(
    (defs) => `
    <ellipse cx="66" cy="28" rx="64" ry="21" fill="#1d1030" opacity=".3"/>
    <ellipse cx="66" cy="23" rx="63" ry="21" fill="${defs.gradient('#fbedc6', '#e9d29a')}" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
    <ellipse cx="66" cy="22" rx="48" ry="14" fill="#e2c98e"/>`,
  ),
);
/** Centre of the ring in `availableSlotLight`. */
const RING_Y = 129;
/** Blue ring below the hero, and a glow behind him. */
const availableSlotLight = svgImage(
  140,
  160,
  draw((defs) => {
    const glow = defs.radialGradient(
      [
        [0.3, '#ffffff', 0.6],
        [0.65, '#8fdcff', 0.6],
        [1, '#3aa0ff', 0],
      ],
      { radius: 0.5 },
    );
    return `
    <ellipse cx="70" cy="80" rx="70" ry="80" fill="${glow}"/>
    <ellipse cx="70" cy="${RING_Y}" rx="64" ry="26" fill="${defs.gradient('#5cc0ff', '#2b7fe8')}" stroke="#fff" stroke-width="6"/>`;
  }),
);

/** Moves an element of a card to this position if the hero is in the team. */
const positionInTeam = (position: Vec2) => ({ ctrl: { front: { position }, back: { position } } });

/** Hero on a card or on a platform of the team. Each package needs its own component. */
const HeroCard = ({ name, id, children }: { name: string; id?: string; children?: JsxNode }) => (
  <Component name={name} id={id} size={[CARD.width, CARD.height]}>
    {/* Front or back row of the team, or a card in a list, which is the initial state. */}
    <StateController name="ctrl" states={['front', 'back', 'card']} selected={2} />
    {/* Code selects a state, but both look the same. */}
    <StateController name="ver" states={['old', 'new']} />
    {/* Marks slots that the selected hero can take. */}
    <Image name="img_switch" src={availableSlotLight} position={[4, CARD.feetY - RING_Y]} visible={false} />
    <AnimationAnchor name="gp_hero" position={[CARD.width / 2, CARD.feetY]} scale={0.9} />
    <Group name="gp_com">
      <DynamicImage name="img_banner" position={[62, 4]} size={[84, 26]} fit="fill" visible={false} />
      <DynamicImage
        name="img_job"
        position={[-6, -8]}
        size={[46, 46]}
        fit="contain"
        stateChanges={positionInTeam([0, 92])}
      />
      <Text
        name="lb_lv"
        {...style.hud}
        align="right"
        position={[50, 2]}
        size={[92, 30]}
        // High enough not to be covered by the hats of the next row.
        stateChanges={positionInTeam([54, 106])}
      />
      <Instance
        name="comp_star"
        is="Common/C_StarHero"
        position={[32.5, 118]}
        constraints="center-center"
        touchable={false}
        show={{ ctrl: ['card'] }}
      />
    </Group>
    {/* Hidden, because `lb_lv` shows the level. */}
    <Image name="img_lvBg" src={tag('级', 'secondary')} position={[100, 6]} visible={false} />
    <Text name="txt_level" {...style.hud} align="right" position={[50, 2]} size={[92, 30]} visible={false} />
    <SpecialHeroTag position={[112, 36]} />
    {children}
  </Component>
);
/** Number of heroes per career. */
const CareerNum = ({ id }: { id: string }) => (
  <Component name="HeroCareerNum" id={id} size={[74, 36]} blocksTouches={false}>
    {/* Unused so far. */}
    <DynamicImage name="img_banner" position={[4, 0]} size={[30, 90]} fit="fill" visible={false} />
    <DynamicImage name="img_job" size={[34, 34]} fit="contain" />
    <Text name="lb_name" {...style.attribute} position={[36, 0]} size={[40, 34]} />
  </Component>
);
/** Components that select a hero's slot. */
export const formationCards = [
  <HeroCard name="HeroFormationAvatarComp" id="sgyd2" />,
  <CareerNum id="sgyd4" />,
];

/** Position of the arrow that shows that the hero can get another star. */
const UPGRADE_ARROW_POSITION: Vec2 = [118, 84];
const RAISED_ARROW_POSITION: Vec2 = [118, 78];

export const cards = [
  <HeroCard name="HeroAvatarComp" id="k58g12">
    <Image name="img_upgrade" src={icon('up-arrow', 26)} position={UPGRADE_ARROW_POSITION} visible={false} />
    <NotificationBadge name="red" corner={[CARD.width, 0]} />
    <Transition
      name="tween_upgrade"
      steps={[
        {
          startMs: 0,
          target: 'img_upgrade',
          prop: 'xy',
          from: UPGRADE_ARROW_POSITION,
          to: RAISED_ARROW_POSITION,
          ms: 450,
          ease: 'sineOut',
        },
        {
          startMs: 450,
          target: 'img_upgrade',
          prop: 'xy',
          from: RAISED_ARROW_POSITION,
          to: UPGRADE_ARROW_POSITION,
          ms: 450,
          ease: 'sineIn',
        },
      ]}
    />
    {/* Plays while a dragged hero can be dropped here. */}
    <Transition
      name="tween_fly"
      steps={[
        {
          startMs: 0,
          target: 'gp_hero',
          prop: 'scale',
          from: [0.9, 0.9],
          to: [1.02, 1.02],
          ms: 120,
          ease: 'backOut',
        },
        { startMs: 0, target: 'gp_hero', prop: 'alpha', from: 1, to: 0.6, ms: 120 },
      ]}
    />
  </HeroCard>,

  <ProgressBar name="PieceBar" size={[124, 24]} color="blue" title="valueAndMax" />,
  <ProgressBar name="ReadyBar" size={[124, 24]} color="green" title="valueAndMax" />,
  <Component name="HeroBoxComp" id="dbn31k" size={[CARD_CELL.width, CARD_CELL.height]} pivot={[0.5, 0.5]}>
    <StateController name="c1" states={['collecting', 'ready', 'maxStars']} />
    <DynamicImage
      name="img_quality"
      position={[CARD_CELL.x, CARD_CELL.y]}
      size={[CARD.width, CARD.height + 4]}
      fit="fill"
    />
    <Instance name="comp_hero" is="HeroAvatarComp" position={[CARD_CELL.x, CARD_CELL.y]} />
    <Instance
      name="bar_cur"
      is="PieceBar"
      position={[12 + CARD_CELL.x, 140 + CARD_CELL.y]}
      value={0}
      touchable={false}
      show={{ c1: ['collecting'] }}
    />
    <Instance
      name="bar_max"
      is="ReadyBar"
      position={[12 + CARD_CELL.x, 140 + CARD_CELL.y]}
      value={0}
      touchable={false}
      show={{ c1: ['ready'] }}
    />
    <Text
      name="txt_maxStars"
      text="满星"
      {...style.hud}
      color={color.gold}
      position={[12 + CARD_CELL.x, 138 + CARD_CELL.y]}
      size={[124, 26]}
      show={{ c1: ['maxStars'] }}
    />
    <Transition
      name="tween_upgrade"
      steps={[
        { startMs: 0, target: 'bar_max', prop: 'alpha', from: 1, to: 0.65, ms: 500, ease: 'sineInOut' },
        { startMs: 500, target: 'bar_max', prop: 'alpha', from: 0.65, to: 1, ms: 500, ease: 'sineInOut' },
      ]}
    />
  </Component>,

  /** Dragged hero, which follows the pointer. */
  <Component name="HeroAvatar" id="qw47g" size={[121, 148]} blocksTouches={false}>
    <AnimationAnchor name="loader_ani" position={[60, 120]} scale={1.1} />
  </Component>,
  <CareerNum id="ga1e1d" />,
];
