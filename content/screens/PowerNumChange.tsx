// The player has grown stronger, or weaker.

import { Component, Controller, Image, Package, Text, Transition, Use } from '#screen/elements';
import { draw, INK, picture } from '../art/svg';
import { icon } from '../kit/marks';
import { hudPlate } from '../kit/surfaces';
import { style } from '../kit/text';

const arrow = (up: boolean) =>
  picture(
    34,
    40,
    draw(
      (paint) =>
        `<path transform="scale(1 ${up ? 1 : -1})" d="M0 -16 L14 2 H6 V16 H-6 V2 H-14Z" fill="${up ? paint('#a6f06a', '#3fae2a') : paint('#ff9a86', '#d9304a')}" stroke="${INK}" stroke-width="4" stroke-linejoin="round"/>`,
    ),
    { from: [-17, -20] },
  );

export default (
  <Package name="PowerNumChange" id="oy0owcv1">
    <Component name="PowerFlame" size={[56, 56]} opaque={false}>
      <Image name="img_swords" src={icon('crossed-swords', 56)} />
    </Component>
    <Component name="PowerNumPanelUI" id="ff7511" size={[330, 84]} opaque={false}>
      <Controller name="isAddFight" pages={['more', 'less']} />
      <Image name="img_plate" src={hudPlate()} size={[330, 84]} />
      <Use name="fire_ani" is="PowerFlame" at={[14, 14]} />
      <Text name="txt_word" text="战力" {...style.hudGold} fontSize={28} at={[72, 18]} size={[72, 48]} />
      <Text name="fightNumLbl" {...style.hud} fontSize={34} at={[146, 18]} size={[2, 48]} />
      <Text
        name="addNumLbl"
        {...style.hud}
        color="#9bf25c"
        fontSize={36}
        align="left"
        at={[150, 18]}
        size={[130, 48]}
        show={{ isAddFight: [0] }}
      />
      <Text
        name="downNumLbl"
        {...style.hud}
        color="#ff8f7d"
        fontSize={36}
        align="left"
        at={[150, 18]}
        size={[130, 48]}
        show={{ isAddFight: [1] }}
      />
      <Image name="arrowUp" src={arrow(true)} at={[284, 22]} show={{ isAddFight: [0] }} />
      <Image name="arrowDown" src={arrow(false)} at={[284, 22]} show={{ isAddFight: [1] }} />
    </Component>
    <Component name="PowerNumChangeUI" id="drvab" size={[330, 84]} opaque={false}>
      <Controller name="isAddFight" pages={['more', 'less']} />
      <Use name="powerNumPanel" is="PowerNumPanelUI" pivot={[0.5, 0.5]} />
      <Transition
        name="showAni"
        steps={[
          {
            at: 0,
            target: 'powerNumPanel',
            prop: 'scale',
            from: [0.3, 0.3],
            to: [1.08, 1.08],
            ms: 180,
            ease: 'quadOut',
          },
          { at: 0, target: 'powerNumPanel', prop: 'alpha', from: 0, to: 1, ms: 120 },
          { at: 180, target: 'powerNumPanel', prop: 'scale', from: [1.08, 1.08], to: [1, 1], ms: 120 },
          { at: 1100, target: 'powerNumPanel', prop: 'alpha', from: 1, to: 1, ms: 50 },
        ]}
      />
    </Component>
  </Package>
);
