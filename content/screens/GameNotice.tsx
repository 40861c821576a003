// News of the kingdom.

import { Component, Image, List, Package, RichText, Use } from '#screen/elements';
import { icon } from '../kit/marks';
import { PopupPanel, Well } from '../kit/parts';
import { style } from '../kit/text';

export default (
  <Package name="GameNotice">
    <Component name="CompScrollText" size={[484, 520]} scroll="vertical">
      <RichText name="lab_desc" {...style.body} weight={500} size={[484, 40]} autoSize="height" />
    </Component>
    <Component name="GameNoticeMain" size={[588, 740]}>
      <PopupPanel name="comp_bg" title="公告" size={[588, 740]} />
      <Image name="img_horn" src={icon('megaphone', 76)} at={[256, 46]} />
      {/* For several news at a time. */}
      <List name="list_tab" item="Common/C_ButtonP5" layout="row" at={[34, 74]} size={[520, 58]} />
      <Well at={[34, 132]} size={[520, 566]} />
      <Use name="txt_content" is="CompScrollText" at={[52, 154]} />
    </Component>
  </Package>
);
