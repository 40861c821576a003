// Tips on how to get stronger.

import { Component, DynamicImage, Instance, List, Package, Text } from '#screen/elements';
import { InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const ROW_WIDTH = 512;

export default (
  <Package name="Strategy" id="2dbyzgcy">
    <Component name="StrategyItem" id="kwd25" size={[ROW_WIDTH, 112]}>
      <LightPanel position={[0, 0]} size={[ROW_WIDTH, 108]} />
      <DynamicImage
        name="img_banner"
        position={[4, 4]}
        size={[ROW_WIDTH - 8, 100]}
        fit="fill"
        touchable={false}
      />
      <DynamicImage name="img_icon" position={[16, 7]} size={[94, 94]} fit="contain" touchable={false} />
      <Text
        name="txt_desc"
        {...style.body}
        valign="middle"
        position={[126, 9]}
        size={[226, 90]}
        autoSize="shrink"
      />
      <Instance name="btn" is="Common/C_ButtonP9" title="前往" position={[366, 27]} />
    </Component>
    <Component name="StrategyMain" id="kwd20" size={[588, 900]}>
      <PopupPanel title="我要变强" size={[588, 900]} />
      <Text
        text="变强的办法有很多，试试这些吧！"
        {...style.body}
        align="center"
        position={[34, 50]}
        size={[520, 32]}
      />
      <InsetPanel position={[28, 90]} size={[532, 770]} />
      <List
        name="list"
        item="StrategyItem"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[38, 100]}
        size={[ROW_WIDTH, 752]}
      />
    </Component>
  </Package>
);
