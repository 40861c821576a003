// Rules of a feature.

import { Component, Instance, Package } from '#screen/elements';
import { InsetPanel, PopupPanel, ScrollText } from '../uiKit/components';

export default (
  <Package name="Rule" id="s6xllocs">
    <ScrollText name="C_CompScrollText" id="r8mh3" size={[484, 600]} />
    <Component name="ContentContainer" size={[10, 10]} blocksTouches={false} />
    <Component name="RuleMain" id="r8mh2" size={[588, 740]}>
      <PopupPanel title="规则" size={[588, 740]} constraints="height" />
      <InsetPanel position={[34, 52]} size={[520, 646]} constraints="height" />
      <Instance name="content_desc" is="C_CompScrollText" position={[52, 72]} constraints="height" />
      <Instance name="panel_container" is="ContentContainer" touchable={false} />
    </Component>
  </Package>
);
