// Selects a profile picture and its frame.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { icon } from '../uiKit/badges';
import { checkboxImage } from '../uiKit/buttonImages';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 860];
const listProps = {
  item: 'PlayerChicComp',
  layout: 'flowRow' as const,
  perLine: 5,
  gap: [12, 16] satisfies [number, number],
  selection: 'single' as const,
  scroll: 'vertical' as const,
};

export default (
  <Package name="PlayerChic" id="ydyjuch0">
    <Component
      name="PlayerChicComp"
      id="ulk15"
      size={[88, 88]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <StateController name="c1" states={['head', 'frame']} />
      <DynamicImage name="img_head" position={[6, 6]} size={[76, 76]} fit="fill" show={{ c1: ['head'] }} />
      <DynamicImage name="img_frame" size={[88, 88]} fit="fill" show={{ c1: ['frame'] }} />
      <Image name="img_lock" src={icon('locked', 32)} position={[54, 52]} visible={false} />
      <Image
        name="img_select"
        src={checkboxImage('checked')}
        position={[56, -2]}
        show={{ button: ['down'] }}
      />
    </Component>
    <Component name="PlayerChicInfo" id="ko2ih" size={[260, 100]} blocksTouches={false}>
      <Image name="img_background" src={hudPanel(16)} size={[260, 103]} />
      <Text name="txt_name" {...style.caption} position={[14, 8]} size={[232, 28]} autoSize="shrink" />
      <Text
        name="txt_desc"
        {...style.caption}
        fontSize={18}
        position={[14, 38]}
        size={[232, 52]}
        autoSize="shrink"
      />
    </Component>
    <Component name="PlayerChicMain" id="ulk10" size={[WIDTH, HEIGHT]}>
      {/* Unused so far, because the dialog has only one state. */}
      <StateController name="c1" states={['all']} />
      <PopupPanel name="comp_bg" title="更换头像" size={[WIDTH, HEIGHT]} />
      {/* Frame of the profile picture. */}
      <DynamicImage name="img_headF" position={[232, 52]} size={[124, 124]} fit="fill" />
      <DynamicImage name="img_head" position={[244, 64]} size={[100, 100]} fit="fill" />
      <Heading text="头像" position={[34, 184]} width={520} />
      <InsetPanel position={[30, 222]} size={[528, 226]} />
      <List name="list_head" {...listProps} position={[48, 234]} size={[500, 202]} />
      <Heading text="头像框" position={[34, 460]} width={520} />
      <InsetPanel position={[30, 498]} size={[528, 226]} />
      <List name="list_frame" {...listProps} position={[48, 510]} size={[500, 202]} />
      <Instance name="btn_cancel" is="Common/C_ButtonP2" title="取消" position={[68, 750]} />
      <Instance name="btn_affirm" is="Common/C_ButtonP1" title="确定" position={[320, 750]} />
      <Instance name="comp_info" is="PlayerChicInfo" visible={false} touchable={false} />
    </Component>
  </Package>
);
