// Hints during a battle.

import { Component, DynamicImage, Image, Text } from '#screen/elements';
import { tag } from '../../uiKit/badges';
import { heroBackground } from '../../uiKit/frames';
import { color } from '../../uiKit/palette';
import { HUD_SHADOW_HEIGHT, hudPanel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';

const BUBBLE_SIZE = { width: 234, height: 108 };
/** Size of the monster reminder, which is to the left of the player's house. */
const INTRODUCTION_SIZE = { width: 240, height: 78 };
const COUNTDOWN_SIZE = { width: 120, height: 78 };
/** Monsters have a red background, like heroes of this quality. */
const RED_QUALITY = 6;

export const hints = [
  /** New type of monster: image, abilities and counters. */
  <Component
    name="BattleMonReminderComp"
    id="752398"
    size={[INTRODUCTION_SIZE.width, INTRODUCTION_SIZE.height]}
  >
    <Image
      name="img_background"
      src={hudPanel(20)}
      size={[INTRODUCTION_SIZE.width, INTRODUCTION_SIZE.height + HUD_SHADOW_HEIGHT]}
    />
    <DynamicImage
      name="loader_quality"
      url={heroBackground(RED_QUALITY, 92, 92)}
      position={[7, 9]}
      size={[58, 60]}
      fit="fill"
    />
    <DynamicImage name="loader_head" position={[11, 14]} size={[50, 50]} fit="contain" />
    <DynamicImage name="loader_career" position={[0, 2]} size={[26, 26]} fit="contain" />
    <Image name="img_new" src={tag('新敌人', 'danger', 18)} position={[160, -14]} />
    <Text
      name="txt_career"
      {...style.caption}
      color={color.gold}
      align="left"
      fontSize={18}
      position={[72, 8]}
      size={[90, 22]}
      autoSize="shrink"
    />
    <Text
      name="txt_desc"
      {...style.caption}
      fontSize={18}
      align="left"
      position={[72, 29]}
      size={[164, 44]}
      leading={0}
      autoSize="shrink"
    />
  </Component>,

  /** Explains a rule once. */
  <Component name="BattleBubbleTipsComp" id="75239e" size={[BUBBLE_SIZE.width, BUBBLE_SIZE.height]}>
    <Image
      name="img_bubble"
      src={hudPanel(20)}
      size={[BUBBLE_SIZE.width, BUBBLE_SIZE.height + HUD_SHADOW_HEIGHT]}
    />
    <Text
      name="txt_info"
      {...style.caption}
      fontSize={18}
      leading={2}
      align="left"
      valign="middle"
      position={[12, 6]}
      size={[BUBBLE_SIZE.width - 24, BUBBLE_SIZE.height - 14]}
      autoSize="shrink"
    />
  </Component>,

  /** Countdown until a boss appears. */
  <Component
    name="BattleBossTimerComp"
    id="qr877u"
    size={[COUNTDOWN_SIZE.width, COUNTDOWN_SIZE.height]}
    blocksTouches={false}
  >
    <Image
      name="img_background"
      src={hudPanel(20)}
      size={[COUNTDOWN_SIZE.width, COUNTDOWN_SIZE.height + HUD_SHADOW_HEIGHT]}
    />
    <DynamicImage
      name="loader_quality"
      url={heroBackground(RED_QUALITY, 92, 92)}
      position={[7, 9]}
      size={[58, 60]}
      fit="fill"
    />
    <DynamicImage name="loader_head" position={[11, 14]} size={[50, 50]} fit="contain" />
    <Image name="img_label" src={tag('首领', 'danger', 18)} position={[42, -14]} />
    <DynamicImage name="loader_num" position={[68, 14]} size={[44, 50]} fit="contain" />
  </Component>,
];
