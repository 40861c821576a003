// Announcements.

import { Component, Image, Instance, List, Package } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { InsetPanel, PopupPanel, ScrollText } from '../uiKit/components';

export default (
  <Package name="GameNotice" id="yl88c9fv">
    <ScrollText name="CompScrollText" id="uerh1" size={[484, 520]} />
    <Component name="GameNoticeMain" id="uerh0" size={[588, 740]}>
      <PopupPanel name="comp_bg" title="公告" size={[588, 740]} constraints="height" />
      <Image name="img_horn" src={icon('megaphone', 76)} at={[256, 46]} />
      {/* Only needed for several announcements. */}
      <List name="list_tab" item="Common/C_ButtonP5" layout="row" at={[34, 74]} size={[520, 58]} />
      <InsetPanel at={[34, 132]} size={[520, 566]} constraints="height" />
      <Instance name="txt_content" is="CompScrollText" at={[52, 154]} constraints="height" />
    </Component>
  </Package>
);
