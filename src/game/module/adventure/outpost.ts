// The dialog about one outpost: its heroes, output and upgrade.

import { BonusItem } from '../../../base/bonus';
import { MINUTE_MS } from '../../../base/dateUtil';
import { AdventureData, type House } from '../../../data/adventureData';
import { HeroCareer } from '../../../data/careers';
import { type DisplayedOutputKind, type OutputContribution, OutputKind } from '../../../data/economy';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { splitList } from '../../../data/tables';
import { CC_CostComp } from '../../comp/common/amounts';
import { ComponentCntlr, getNumberedChildren, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import {
  AdResOutputDetail,
  AdventureBuildingsBinder,
  AdventureBuildingsMain,
} from '../../ui/AdventureBuildings';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { formatDuration, type SecondListener, setOneSecondTimer } from '../../utils/timers';
import { showToast } from '../../utils/toasts';
import { HeroSlotList } from './heroSlots';
import { adventureService, getProductIcon } from './mapEntries';

/** Opens the dialog about the item that an outpost produces. */
export function openProductDialog(id: number): void {
  const product = BonusItem.parseFromString(AdventureData.instance.getAdventureCfg(id)?.itemID ?? '');
  if (!product) return;
  const { materialType, materialId } = product;
  GameModuleMgr.me.openModule(FeatureId.ItemTip, BonusItem.parseFromTypeIdCount(materialType, materialId, 1));
}

/** Labels of the outputs. Kinds that end with `P` are percentages. */
const OUTPUT_LABELS: Record<DisplayedOutputKind, string> & Record<number, string> = {
  [OutputKind.Base]: '基础产出：',
  [OutputKind.Level]: '关卡产出：',
  [OutputKind.LevelP]: '关卡加成：',
  [OutputKind.HeroPowerP]: '英雄加成：',
  [OutputKind.FurnaceP]: '煅炉加成：',
  [OutputKind.MedalUpAddP]: '勋章加成：',
  [OutputKind.MonthCardP]: '月卡加成：',
};

const BONUS_COLOR = '#1d7a2e';
const NO_BONUS_COLOR = '#8f6446';

/** A part of the output: the base amount, or a bonus. */
interface OutputPart {
  output: OutputContribution;
  outpost: House;
}
class OutputCntlr extends ComponentCntlr<AdResOutputDetail, OutputPart> {
  protected override onRefresh(): void {
    const { type } = this._data.output;
    const isBase = type === OutputKind.Base;
    this._ui.c1.selectedState = isBase ? 'base' : 'bonus';
    this._ui.txtName.text = OUTPUT_LABELS[type] ?? '';
    if (isBase) this.showBase(this._data);
    else this.showBonus(this._data);
  }
  /** Shows the base amount, at the current and the next level of the outpost. */
  private showBase({ output, outpost }: OutputPart): void {
    const { img_kind, txtNum, txt_nextNum, gp_next } = this._ui;
    const { gapTime: intervalMinutes, id } = outpost.basicCfg;
    img_kind.url = getProductIcon(id);
    // `Number` removes trailing zeros.
    txtNum.text = `${Number((output.value / intervalMinutes).toFixed(2))}/分钟`;
    const nextLevel = AdventureData.instance.getVentureLvCfg(id, outpost.adventureLevel + 1);
    gp_next.visible = Boolean(nextLevel);
    if (!nextLevel) return;
    // `props` has the format `type:id:count`.
    const nextOutput = Number(nextLevel.props.split(':')[2]);
    txt_nextNum.text = `${(nextOutput / intervalMinutes).toFixed(2)}/分钟`;
  }
  private showBonus({ output: { type, value }, outpost }: OutputPart): void {
    const { img_kind, txtNum } = this._ui;
    img_kind.url = itemUrl(`AdventureBuildings/output_${type}`);
    txtNum.color = value > 0 ? BONUS_COLOR : NO_BONUS_COLOR;
    if (type === OutputKind.Level) txtNum.text = `${(value / outpost.basicCfg.gapTime).toFixed(2)}/分钟`;
    else txtNum.text = `${value / 100}%`; // Percentages are in basis points (0.01 %).
  }
}
export class M_AdResOutputDetail extends withCntlr(AdResOutputDetail, OutputCntlr) {}

/** The dialog about one outpost, also called adventure building or venture house. `_data` is its ID. */
export class AdventureBuildingsCntlr
  extends PopupCntlr<AdventureBuildingsMain, number>
  implements SecondListener
{
  /** The heroes at the outpost. */
  private _heroSlotList!: HeroSlotList;
  private _bonusList!: CL_ListComp<OutputPart>;

  constructor() {
    super(AdventureBuildingsMain, {
      binder: AdventureBuildingsBinder,
      logic: [M_AdResOutputDetail],
      ignoresTapsInOtherLayers: true,
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._heroSlotList = new HeroSlotList(ui.listHero, () => {
      const id = this._data;
      this.closeMe();
      this.openModule(FeatureId.AdventureHeroDispatch, id);
    });
    this._bonusList = createVirtualList(ui.list_other, M_AdResOutputDetail);
    ui.img_resType.onClick(() => openProductDialog(this._data));
    // Replaces the heroes of the outpost by the strongest idle ones.
    ui.btn_oneKey.onClick(() => adventureService().oneKeySettingVentureHero(this._data, HeroCareer.ALL));
    ui.btn_upgrade.onClick(() => {
      const service = adventureService();
      if (service.checkVentrueUpgrade(this._data, /* showTips */ true))
        service.reqAdventureLevelUp(this._data, () => showToast('升级成功'));
    });
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onShow(): void {
    this.refreshView();
    this.onSecond();
  }

  refreshView(): void {
    const { ui, _data: id } = this;
    const service = adventureService();
    const outpost = service.getVentureHouseInfo(id);
    if (!outpost) return;
    this._heroSlotList.show(id);
    this.panel.txtTitle = ModuleOpenData.getInfoById(outpost.basicCfg.functionOpenID)?.name ?? '';
    ui.imgIcon.url = ImagePathUtils.getAdventureIcon(id);
    ui.img_resType.url = getProductIcon(id);
    ui.txt_level.text = `Lv${outpost.adventureLevel}`;
    ui.txtResNum.text = `${service.getHouseMinuteResOutput(id)}/分钟`;
    ui.bar.max = outpost.basicCfg.maxTime * MINUTE_MS;
    ui.txtMaxTime.text = `最多存储${outpost.basicCfg.maxTime / 60}小时收益`;
    const [base, ...bonuses] = service.getHouseOutputModeList(id).map((output) => ({ output, outpost }));
    ui.comp_base.visible = Boolean(base);
    if (base) M_AdResOutputDetail.of(ui.comp_base).refresh(base);
    this._bonusList.refresh(bonuses.filter(({ output }) => output.isShow));
    this.showUpgrade(outpost);
  }
  private showUpgrade({ adventureId: id, adventureLevel: level }: House): void {
    const { gp_upgrade, img_maxLv, btn_upgrade, comp_cost } = this.ui;
    gp_upgrade.visible = level < (AdventureData.instance.getVentureMaxLevel(id) ?? 0);
    img_maxLv.visible = !gp_upgrade.visible;
    if (!gp_upgrade.visible) return;
    setButtonAvailable(btn_upgrade, adventureService().checkVentrueUpgrade(id));
    // One or two items, as "type:id:count#type:id:count".
    const costs = splitList(AdventureData.instance.getVentureLvCfg(id, level)?.cost);
    getNumberedChildren(comp_cost, 'cost_', 2).forEach((costComp, i) => {
      costComp.visible = i < costs.length;
      if (i < costs.length) CC_CostComp.of(costComp).setCost(costs[i]);
    });
  }
  onSecond(): void {
    const storedMs = adventureService().getHouseResStorageDuration(this._data);
    this.ui.bar.value = storedMs;
    this.ui.txtCurTime.text = `当前存储时长：${formatDuration(storedMs)}`;
  }
}
export const AdventureBuildingsModule = screenModule(AdventureBuildingsCntlr, [
  ['AdventureService', 'VENTURE_INFO_CHANGE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
