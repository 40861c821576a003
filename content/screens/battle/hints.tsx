// What tells the player something in the middle of a battle.

import { Component, Image, Loader, Text } from '#screen/elements';
import { draw, INK, picture } from '../../art/svg';
import { heroGround } from '../../kit/frames';
import { tag } from '../../kit/marks';
import { color } from '../../kit/palette';
import { hudPlate } from '../../kit/surfaces';
import { style } from '../../kit/text';

const BUBBLE = 300;
/** Its mark points up, to what it speaks of. */
const bubble = picture(
  BUBBLE,
  150,
  draw(
    (paint) => `
    <path d="M24 22 H64 L78 4 L92 22 H276 Q295 22 295 41 V125 Q295 144 276 144 H24 Q5 144 5 125 V41 Q5 22 24 22Z" fill="${paint('#fffaf0', '#fdebcb')}" stroke="${INK}" stroke-width="4.5" stroke-linejoin="round"/>
    <path d="M25 27 H275" stroke="#fff" stroke-width="3" stroke-linecap="round"/>`,
  ),
);

export const hints = [
  /** A new kind of monster: its face, what it does, what helps against it. */
  <Component name="BattleMonReminderComp" size={[420, 112]}>
    <Image name="img_plate" src={hudPlate(20)} size={[420, 115]} />
    <Loader name="loader_quality" url={heroGround(6, 92, 92)} at={[10, 8]} size={[92, 96]} fit="fill" />
    <Loader name="loader_head" at={[18, 16]} size={[76, 76]} fit="contain" />
    <Loader name="loader_career" at={[2, 2]} size={[38, 38]} fit="contain" />
    <Image name="img_new" src={tag('新敌人', 'danger', 18)} at={[336, -12]} />
    <Text
      name="txt_desc"
      {...style.dense}
      align="left"
      at={[114, 12]}
      size={[292, 46]}
      leading={4}
      autoSize="shrink"
    />
    <Text
      name="txt_career"
      {...style.dense}
      color={color.gold}
      align="left"
      at={[114, 58]}
      size={[292, 44]}
      leading={4}
      autoSize="shrink"
    />
  </Component>,

  /** A rule, told once. */
  <Component name="BattleBubbleTipsComp" size={[BUBBLE, 190]}>
    <Image name="img_bubble" src={bubble} at={[-50, 40]} />
    <Text
      name="txt_info"
      {...style.body}
      leading={6}
      align="center"
      valign="middle"
      at={[-34, 70]}
      size={[BUBBLE - 32, 108]}
      autoSize="shrink"
    />
  </Component>,

  <Component name="BattleBossTimerComp" size={[88, 100]} opaque={false}>
    <Loader name="loader_num" size={[88, 100]} fit="contain" touchable={false} />
  </Component>,
];
