// Sources of a missing material.

import { Component, DynamicImage, Instance, List, Package, StateController, Text } from '#screen/elements';
import { Heading, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 620];
const ROW_SIZE = { width: 528, height: 92 };

export default (
  <Package name="ItemWay" id="bs1f3s07">
    {/* Feature that grants the material. */}
    <Component name="ItemWay" id="qw472" size={[ROW_SIZE.width, ROW_SIZE.height]}>
      <StateController name="ctrl" states={['locked', 'unlocked']} />
      <LightPanel position={[0, 0]} size={[ROW_SIZE.width, ROW_SIZE.height - 4]} />
      <DynamicImage
        name="img_banner"
        position={[14, 8]}
        size={[72, 72]}
        fit="contain"
        stateChanges={{ ctrl: { locked: { grayed: true } } }}
      />
      <Text
        name="txt_desc"
        {...style.attribute}
        fontSize={24}
        position={[102, 0]}
        size={[260, 86]}
        autoSize="shrink"
        stateChanges={{ ctrl: { locked: { position: [102, -14] } } }}
      />
      <Text
        name="txt_unlock"
        {...style.bodySecondary}
        color={color.negative}
        position={[102, 50]}
        size={[400, 28]}
        show={{ ctrl: ['locked'] }}
      />
      <Instance
        name="btn"
        is="Common/C_ButtonP9"
        title="前往"
        position={[384, 17]}
        show={{ ctrl: ['unlocked'] }}
      />
    </Component>

    <Component name="ItemWayMain" id="qw470" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="获取途径" size={[WIDTH, HEIGHT]} constraints="height" />
      <Instance name="sp_item" is="Common/C_ItemB" position={[40, 60]} touchable={false} />
      <Text name="txt_name" {...style.heading} position={[160, 56]} size={[390, 36]} autoSize="shrink" />
      <Text
        name="txt_desc"
        {...style.body}
        weight={500}
        position={[160, 96]}
        size={[390, 78]}
        autoSize="shrink"
      />
      <Heading text="去哪里找" position={[34, 184]} width={520} />
      <List
        name="list"
        item="ItemWay"
        layout="column"
        gap={[0, 6]}
        scroll="vertical"
        position={[30, 222]}
        size={[ROW_SIZE.width, 360]}
        constraints="height"
      />
    </Component>
  </Package>
);
