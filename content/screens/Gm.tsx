// Developer tools: server commands and battle replays. Only available with "?debug=1".

import {
  Component,
  Group,
  Image,
  Input,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { checkboxImage } from '../uiKit/buttonImages';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { barFill, barTrack, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const WIDTH = 588;
/** Size of a selectable card. */
const CARD_SIZE: [number, number] = [172, 326];

const Row = ({ name, width }: { name: string; width: number }) => (
  <Component name={name} size={[width, 44]} button={{ mode: 'radio', pressEffect: 'none' }}>
    <StateController name="button" states={['up', 'down']} />
    <Image
      name="img_selected"
      src={lightPanel()}
      size={[width, 44]}
      show={{ button: ['down'] }}
      touchable={false}
    />
    <Text name="title" {...style.attribute} singleLine position={[12, 2]} size={[width - 24, 40]} />
  </Component>
);

export default (
  <Package name="Gm" id="kkf7usve">
    <Row name="GmEntry" width={152} />
    <Row name="GmRow" width={340} />
    {/* Loads, copies and replays the recorded data of a battle. */}
    <Component name="BattleDataComp" id="lpxz9" size={[WIDTH, 940]}>
      <Shape name="comp_mask" shape="rect" color="#180e38" alpha={0.6} size={[WIDTH, 940]} />
      <Image name="img_panel" src={lightPanel()} position={[26, 56]} size={[536, 828]} />
      <InsetPanel position={[46, 76]} size={[496, 680]} />
      <Input
        name="txt_battle"
        {...style.body}
        fontSize={16}
        valign="top"
        singleLine={false}
        position={[56, 86]}
        size={[476, 660]}
        input={{ placeholder: '一场战斗的数据' }}
      />
      <InsetPanel position={[46, 766]} size={[250, 50]} />
      <Input
        name="txt_battleId"
        {...style.body}
        valign="middle"
        position={[60, 768]}
        size={[222, 46]}
        input={{ placeholder: '战斗编号', maxLength: 20 }}
      />
      <Instance name="btn_getBattleData" is="Common/C_ButtonP9" title="获取" position={[310, 766]} />
      <Instance name="btn_copyData" is="Common/C_ButtonP9" title="复制" position={[46, 826]} />
      <Instance name="btn_useData" is="Common/C_ButtonP9" title="使用" position={[310, 826]} />
    </Component>
    {/* Selectable battle card, which the automatic selection prefers. */}
    <Component
      name="GmRoguelikeItem"
      id="xjdq7"
      size={CARD_SIZE}
      button={{ mode: 'check', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Instance
        name="sp_item"
        is="BattleUI/BattleRoguelikeItem"
        position={[-13, -24]}
        scale={0.8}
        touchable={false}
      />
      <Group name="gp_select" show={{ button: ['down'] }}>
        <Image name="img_selected" src={checkboxImage('checked')} position={[CARD_SIZE[0] - 44, 4]} />
      </Group>
    </Component>
    {/* Sets the battle speed. */}
    <Component name="SpeedSlider" size={[300, 40]} slider={{ title: 'value' }}>
      <Image name="img_track" src={barTrack(24)} position={[0, 8]} size={[300, 24]} />
      <Image name="bar" src={barFill('blue', 24)} position={[3, 11]} size={[294, 18]} />
      <Image name="thumb" src={checkboxImage('empty')} position={[0, 4]} />
      <Text name="title" {...style.hud} position={[0, 6]} size={[300, 26]} />
    </Component>
    <Component name="GmMain" id="igre0" size={[WIDTH, 940]}>
      <StateController name="ctrl" states={['commands', 'battles']} />
      <StateController name="cntrl_battleData" states={['closed', 'open']} />
      <PopupPanel title="调试" size={[WIDTH, 940]} />
      <Instance
        name="btn_commands"
        is="Common/C_ButtonP5"
        title="命令"
        position={[50, 40]}
        stateLink={{ controller: 'ctrl', state: 'commands' }}
      />
      <Instance
        name="btn_battles"
        is="Common/C_ButtonP5"
        title="战斗"
        position={[240, 40]}
        stateLink={{ controller: 'ctrl', state: 'battles' }}
      />
      <InsetPanel position={[26, 840]} size={[250, 56]} />
      <Input
        name="input_find"
        {...style.body}
        valign="middle"
        position={[40, 842]}
        size={[222, 52]}
        input={{ placeholder: '按名字查找', maxLength: 20 }}
      />
      {/* Server commands: type of the command, type of the item, item and count. */}
      <Group name="gp_0" show={{ ctrl: ['commands'] }}>
        <List
          name="list_serviceType"
          item="Common/C_ButtonP9"
          layout="flowRow"
          gap={[4, 4]}
          position={[26, 108]}
          size={[536, 116]}
        />
        <InsetPanel position={[26, 234]} size={[160, 526]} />
        <List
          name="list_itemType"
          item="GmEntry"
          layout="column"
          gap={[0, 2]}
          scroll="vertical"
          position={[30, 240]}
          size={[152, 514]}
        />
        <InsetPanel position={[196, 234]} size={[366, 526]} />
        <List
          name="list_item"
          item="GmRow"
          layout="column"
          gap={[0, 2]}
          scroll="vertical"
          position={[206, 240]}
          size={[340, 514]}
        />
        <Text name="txt_id" {...style.body} valign="middle" position={[40, 774]} size={[222, 52]} />
        <Instance name="btn_battleId" is="Common/C_ButtonP9" title="复制编号" position={[286, 774]} />
        <Instance name="btn_allHero" is="Common/C_ButtonP9" title="所有英雄" position={[430, 774]} />
        <Group name="gp_input">
          <InsetPanel position={[286, 840]} size={[132, 56]} />
          <Input
            name="input"
            {...style.body}
            valign="middle"
            text="1"
            position={[300, 842]}
            size={[104, 52]}
            input={{ placeholder: '数量', maxLength: 10 }}
          />
        </Group>
        <Instance name="btn" is="Common/C_ButtonP8" title="发送" position={[430, 842]} />
      </Group>
      {/* Settings for automatic battles. */}
      <Group name="gp_1" show={{ ctrl: ['battles'] }}>
        <Instance name="ai" is="Common/C_CheckBox3" texts={{ title: '连续战斗' }} position={[40, 116]} />
        <Instance
          name="autoCard"
          is="Common/C_CheckBox3"
          texts={{ title: '自动选卡' }}
          position={[230, 116]}
        />
        <Instance name="btn_autoBattle" is="Common/C_ButtonP8" title="自动战斗" position={[430, 108]} />
        <Instance
          name="frameData"
          is="Common/C_CheckBox3"
          texts={{ title: '记录每一帧' }}
          position={[40, 168]}
        />
        <Instance name="showId" is="Common/C_CheckBox3" texts={{ title: '显示编号' }} position={[230, 168]} />
        <Instance
          name="btn_battleData"
          is="Common/C_ButtonP9"
          title="战斗数据"
          position={[430, 168]}
          stateLink={{ controller: 'cntrl_battleData', state: 'open' }}
        />
        <Instance
          name="skillData"
          is="Common/C_CheckBox3"
          texts={{ title: '只用英雄卡' }}
          position={[40, 220]}
        />
        <Text
          name="txt_cards"
          text="自动选卡先选下面勾选的"
          {...style.bodySecondary}
          align="right"
          position={[230, 228]}
          size={[330, 34]}
        />
        <Text name="txt_speed" text="战斗速度" {...style.attribute} position={[40, 272]} size={[110, 40]} />
        <Instance name="speedFight" is="SpeedSlider" min={1} max={20} value={1} position={[160, 272]} />
        <InsetPanel position={[26, 324]} size={[536, 504]} />
        <List
          name="optionFight"
          item="GmRoguelikeItem"
          layout="flowRow"
          perLine={3}
          gap={[4, 4]}
          scroll="vertical"
          position={[34, 332]}
          size={[524, 488]}
        />
        <Instance name="btn_cancel" is="Common/C_ButtonP9" title="取消选择" position={[430, 842]} />
      </Group>
      <Instance name="comp_battleData" is="BattleDataComp" show={{ cntrl_battleData: ['open'] }} />
    </Component>
  </Package>
);
