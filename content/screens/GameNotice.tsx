// Announcements.

import { Component, Image, Instance, List, Package } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { InsetPanel, PopupPanel, ScrollText } from '../uiKit/components';

export default (
  <Package name="GameNotice" id="yl88c9fv">
    <ScrollText name="CompScrollText" id="uerh1" size={[484, 520]} />
    <Component name="GameNoticeMain" id="uerh0" size={[588, 740]}>
      <PopupPanel name="comp_bg" title="公告" size={[588, 740]} constraints="height" />
      <Image name="img_horn" src={icon('megaphone', 76)} position={[256, 46]} />
      {/* Only needed for several announcements. */}
      <List name="list_tab" item="Common/C_ButtonP5" layout="row" position={[34, 74]} size={[520, 58]} />
      <InsetPanel position={[34, 132]} size={[520, 566]} constraints="height" />
      <Instance name="txt_content" is="CompScrollText" position={[52, 154]} constraints="height" />
    </Component>
  </Package>
);
