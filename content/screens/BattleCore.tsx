// Battlefield components besides the characters. Those of a role are positioned relative to its origin, 24 px
// above its feet.

import { Component, DynamicImage, Image, Instance, Package, StateController, Text } from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { campMarker } from '../art/effects';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { cacheImage } from '../uiKit/shapes';
import { style } from '../uiKit/text';

const FEET_Y = 24;
const CAMP_COLORS = {
  own: { light: '#4fc3ff', dark: '#1c57c4', bar: ['#b9f78a', '#4fc93a'] },
  enemy: { light: '#ff5a55', dark: '#a3142f', bar: ['#ff9a8a', '#f0343f'] },
} as const;
type Camp = keyof typeof CAMP_COLORS;
const CAMPS: Camp[] = ['own', 'enemy'];

/** Marker without the arrow, which is its last path, because `directionArrow` rotates separately. */
const markerImage = (camp: Camp) =>
  svgImage(58, 30, campMarker(camp).replace(/<path[^>]*>\s*$/, ''), { topLeft: [-29, -15] });

/** Arrow that points to the right. Code rotates it to the role's walking direction. */
const directionArrow = (camp: Camp) => {
  const { light, dark } = CAMP_COLORS[camp];
  return svgImage(
    44,
    44,
    `<path d="M11 -7 L20 0 L11 7Z" fill="${light}" stroke="${dark}" stroke-width="2.4" stroke-linejoin="round"/>`,
    { topLeft: [-22, -22] },
  );
};

const barTrack = () =>
  cacheImage('role track', () => {
    const outline = `<rect x="0" y="0" width="40" height="9" rx="4.5" fill="${OUTLINE_COLOR}" />`;
    const surface = '<rect x="2" y="2" width="36" height="5" rx="2.5" fill="#4a3a6e" />';
    return svgImage(40, 9, outline + surface, { nineSlice: [8, 8, 4, 4] });
  });
const barFill = (camp: Camp) => {
  const [top, bottom] = CAMP_COLORS[camp].bar;
  const body = draw((defs) => {
    const surface = `<rect x="0" y="0" width="36" height="5" rx="2.5" fill="${defs.gradient(top, bottom)}" />`;
    const highlight =
      '<rect x="1.5" y="0.8" width="33" height="1.5" rx="0.75" fill="#ffffff" opacity=".55"/>';
    return surface + highlight;
  });
  return svgImage(36, 5, body);
};

/** Controllers that select the camp's colours and the larger size of bosses. */
const CampControllers = () => [
  <StateController name="cntlr_camp" states={CAMPS} />,
  <StateController name="cntlr_boss" states={['ordinary', 'boss']} />,
];

/** Coloured plates under the feet, with an image name for each camp, and the direction arrow. */
const CampMarkers = ({ names }: { names: Record<Camp, string> }) => [
  ...CAMPS.map((camp) => (
    <Image
      name={names[camp]}
      src={markerImage(camp)}
      position={[-29, FEET_Y - 15]}
      pivot={[0.5, 0.5]}
      show={{ cntlr_camp: [camp] }}
      stateChanges={{ cntlr_boss: { boss: { scale: [1.9, 1.9] } } }}
    />
  )),
  <Image
    name="img_dir"
    src={directionArrow('own')}
    position={[-22, FEET_Y - 22]}
    pivot={[0.5, 0.5]}
    stateChanges={{ cntlr_camp: { enemy: { icon: directionArrow('enemy') } } }}
  />,
];

/** Initial health bar. `HpBarCntlr` moves it right above the head. */
const BAR = { x: -20, y: FEET_Y - 76, width: 40, height: 9 };
/** The wider bar of bosses and giants, before the battle moves it to their heads. Speech bubbles are above it. */
const BOSS_BAR = { x: -56, y: FEET_Y - 146, width: 112, height: 16 };
/** Returns position and size of a bar, or of the area inside its outline. */
const boundsOf = (bar: typeof BAR, { outlineWidth = 0 } = {}): { position: Vec2; size: Vec2 } => ({
  position: [bar.x + outlineWidth, bar.y + outlineWidth],
  size: [bar.width - 2 * outlineWidth, bar.height - 2 * outlineWidth],
});
const HealthFill = ({ name, camp }: { name: string; camp: Camp }) => (
  <Image
    name={name}
    src={barFill(camp)}
    {...boundsOf(BAR, { outlineWidth: 2 })}
    fill={{ method: 'horizontal', amount: 1 }}
    show={{ cntlr_camp: [camp] }}
    stateChanges={{ cntlr_boss: { boss: boundsOf(BOSS_BAR, { outlineWidth: 3 }) } }}
  />
);

/** Two lines of text. Larger bubbles would cover the battle. */
const BUBBLE_SIZE: Vec2 = [220, 80];
const BUBBLE_PATH =
  'M20 3 H200 Q217 3 217 20 V45 Q217 62 200 62 H122 L108 76 L98 62 H20 Q3 62 3 45 V20 Q3 3 20 3Z';
const bubble = svgImage(
  ...BUBBLE_SIZE,
  draw(
    (defs) => `
    <path d="${BUBBLE_PATH}" fill="${defs.gradient('#fffaf0', '#fdebcb')}" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>`,
  ),
);

export default (
  <Package name="BattleCore" id="ec4395wv">
    <Component name="BattleMapComp" id="xjw7y" size={[640, 1136]}>
      <DynamicImage
        name="loader_map"
        size={[640, 1136]}
        fit="cover"
        constraints={['width', 'height']}
        touchable={false}
      />
    </Component>
    <Component
      name="BattleRoleComp"
      id="xjw70"
      size={[56, 56]}
      pivot={[0.5, 0.5]}
      anchor
      blocksTouches={false}
    >
      <DynamicImage name="loader_role" size={[56, 56]} fit="contain" constraints={['width', 'height']} />
    </Component>

    <Component name="BattleRoleBgComp" id="kcpl7i" size={[56, 56]} blocksTouches={false}>
      <CampControllers />
      {/* Code expects these names, although the images aren't health bars here. */}
      <CampMarkers names={{ own: 'img_hp0', enemy: 'img_hp1' }} />
    </Component>
    <Component name="BattleRoleHpComp" id="xjw7a" size={[56, 56]} blocksTouches={false}>
      <CampControllers />
      <CampMarkers names={{ own: 'img_own', enemy: 'img_enemy' }} />
      <Image
        name="img_track"
        src={barTrack()}
        {...boundsOf(BAR)}
        stateChanges={{ cntlr_boss: { boss: boundsOf(BOSS_BAR) } }}
      />
      <HealthFill name="img_hp0" camp="own" />
      <HealthFill name="img_hp1" camp="enemy" />
      <Instance
        name="comp_talk"
        is="BattleRoleTalkComp"
        position={[-106, BOSS_BAR.y - BUBBLE_SIZE[1]]}
        visible={false}
      />
    </Component>
    <Component name="BattleRoleTalkComp" id="75239f" size={BUBBLE_SIZE} blocksTouches={false}>
      <Image name="img_bubble" src={bubble} />
      <Text
        name="txt_talk"
        {...style.body}
        leading={2}
        align="center"
        valign="middle"
        position={[12, 6]}
        size={[196, 54]}
        autoSize="shrink"
      />
    </Component>

    <Component
      name="BattleFlyWordComp"
      id="xjw711"
      size={[120, 40]}
      pivot={[0.5, 0.5]}
      anchor
      blocksTouches={false}
    >
      <Text name="txt_value" {...style.name} align="center" valign="middle" size={[120, 40]} />
    </Component>
  </Package>
);
