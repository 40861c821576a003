// What developers ask the server for, and battles once more. Only there with "?debug=1".

import { Component, Controller, Graph, Image, Input, List, Package, Text, Use } from '#screen/elements';
import { PopupPanel, Well } from '../kit/parts';
import { card } from '../kit/surfaces';
import { style } from '../kit/text';

const WIDTH = 588;
const ROW: [number, number] = [340, 44];

export default (
  <Package name="Gm" id="kkf7usve">
    <Component name="GmRow" size={ROW} button={{ mode: 'radio', down: 'none' }}>
      <Controller name="button" pages={['up', 'down']} />
      <Image name="img_chosen" src={card()} size={ROW} show={{ button: [1] }} touchable={false} />
      <Text name="title" {...style.attribute} singleLine at={[12, 2]} size={[ROW[0] - 24, 40]} />
    </Component>
    <Component name="BattleDataComp" id="gmbd0" size={[WIDTH, 940]}>
      <Graph name="comp_mask" shape="rect" color="#180e38" alpha={0.6} size={[WIDTH, 940]} />
      <Image name="img_sheet" src={card()} at={[26, 56]} size={[536, 828]} />
      <Well at={[46, 76]} size={[496, 680]} />
      <Input
        name="txt_battle"
        {...style.body}
        fontSize={16}
        valign="top"
        singleLine={false}
        at={[56, 86]}
        size={[476, 660]}
        input={{ prompt: '一场战斗的数据' }}
      />
      <Well at={[46, 766]} size={[250, 50]} />
      <Input
        name="txt_battleId"
        {...style.body}
        valign="middle"
        at={[60, 768]}
        size={[222, 46]}
        input={{ prompt: '战斗编号', maxLength: 20 }}
      />
      <Use name="btn_getBattleData" is="Common/C_ButtonP9" title="获取" at={[310, 766]} />
      <Use name="btn_copyData" is="Common/C_ButtonP9" title="复制" at={[46, 826]} />
      <Use name="btn_useData" is="Common/C_ButtonP9" title="使用" at={[310, 826]} />
    </Component>
    <Component name="GmMain" id="igre0" size={[WIDTH, 940]}>
      <Controller name="cntrl_battleData" pages={['closed', 'open']} />
      <PopupPanel title="调试" size={[WIDTH, 940]} />
      <List
        name="list_serviceType"
        item="Common/C_ButtonP9"
        layout="flowRow"
        gap={[4, 4]}
        at={[26, 56]}
        size={[536, 116]}
      />
      <Well at={[26, 182]} size={[160, 480]} />
      <List
        name="list_itemType"
        item="GmRow"
        layout="column"
        gap={[0, 2]}
        scroll="vertical"
        at={[30, 188]}
        size={[152, 468]}
      />
      <Well at={[196, 182]} size={[366, 480]} />
      <List
        name="list_item"
        item="GmRow"
        layout="column"
        gap={[0, 2]}
        scroll="vertical"
        at={[206, 188]}
        size={[ROW[0], 468]}
      />
      <Well at={[26, 676]} size={[250, 56]} />
      <Input
        name="input_find"
        {...style.body}
        valign="middle"
        at={[40, 678]}
        size={[222, 52]}
        input={{ prompt: '按名字查找', maxLength: 20 }}
      />
      <Well at={[286, 676]} size={[132, 56]} />
      <Input
        name="input"
        {...style.body}
        valign="middle"
        text="1"
        at={[300, 678]}
        size={[104, 52]}
        input={{ prompt: '数量', maxLength: 10 }}
      />
      <Use name="btn" is="Common/C_ButtonP8" title="发送" at={[430, 676]} />
      <Text name="txt_id" {...style.body} valign="middle" at={[40, 744]} size={[222, 52]} />
      <Use name="btn_battleId" is="Common/C_ButtonP9" title="复制编号" at={[286, 744]} />
      <Use name="btn_allHero" is="Common/C_ButtonP9" title="所有英雄" at={[430, 744]} />
      <Use name="frameData" is="Common/C_CheckBox3" texts={{ title: '记录每一帧' }} at={[40, 826]} />
      <Use name="showId" is="Common/C_CheckBox3" texts={{ title: '显示编号' }} at={[230, 826]} />
      <Use
        name="btn_battleData"
        is="Common/C_ButtonP9"
        title="战斗数据"
        at={[430, 818]}
        pageLink={{ controller: 'cntrl_battleData', page: 1 }}
      />
      <Use name="comp_battleData" is="BattleDataComp" show={{ cntrl_battleData: [1] }} />
    </Component>
  </Package>
);
