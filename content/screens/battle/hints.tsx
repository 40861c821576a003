// What tells the player something in the middle of a battle.

import { Component, Image, Loader, Text } from '#screen/elements';
import { heroGround } from '../../kit/frames';
import { tag } from '../../kit/marks';
import { color } from '../../kit/palette';
import { hudPlate, panel } from '../../kit/surfaces';
import { style } from '../../kit/text';

/** Code places it at the upper edge; it hangs below the buttons and the enemy's house. */
const BUBBLE = { x: -120, y: 194, width: 300, height: 126 };

export const hints = [
  /** A new kind of monster: its face, what it does, what helps against it. */
  <Component name="BattleMonReminderComp" id="752398" size={[212, 108]}>
    <Image name="img_plate" src={hudPlate(20)} size={[212, 111]} alpha={0.88} />
    <Loader name="loader_quality" url={heroGround(6, 92, 92)} at={[8, 22]} size={[62, 66]} fit="fill" />
    <Loader name="loader_head" at={[13, 28]} size={[52, 52]} fit="contain" />
    <Loader name="loader_career" at={[0, 16]} size={[28, 28]} fit="contain" />
    <Image name="img_new" src={tag('新敌人', 'danger', 18)} at={[134, -14]} />
    <Text
      name="txt_desc"
      {...style.dense}
      fontSize={18}
      align="left"
      at={[78, 10]}
      size={[128, 66]}
      leading={2}
      autoSize="shrink"
    />
    <Text
      name="txt_career"
      {...style.dense}
      color={color.gold}
      align="left"
      fontSize={18}
      at={[78, 78]}
      size={[128, 26]}
      leading={4}
      autoSize="shrink"
    />
  </Component>,

  /** A rule, told once. */
  <Component name="BattleBubbleTipsComp" id="75239e" size={[BUBBLE.width, BUBBLE.height]}>
    <Image
      name="img_bubble"
      src={panel()}
      at={[BUBBLE.x, BUBBLE.y]}
      size={[BUBBLE.width, BUBBLE.height + 8]}
    />
    <Text
      name="txt_info"
      {...style.body}
      leading={6}
      align="center"
      valign="middle"
      at={[BUBBLE.x + 24, BUBBLE.y + 20]}
      size={[BUBBLE.width - 48, BUBBLE.height - 44]}
      autoSize="shrink"
    />
  </Component>,

  <Component name="BattleBossTimerComp" id="qr877u" size={[88, 100]} opaque={false}>
    <Loader name="loader_num" size={[88, 100]} fit="contain" touchable={false} />
  </Component>,
];
