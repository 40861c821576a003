// User agreement.

import { Component, Instance, Package } from '#screen/elements';
import { InsetPanel, PopupPanel, ScrollText } from '../uiKit/components';

export default (
  <Package name="Protocol" id="yu7b9fek">
    <ScrollText name="CompScrollText" id="uerh1" size={[484, 700]} />
    <Component name="ProtocolMain" id="uerh0" size={[588, 840]}>
      <PopupPanel name="comp_bg" title="用户协议" size={[588, 840]} />
      <InsetPanel position={[34, 52]} size={[520, 746]} />
      <Instance name="comp_content" is="CompScrollText" position={[52, 74]} />
    </Component>
  </Package>
);
