// Effects of gems: of those that are worn, or all that a gem could have.

import { Component, Controller, List, Package, Text, Use } from '#screen/elements';
import { Card, PopupPanel } from '../kit/parts';
import { style } from '../kit/text';

const [WIDTH, HEIGHT] = [588, 720];
const ROW = { width: 532, height: 66 };

export default (
  <Package name="RoleGemBook" id="6yi7583s">
    <Component name="Line" size={[ROW.width - 32, 58]} opaque={false}>
      <Text
        name="title"
        {...style.body}
        fontSize={18}
        leading={4}
        valign="middle"
        size={[ROW.width - 32, 58]}
        autoSize="shrink"
      />
    </Component>
    <Component name="RoleGemBookCmp" id="hcap5" size={[ROW.width, ROW.height]}>
      <Card at={[0, 0]} size={[ROW.width, ROW.height - 4]} />
      <Use name="text_desc" is="Line" at={[16, 2]} />
    </Component>
    <Component name="RoleGemBookMain" id="hcap0" size={[WIDTH, HEIGHT]}>
      <Controller name="ctrl" pages={['worn', 'possible']} />
      <PopupPanel title="宝石效果" size={[WIDTH, HEIGHT]} />
      <Text
        name="txt_tip"
        text="还没有镶嵌宝石"
        {...style.heading}
        align="center"
        at={[94, 320]}
        size={[400, 40]}
      />
      <List
        name="list_desc"
        item="RoleGemBookCmp"
        layout="column"
        gap={[0, 9]}
        scroll="vertical"
        at={[28, 58]}
        size={[ROW.width, 620]}
      />
    </Component>
  </Package>
);
