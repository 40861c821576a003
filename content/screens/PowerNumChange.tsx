// Shows a change of the player's power.

import { Component, Image, Instance, Package, StateController, Text, Transition } from '#screen/elements';
import type { Vec2 } from '../../src/engine/ui/format';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { icon } from '../uiKit/badges';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

/** Green arrow up, or the same arrow in red and upside down. */
function changeArrow(direction: 'up' | 'down') {
  const { scaleY, top, bottom } =
    direction === 'up'
      ? { scaleY: 0.74, top: '#a6f06a', bottom: '#3fae2a' }
      : { scaleY: -0.74, top: '#ff9a86', bottom: '#d9304a' };
  const body = draw(
    (defs) =>
      `<path transform="scale(.74 ${scaleY})" d="M0 -16 L14 2 H6 V16 H-6 V2 H-14Z" fill="${defs.gradient(top, bottom)}" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>`,
  );
  return svgImage(26, 30, body, { topLeft: [-13, -15] });
}

const PANEL_SIZE: Vec2 = [246, 48];

export default (
  <Package name="PowerNumChange" id="oy0owcv1">
    <Component name="PowerIcon" size={[36, 36]} blocksTouches={false}>
      <Image name="img_swords" src={icon('crossed-swords', 36)} />
    </Component>
    <Component name="PowerNumPanelUI" id="ff7511" size={PANEL_SIZE} blocksTouches={false}>
      <StateController name="isAddFight" states={['increase', 'decrease']} />
      <Image name="img_background" src={hudPanel()} size={PANEL_SIZE} />
      <Instance name="fire_ani" is="PowerIcon" position={[12, 6]} />
      <Text
        name="txt_label"
        text="战力"
        {...style.hudGold}
        fontSize={22}
        position={[52, 8]}
        size={[52, 32]}
      />
      {/* Always empty, because the total power isn't displayed. */}
      <Text name="fightNumLbl" {...style.hud} fontSize={24} position={[106, 8]} size={[2, 32]} />
      <Text
        name="addNumLbl"
        {...style.hud}
        color="#9bf25c"
        fontSize={26}
        align="left"
        position={[108, 8]}
        size={[100, 32]}
        show={{ isAddFight: ['increase'] }}
      />
      <Text
        name="downNumLbl"
        {...style.hud}
        color="#ff8f7d"
        fontSize={26}
        align="left"
        position={[108, 8]}
        size={[100, 32]}
        show={{ isAddFight: ['decrease'] }}
      />
      <Image name="arrowUp" src={changeArrow('up')} position={[210, 9]} show={{ isAddFight: ['increase'] }} />
      <Image
        name="arrowDown"
        src={changeArrow('down')}
        position={[210, 9]}
        show={{ isAddFight: ['decrease'] }}
      />
    </Component>
    <Component name="PowerNumChangeUI" id="drvab" size={PANEL_SIZE} blocksTouches={false}>
      <StateController name="isAddFight" states={['increase', 'decrease']} />
      <Instance name="powerNumPanel" is="PowerNumPanelUI" pivot={[0.5, 0.5]} />
      {/* Pops up, and stays for a second. */}
      <Transition
        name="showAni"
        steps={[
          {
            startMs: 0,
            target: 'powerNumPanel',
            prop: 'scale',
            from: [0.3, 0.3],
            to: [1.08, 1.08],
            ms: 180,
            ease: 'quadOut',
          },
          { startMs: 0, target: 'powerNumPanel', prop: 'alpha', from: 0, to: 1, ms: 120 },
          { startMs: 180, target: 'powerNumPanel', prop: 'scale', from: [1.08, 1.08], to: [1, 1], ms: 120 },
          // Keeps the panel visible until 1150 ms.
          { startMs: 1100, target: 'powerNumPanel', prop: 'alpha', from: 1, to: 1, ms: 50 },
        ]}
      />
    </Component>
  </Package>
);
