// The team in front of the castle, and a talkative guest at his table.

import { Component, DynamicImage, Image, Instance, StateController, Text } from '#screen/elements';
import { TEAM_POSITIONS } from '../../art/plaza';
import { draw, OUTLINE_COLOR, svgImage } from '../../art/svg';
import { style } from '../../uiKit/text';
import { AnimationAnchor, SpecialHeroTag } from '../common/components';

/** Scale of characters in menus: pixels per unit. */
const MENU_SCALE = 1.2;
const CARD_LAYOUT = { width: 110, feetY: 126 };

const BUBBLE_PATH =
  'M24 5 H148 Q167 5 167 24 V80 Q167 99 148 99 H104 L86 117 L74 99 H24 Q5 99 5 80 V24 Q5 5 24 5Z';
const bubble = svgImage(
  172,
  122,
  draw(
    (defs) => `
    <path d="${BUBBLE_PATH}" fill="${defs.gradient('#fffaf0', '#fdebcb')}" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>`,
  ),
);

/** To the left of the path, so that the castle stays visible. */
export const GUEST_POSITION = { x: 208, y: 528 };

export const team = [
  <Component name="LobbyHeroComp" id="sw525i" size={[CARD_LAYOUT.width, 140]}>
    <StateController name="ver" states={['old', 'new']} />
    <AnimationAnchor name="gp_hero" position={[CARD_LAYOUT.width / 2, CARD_LAYOUT.feetY]} />
    <SpecialHeroTag position={[80, 100]} />
  </Component>,
  <Component name="ChallengeDialog" id="oc8m5t" size={[172, 122]} blocksTouches={false}>
    <Image name="img_bubble" src={bubble} />
    <Text
      name="lb_tips"
      {...style.body}
      fontSize={18}
      leading={4}
      align="center"
      valign="middle"
      position={[11, 9]}
      size={[150, 88]}
      autoSize="shrink"
    />
  </Component>,
  <Component name="LobbyMiddleComp" id="sw525j" size={[640, 1136]} blocksTouches={false}>
    {/* The guest. */}
    <AnimationAnchor name="gp_role" position={[GUEST_POSITION.x, GUEST_POSITION.y]} scale={0.85} />
    {/* The guest's table ("zhuozi"). */}
    <DynamicImage
      name="img_zhuozi"
      position={[GUEST_POSITION.x - 50, GUEST_POSITION.y - 28]}
      size={[100, 52]}
      fit="contain"
      touchable={false}
    />
    {TEAM_POSITIONS.map(([x, y, characterScale], i) => {
      const scale = characterScale / MENU_SCALE;
      return (
        <Instance
          // The back row comes first, so that the first four heroes are drawn in front.
          name={`comp_hero${(i + 4) % 8}`}
          is="LobbyHeroComp"
          scale={scale}
          position={[x - (CARD_LAYOUT.width / 2) * scale, y - CARD_LAYOUT.feetY * scale]}
        />
      );
    })}
    {/* Speech bubble of the guest, which fades in. */}
    <Instance
      name="gp_dialog"
      is="ChallengeDialog"
      position={[GUEST_POSITION.x - 84, GUEST_POSITION.y - 218]}
      alpha={0}
      touchable={false}
    />
  </Component>,
];
