// How something is played.

import { Component, Package, RichText, Use } from '#screen/elements';
import { PopupPanel, Well } from '../kit/parts';
import { style } from '../kit/text';

export default (
  <Package name="Rule">
    <Component name="C_CompScrollText" size={[484, 600]} scroll="vertical">
      <RichText
        name="lab_desc"
        {...style.body}
        weight={500}
        size={[484, 40]}
        autoSize="height"
        follow="width"
      />
    </Component>
    <Component name="Empty" size={[10, 10]} opaque={false} />
    <Component name="RuleMain" size={[588, 740]}>
      <PopupPanel title="规则" size={[588, 740]} />
      <Well at={[34, 52]} size={[520, 646]} />
      <Use name="content_desc" is="C_CompScrollText" at={[52, 72]} />
      <Use name="panel_container" is="Empty" touchable={false} />
    </Component>
  </Package>
);
