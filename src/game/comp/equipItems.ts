// Components of screens that show equipment.

import { CastleData } from '../../data/castleData';
import { EquipData } from '../../data/equipData';
import { splitList } from '../../data/tables';
import type { StateController } from '../../engine/ui/stateController';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import type { UIObject } from '../../engine/ui/uiObject';
import { serviceOf } from '../registry/serviceMgr';
import type { UserEquipMaterial } from '../services/equip/userEquipMaterial';
import type { UserGemMaterial } from '../services/equip/userGemMaterial';
import { RequestScope } from '../services/requestScope';
import type { C_CostComp, C_GemBox } from '../ui/Common';
import { MatNotEnoughUtil } from '../utils/costs';
import { showPlainToast } from '../utils/toasts';
import { type AttrText, formatAttributeShort } from './attrText';
import { CC_CostComp } from './common/amounts';
import { CC_GemBox } from './common/equips';

export type EquipItem = UserEquipMaterial;
export const equipService = () => serviceOf('EquipService');

interface AttrBlock {
  title: string;
  descArr: AttrText[];
}
const BLOCK_HEIGHT_PX = 100;
/** Creates two blocks of attributes: those of the equipment itself, and what the level of its slot adds. */
function createAttrBlocks({ baseAttrs, intensifyAttrs }: EquipItem): AttrBlock[] {
  const baseValueByType = new Map(baseAttrs.map(({ propType, propValue }) => [propType, propValue]));
  return [
    {
      title: '基础属性',
      descArr: baseAttrs.map(({ propType, propValue }) => formatAttributeShort(propType, propValue)),
    },
    {
      title: '强化属性',
      // `intensifyAttrs` includes the values of the first block.
      descArr: intensifyAttrs.map(({ propType, propValue }) =>
        formatAttributeShort(propType, propValue - (baseValueByType.get(propType) ?? 0)),
      ),
    },
  ];
}
interface AttrRow extends UIComponent {
  txt_name: UIObject;
  txt_value: UIObject;
}
interface BlockUI extends UIComponent {
  txt_title: UIObject;
  list_attr: UIList<AttrRow>;
}
function showBlock(cell: BlockUI, { title, descArr }: AttrBlock): void {
  cell.txt_title.text = title;
  cell.list_attr.itemRenderer = (i, row) => {
    row.txt_name.text = descArr[i].name;
    row.txt_value.text = descArr[i].value;
  };
  cell.list_attr.numItems = descArr.length;
}
export function showAttrBlocks(list: UIList<BlockUI>, equip: EquipItem): void {
  const blocks = createAttrBlocks(equip);
  list.itemRenderer = (i, cell) => showBlock(cell, blocks[i]);
  list.numItems = blocks.length;
  list.height = BLOCK_HEIGHT_PX * blocks.length;
}

export const formatQuality = (quality: number): string => `品质:${EquipData.getQualityName(quality) ?? ''}`;
/** Formats the camps that an effect applies to, from a list such as "1#2". Effects apply to one camp or to all. */
export function formatCampScope(camps: string | undefined): string {
  const names = splitList(camps)
    .map((id) => CastleData.castleBuildingsCfg(Number(id))?.name)
    .filter((name) => name !== undefined);
  if (names.length > 1) return '生效:所有兵营';
  const [name = ''] = names;
  // 营 (camp) is already part of some names.
  return name.endsWith('营') ? `生效:${name}` : `生效:${name}营`;
}

interface UpgradeUI {
  cost_1: C_CostComp;
  cost_2: C_CostComp;
  btn_strengthen: UIButton;
}
/** Whether the player can raise an item's level. Items in the inventory have none. */
type UpgradeState = 'notEquipped' | 'maxLevel' | 'tooExpensive' | 'affordable';
/** Shows the price of the next level, if there is one. Returns whether the player can pay it. */
export function showUpgradeCost({ cost_1, cost_2 }: UpgradeUI, equip: EquipItem): UpgradeState {
  if (!equip.isEquipped) return 'notEquipped';
  const levelRow = equipService().getEquipPosInfo(equip.type).basicCfg;
  if (!levelRow || levelRow.isMax) return 'maxLevel';
  const [firstCost, secondCost] = splitList(levelRow.cost);
  CC_CostComp.of(cost_1).setCost(firstCost);
  CC_CostComp.of(cost_2).setCost(secondCost);
  return MatNotEnoughUtil.checkMatEnough(levelRow.cost) ? 'affordable' : 'tooExpensive';
}
/** Upgrades an equipped item by a level, or shows where to get the first missing material. */
export function upgradeEquipItem(equip: EquipItem): void {
  const levelRow = equipService().getEquipPosInfo(equip.type).basicCfg;
  if (!levelRow || levelRow.isMax) return;
  const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(levelRow.cost);
  if (isMaterialMissing) return;
  equipService().reqUpgradeEquip(RequestScope.single, equip.type, () => showPlainToast('强化成功'));
}

interface GemSlotUI extends UIComponent {
  ctrl: StateController<'empty' | 'gem'>;
  comp_gem: C_GemBox;
  txt_effect: UIObject;
}
/** Shows a gem slot of an equipped item. */
export function showGemSlot(ui: GemSlotUI, gem: UserGemMaterial | null): void {
  const { ctrl, comp_gem, txt_effect } = ui;
  ctrl.selectedState = gem ? 'gem' : 'empty';
  if (!gem) return;
  CC_GemBox.of(comp_gem).showCount(false);
  CC_GemBox.of(comp_gem).refresh(gem);
  txt_effect.text = gem.effectDesc;
}
/** Shows each gem in a separate row. The empty slots after the last gem share one row. */
export function layoutGemSlots(cells: UIComponent[], gems: (UserGemMaterial | null)[]): void {
  const gemRowCount = gems.findLastIndex(Boolean) + 1;
  for (const [i, cell] of cells.entries())
    cell.width =
      i < gemRowCount ? cell.designWidth : Math.floor(cell.designWidth / (cells.length - gemRowCount));
}
