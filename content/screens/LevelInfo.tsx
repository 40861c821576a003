// What waits in a level, and what it pays.

import { Component, List, type ListProps, Loader, Package, Use } from '#screen/elements';
import { Heading, PopupSheet, Well } from '../kit/parts';

const WIDTH = 588;
const HEIGHT = 760;
const row: Pick<ListProps, 'layout' | 'gap' | 'align' | 'scroll'> = {
  layout: 'row',
  gap: [8, 0],
  align: 'center',
  scroll: 'horizontal',
};

export default (
  <Package name="LevelInfo" id="42pqyo61">
    <Component name="LevelInfoMain" id="ns0w0" size={[WIDTH, HEIGHT]}>
      <PopupSheet title="关卡信息" size={[WIDTH, HEIGHT]} />
      <Loader name="img_bg" at={[34, 46]} size={[520, 179]} fit="fill" />
      <Heading text="敌人" at={[34, 240]} width={520} />
      <Well at={[34, 278]} size={[520, 132]} />
      <List
        name="list_enemy"
        item="Common/C_MonsterBox"
        {...row}
        gap={[12, 0]}
        margin={[10, 0, 0, 6]}
        at={[44, 284]}
        size={[500, 120]}
      />
      <Heading text="通关奖励" at={[34, 424]} width={520} />
      <Well at={[34, 462]} size={[520, 132]} />
      <List name="list_reward" item="Common/C_ItemB" {...row} at={[44, 478]} size={[500, 110]} />
      <Use name="btn_helper" is="Common/C_ButtonP2" title="通关攻略" at={[194, 632]} />
    </Component>
  </Package>
);
