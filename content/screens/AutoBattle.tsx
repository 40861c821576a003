// Runs battles in a loop until the player taps outside the dialog. Only available with "?debug=1".

import { Component, Instance, List, Package, Shape, Text } from '#screen/elements';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';

const PANEL_SIZE: [number, number] = [440, 430];
const [LEFT, TOP] = [100, 350];

export default (
  <Package name="AutoBattle" id="v5506fik">
    <Component name="BattleIdComp" id="otoxu" size={[340, 36]}>
      <Text name="txt_id" {...style.attribute} singleLine position={[8, 0]} size={[324, 34]} />
    </Component>
    <Component name="AutoBattleMain" id="otox0" size={[640, 1136]}>
      {/* Invisible. A tap outside the dialog closes it. */}
      <Shape name="comp_mask" shape="rect" alpha={0} size={[640, 1136]} constraints={['width', 'height']} />
      <PopupPanel title="自动战斗" size={PANEL_SIZE} position={[LEFT, TOP]} />
      <Text
        name="txt_time"
        text="{time=3} 秒后开始"
        template
        {...style.heading}
        align="center"
        position={[LEFT + 50, TOP + 60]}
        size={[340, 40]}
      />
      <Instance
        name="cb_autoBattle"
        is="Common/C_CheckBox3"
        texts={{ title: '连续战斗' }}
        position={[LEFT + 50, TOP + 118]}
      />
      {/* Selects random heroes for each battle. */}
      <Instance
        name="cb_randHero"
        is="Common/C_CheckBox3"
        texts={{ title: '随机英雄' }}
        position={[LEFT + 230, TOP + 118]}
      />
      {/* Battles that failed their verification. */}
      <Text
        name="txt_failed"
        text="校验不通过的战斗"
        {...style.body}
        position={[LEFT + 50, TOP + 168]}
        size={[340, 34]}
      />
      <InsetPanel position={[LEFT + 40, TOP + 206]} size={[360, 180]} />
      <List
        name="list_battleId"
        item="BattleIdComp"
        layout="column"
        scroll="vertical"
        position={[LEFT + 50, TOP + 214]}
        size={[340, 164]}
      />
    </Component>
  </Package>
);
