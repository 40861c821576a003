// What several screens show of a piece of equipment.

import { CastleData } from '../../data/castleData';
import { EquipData } from '../../data/equipData';
import { splitList } from '../../data/tables';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIController } from '../../engine/ui/uiController';
import type { UIObject } from '../../engine/ui/uiObject';
import { serviceOf } from '../framework/serviceMgr';
import type { UserEquipMaterial } from '../services/equip/userEquipMaterial';
import type { UserGemMaterial } from '../services/equip/userGemMaterial';
import type { C_CostComp, C_GemBox } from '../ui/Common';
import { MatNotEnoughUtil } from '../utils/matNotEnough';
import { showPlainTip } from '../utils/tips';
import { type AttrText, formatAttributeShort } from './attrText';
import { CC_GemBox } from './common/equips';
import { CC_CostComp } from './common/money';

export type EquipItem = UserEquipMaterial;
export const equipService = () => serviceOf('EquipService');

interface AttrBlock {
  title: string;
  descArr: AttrText[];
}
const BLOCK_HEIGHT = 100;
/** Two blocks of attributes: what the piece has by itself, and what the level of its place adds. */
function createAttrBlocks({ baseAttrs, intensifyAttrs }: EquipItem): AttrBlock[] {
  const base = new Map(baseAttrs.map(({ propType, propValue }) => [propType, propValue]));
  return [
    {
      title: '基础属性',
      descArr: baseAttrs.map(({ propType, propValue }) => formatAttributeShort(propType, propValue)),
    },
    {
      title: '强化属性',
      descArr: intensifyAttrs.map(({ propType, propValue }) =>
        formatAttributeShort(propType, propValue - (base.get(propType) ?? 0)),
      ),
    },
  ];
}
interface BlockUI {
  txt_title: UIObject;
  list_attr: any;
}
function showBlock(cell: BlockUI, { title, descArr }: AttrBlock): void {
  cell.txt_title.text = title;
  cell.list_attr.itemRenderer = (i: number, row: any) => {
    row.txt_name.text = descArr[i].name;
    row.txt_value.text = descArr[i].value;
  };
  cell.list_attr.numItems = descArr.length;
}
export function showAttrBlocks(list: any, piece: EquipItem): void {
  const blocks = createAttrBlocks(piece);
  list.itemRenderer = (i: number, cell: any) => showBlock(cell, blocks[i]);
  list.numItems = blocks.length;
  list.height = BLOCK_HEIGHT * blocks.length;
}

export const formatQuality = (quality: number): string => `品质:${EquipData.getQualityName(quality) ?? ''}`;
/** Names the camps for which something works, from a text such as "1#2". */
export function formatCampScope(camps: string | undefined): string {
  const names = splitList(camps).flatMap((id) => CastleData.castleBuildingsCfg(Number(id))?.name ?? []);
  return `生效:${names.length > 1 ? '所有兵营' : `${names[0] ?? ''}营`.replace('营营', '营')}`;
}

interface UpgradeUI {
  cost_1: C_CostComp;
  cost_2: C_CostComp;
  btn_strengthen: UIButton;
}
/** Shows the price of the next level. Answers whether it can be paid; null at the top and for pieces in the bag. */
export function showUpgradeCost({ cost_1, cost_2 }: UpgradeUI, piece: EquipItem): boolean | null {
  const next = piece.isWorn ? equipService().getEquipPosInfo(piece.type).basicCfg : undefined;
  if (!next || next.isMax) return null;
  const [first, second] = splitList(next.cost);
  CC_CostComp.of(cost_1).setCost(first);
  CC_CostComp.of(cost_2).setCost(second);
  return MatNotEnoughUtil.checkMatEnough(next.cost);
}
/** Raises a worn piece by one level, or shows what is missing for it. */
export function upgradeEquipItem(piece: EquipItem): void {
  const next = equipService().getEquipPosInfo(piece.type).basicCfg;
  if (next && !next.isMax && !MatNotEnoughUtil.tryShowMatWayNotEnough(next.cost))
    equipService().reqUpgradeEquip(false, piece.type, () => showPlainTip('强化成功'));
}

interface SocketUI extends UIComponent {
  ctrl: UIController;
  comp_gem: C_GemBox;
  txt_effect: UIObject;
}
/** Shows one of the places for gems in a piece. */
export function showSocket(ui: SocketUI, gem: UserGemMaterial | null): void {
  const { ctrl, comp_gem, txt_effect } = ui;
  ctrl.selectedIndex = gem ? 1 : 0;
  if (!gem) return;
  CC_GemBox.of(comp_gem).showCount(false);
  CC_GemBox.of(comp_gem).refresh(gem);
  txt_effect.text = gem.effectDesc;
}
/** Each gem has a row for its effect. The empty places behind the last gem share one row. */
export function layoutSockets(cells: UIComponent[], places: (UserGemMaterial | null)[]): void {
  const rows = places.findLastIndex(Boolean) + 1;
  for (const [i, cell] of cells.entries())
    cell.width = i < rows ? cell.sourceWidth : Math.floor(cell.sourceWidth / (cells.length - rows));
}
