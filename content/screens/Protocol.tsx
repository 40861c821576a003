// What the player agrees to.

import { Component, Package, RichText, Use } from '#screen/elements';
import { PopupPanel, Well } from '../kit/parts';
import { style } from '../kit/text';

export default (
  <Package name="Protocol">
    <Component name="CompScrollText" size={[484, 700]} scroll="vertical">
      <RichText name="lab_desc" {...style.body} weight={500} size={[484, 40]} autoSize="height" />
    </Component>
    <Component name="ProtocolMain" size={[588, 840]}>
      <PopupPanel name="comp_bg" title="用户协议" size={[588, 840]} />
      <Well at={[34, 52]} size={[520, 746]} />
      <Use name="comp_content" is="CompScrollText" at={[52, 74]} />
    </Component>
  </Package>
);
