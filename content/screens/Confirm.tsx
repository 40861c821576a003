// Message and confirmation dialog, with optional costs.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  Package,
  RichText,
  StateController,
  Text,
} from '#screen/elements';
import { Checkbox, PushButton } from '../uiKit/buttons';
import { insetPanel, panel } from '../uiKit/panels';
import { RIBBON_TAIL, ribbon } from '../uiKit/ribbon';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [540, 400];

/** Icon and quantity, below the question. */
const Cost = ({ index, x }: { index: 1 | 2; x: number }) => (
  <Group name={`gp_item${index}`} visible={false}>
    <Image name={`img_inset${index}`} src={insetPanel()} position={[x, 196]} size={[150, 48]} />
    <DynamicImage name={`img_icon${index}`} position={[x + 6, 198]} size={[44, 44]} fit="contain" />
    <Text
      name={`lbl_count${index}`}
      {...style.heading}
      align="center"
      position={[x + 50, 196]}
      size={[94, 46]}
    />
  </Group>
);

export default (
  <Package name="Confirm" id="sittfi9z">
    <PushButton name="ConfirmButton" kind="primary" size={[200, 64]} title="确定" />
    <PushButton name="CancelButton" kind="secondary" size={[200, 64]} title="取消" />
    <Checkbox name="CheckBox" />
    <Component name="Background" size={[WIDTH, HEIGHT]}>
      <Image name="img_panel" src={panel()} size={[WIDTH, HEIGHT + 8]} />
      <Image
        name="img_ribbon"
        src={ribbon('red')}
        position={[(WIDTH - 240) / 2 - RIBBON_TAIL, -34]}
        size={[240 + 2 * RIBBON_TAIL, 80]}
      />
      <Text name="title" text="提示" {...style.ribbon} position={[(WIDTH - 240) / 2, -32]} size={[240, 58]} />
    </Component>
    {/* Container to which code adds further elements. */}
    <Component name="ContentContainer" size={[WIDTH, 10]} blocksTouches={false}>
      <Text name="none" text="" />
    </Component>
    <Component name="ConfirmMain" id="r8mh0" size={[WIDTH, HEIGHT]}>
      <StateController name="c1" states={['confirm', 'cost', 'message']} />
      <Instance name="comp_panelbg" is="Background" />
      <RichText
        name="txt_pmt"
        {...style.body}
        fontSize={22}
        align="center"
        valign="middle"
        position={[46, 56]}
        size={[WIDTH - 92, 200]}
      />
      <Cost index={1} x={110} />
      <Cost index={2} x={280} />
      <Group name="gp_prompt" visible={false}>
        <Text
          name="txt_prompt"
          text="本次登录不再提示"
          {...style.bodySecondary}
          position={[196, 256]}
          size={[200, 34]}
        />
      </Group>
      <Group name="gp_silent" visible={false}>
        <Instance name="sp_checkbox" is="CheckBox" position={[152, 256]} />
      </Group>
      <Instance name="btn_cancel" is="CancelButton" position={[56, 300]} show={{ c1: ['confirm', 'cost'] }} />
      <Instance
        name="btn_confirm"
        is="ConfirmButton"
        position={[284, 300]}
        stateChanges={{ c1: { message: { position: [170, 300] } } }}
      />
      <Instance name="panel_container" is="ContentContainer" position={[0, 60]} touchable={false} />
    </Component>
  </Package>
);
