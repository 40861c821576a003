// Draws gems: a chest opens, with the drawn gems in front of it.

import { Component, Group, Image, Instance, List, Package, Transition } from '#screen/elements';
import { svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { icon } from '../uiKit/badges';
import { AnimationAnchor } from './common/components';
import {
  BackLight,
  createShakeSteps,
  fadeFromDarkStep,
  fadeToDarkStep,
  LotteryComponents,
  LotteryFooter,
  lotteryTitle,
  pedestal,
} from './lottery/components';

const CHEST_POSITION: [number, number] = [320, 420];
/** The open chest is higher, because it needs space for its content. */
const OPEN_CHEST_POSITION: [number, number] = [320, 340];
/** Gems on the floor. */
const LOOSE_GEMS = [
  { x: 118, y: 548, size: 52 },
  { x: 176, y: 566, size: 40 },
  { x: 470, y: 568, size: 44 },
  { x: 526, y: 546, size: 56 },
];
const RESULT_SIZE = { width: 541, height: 212 };

/** The chest is closed until it is opened by the transition `open`. */
function LargeChest({ state }: { state: 'open' | 'closed' }) {
  const isOpen = state === 'open';
  const drawing = transform(chest('royal', { isOpen, outlineScale: 0.4 }), { scale: 4.2 });
  return (
    <Image
      name={`img_${state}`}
      src={svgImage(300, 280, drawing, { topLeft: [-150, -140] })}
      position={isOpen ? OPEN_CHEST_POSITION : CHEST_POSITION}
      pivot={[0.5, 0.5]}
      anchor
      visible={!isOpen}
      constraints="middle-middle"
      touchable={false}
    />
  );
}

export default (
  <Package name="LotteryTreasure" id="5fqchp34">
    <LotteryComponents id="ko5sm" />
    {/* Drawn gem, which appears in front of the chest. */}
    <Component name="AwardItemBox" id="u3nuv" size={[100, 100]}>
      <Instance name="sp_item" is="Common/C_GemBox" pivot={[0.5, 0.5]} />
      <AnimationAnchor name="gp_ani" position={[50, 50]} />
      <Transition
        name="appear"
        steps={[
          {
            startMs: 0,
            target: 'sp_item',
            prop: 'scale',
            from: [0.3, 0.3],
            to: [1, 1],
            ms: 220,
            ease: 'backOut',
          },
        ]}
      />
    </Component>
    <Component
      name="LotteryTreasureShowReward"
      id="u3nuu"
      size={[RESULT_SIZE.width, RESULT_SIZE.height]}
      blocksTouches={false}
    >
      <List
        name="gp_list"
        item="AwardItemBox"
        layout="flowRow"
        perLine={5}
        gap={[10, 10]}
        size={[RESULT_SIZE.width, RESULT_SIZE.height]}
        constraints="center-center"
      />
    </Component>

    <Component name="LotteryTreasureMain" id="ko5sh" size={[640, 1136]} blocksTouches={false}>
      <BackLight position={CHEST_POSITION} />
      <Image src={lotteryTitle('宝石密室', '钥匙转动，宝石闪光')} position={[110, 82]} touchable={false} />
      <Image src={pedestal} position={[60, 456]} constraints="middle-middle" touchable={false} />
      <Group name="gp_looseGems">
        {LOOSE_GEMS.map(({ x, y, size }) => (
          <Image
            src={icon('gem-stone', size)}
            position={[x - size / 2, y - size / 2]}
            constraints="middle-middle"
            touchable={false}
          />
        ))}
      </Group>
      <LargeChest state="closed" />
      <LargeChest state="open" />
      <AnimationAnchor name="gp_box1" position={CHEST_POSITION} scale={1.6} constraints="middle-middle" />
      <Instance
        name="gp_reward"
        is="LotteryTreasureShowReward"
        position={[50, 478]}
        constraints="middle-middle"
      />
      <LotteryFooter qualities={[3, 4]} itemName="宝石" />
      {/* Played in this order: the chest shakes in the dark, opens, and the light returns. */}
      <Transition
        name="shakeChest"
        steps={[...createShakeSteps('img_closed', 0, [-5, 5, -6, 6, 0]), fadeToDarkStep]}
      />
      <Transition
        name="open"
        steps={[
          { startMs: 0, target: 'img_closed', prop: 'visible', to: false },
          { startMs: 0, target: 'img_open', prop: 'visible', to: true },
          { startMs: 0, target: 'img_open', prop: 'scale', from: [0.9, 0.9], to: [1.14, 1.14], ms: 140 },
          { startMs: 140, target: 'img_open', prop: 'scale', from: [1.14, 1.14], to: [1, 1], ms: 140 },
          {
            startMs: 80,
            target: 'img_open',
            prop: 'xy',
            from: CHEST_POSITION,
            to: OPEN_CHEST_POSITION,
            ms: 220,
            ease: 'quadOut',
          },
        ]}
      />
      <Transition name="fadeFromDark" steps={[fadeFromDarkStep]} />
    </Component>
  </Package>
);
