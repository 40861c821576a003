// Currencies, prices and quantities.

import { Component, DynamicImage, Image, Input, Instance, RichText, Text } from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { hudPanel, insetPanel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';

/**
 * Defines the small building blocks that show or edit an amount: a currency slot, a row of four
 * such slots, a price and a quantity input. The row creates its slots by the component name
 * `C_PropertyNumComp`, so that name has to change in both places. Slot and price use the same
 * child names, `loader_icon` and `txt_num`, for icon and amount.
 */
const SLOT_SIZE: Vec2 = [172, 38];

/**
 * The row places a slot every 158 pixels and makes each 152 wide, which leaves gaps of 6 and ends
 * at 3 * 158 + 152 = 626 of 628. That is 20 less than the slot's own width, so its children need
 * their constraints to fit. In the quantity input, `maxLength` 9 allows at most 999999999, which
 * still fits a signed 32-bit integer.
 */
export const money = [
  /** Owned amount of a currency, with a button to get more. */
  <Component name="C_PropertyNumComp" id="dsu010" size={SLOT_SIZE}>
    <Image name="img_background" src={hudPanel(12)} position={[14, 3]} size={[158, 36]} constraints="width" />
    <Text
      name="txt_num"
      {...style.hud}
      position={[40, 2]}
      size={[100, 34]}
      autoSize="shrink"
      singleLine
      constraints="width"
    />
    <DynamicImage name="loader_icon" position={[-2, -2]} size={[41, 41]} fit="contain" />
    <Instance name="btn_add" is="ButtonPlusSmall" position={[144, 4]} constraints="right-right" />
  </Component>,
  <Component name="C_TopMoneyComp" id="igrex6f" size={[628, 38]} blocksTouches={false}>
    {[1, 2, 3, 4].map((i) => (
      <Instance
        name={`comp_money${i}`}
        is="C_PropertyNumComp"
        position={[(i - 1) * 158, 0]}
        size={[152, 38]}
      />
    ))}
  </Component>,

  /** Price: icon and amount. */
  <Component name="C_CostComp" id="mt894k" size={[200, 38]}>
    <Image name="img_background" src={insetPanel()} size={[200, 38]} constraints="width" />
    <DynamicImage name="loader_icon" position={[6, 2]} size={[34, 34]} fit="contain" />
    <RichText
      name="txt_num"
      {...style.attribute}
      fontSize={20}
      align="center"
      singleLine
      autoSize="shrink"
      position={[40, 0]}
      size={[154, 36]}
      constraints="width"
    />
  </Component>,

  /** Input for a quantity, with buttons to change it. */
  <Component name="C_CalcInput" id="a88r4s" size={[250, 52]}>
    <Instance name="btn_reduce" is="ButtonMinus" position={[0, 0]} />
    <Image name="img_inset" src={insetPanel()} position={[58, 1]} size={[134, 46]} />
    <Input
      name="txt_input"
      text="1"
      {...style.heading}
      align="center"
      position={[66, 1]}
      size={[118, 44]}
      input={{ kind: 'number', maxLength: 9 }}
    />
    <Instance name="btn_add" is="ButtonPlus" position={[202, 0]} />
  </Component>,
];
