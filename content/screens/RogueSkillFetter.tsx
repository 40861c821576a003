// Battle cards that require other cards in the same battle.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const ROW_WIDTH = 512;

export default (
  <Package name="RogueSkillFetter" id="2dugrszo">
    <Component name="RogueSkillFetterItem" id="kwd2b" size={[ROW_WIDTH, 176]}>
      <LightPanel position={[0, 0]} size={[ROW_WIDTH, 170]} />
      <Text name="skill_name" {...style.heading} position={[20, 8]} size={[470, 36]} autoSize="shrink" />
      <Instance name="skill_desc" is="Common/C_ScrollText" position={[16, 46]} size={[480, 56]} />
      <Image name="img_link" src={icon('link', 32)} position={[18, 116]} />
      <Instance name="skill_condition" is="Common/C_ScrollText" position={[58, 104]} size={[438, 58]} />
    </Component>
    <Component name="RogueSkillFetterMain" id="kwd20" size={[588, 820]}>
      <PopupPanel title="组合技能" size={[588, 820]} constraints="height" />
      <InsetPanel position={[28, 50]} size={[532, 726]} constraints="height" />
      <List
        name="list"
        item="RogueSkillFetterItem"
        layout="column"
        gap={[0, 4]}
        scroll="vertical"
        position={[38, 60]}
        size={[ROW_WIDTH, 706]}
        constraints="height"
      />
    </Component>
  </Package>
);
