import { BonusItem } from '../../../base/bonus';
import { BattleRogueData } from '../../../data/cardData';
import { HOUSE } from '../../../data/careers';
import { CastleData } from '../../../data/castleData';
import { FeatureId } from '../../../data/features';
import { Attr } from '../../../data/props';
import type { HouseFormRow } from '../../../data/rows';
import { PanelManager } from '../../../framework/panels/panelManager';
import { bindBadge } from '../../badges/badgeTree';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { attrIcon, formatAttribute } from '../../comp/attrText';
import { CC_CostComp } from '../../comp/common/amounts';
import { CC_PowerNum } from '../../comp/common/stars';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { showSuccessToast } from '../../comp/successEffects';
import { createNonVirtualList, createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { BuildingInfo } from '../../services/home/castleService';
import { type AttrComp, CastleUpgradeBinder, CastleUpgradeMain } from '../../ui/CastleUpgrade';
import type { C_AttrNum } from '../../ui/Common';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { MatNotEnoughUtil } from '../../utils/costs';
import { unescapeLineBreaks } from '../../utils/tableText';
import { showPlainToast } from '../../utils/toasts';
import { castleImg } from './castle';
import { castleService, type LevelRow, M_CastleUpgradeCampItem, M_CastleUpgradeItem } from './skillRows';

/** `propType` under which the attributes contain the level. */
const LEVEL_ATTR = -1;

type Attribute = BuildingInfo['attr'][number];

/** The dialog about one building: a camp, or the house with its forms and skills. */
export class CastleUpgradeCntlr extends PopupCntlr<CastleUpgradeMain, BuildingInfo> {
  private _buildingId = 0;
  /** ID of the house form that the player viewed last. */
  private _houseFormId = 0;
  private _character!: HeroCharacter;
  private _attrList!: CL_ListComp<Attribute>;
  private _houseAttrList!: CL_ListComp<Attribute>;
  private _levelList!: CL_ListComp<LevelRow>;
  private _skillList!: CL_ListComp<LevelRow>;
  /** Card that is shown over the dialog (`gu_rogue`) after a click on the level that unlocks it. */
  private _card: B_BattleRoguelikeItem | null = null;

  constructor() {
    super(CastleUpgradeMain, {
      binder: CastleUpgradeBinder,
      logic: [M_CastleUpgradeItem, M_CastleUpgradeCampItem],
      ignoresTapsInOtherLayers: true,
    });
  }
  protected override onBindGCompents(): void {
    super.onBindGCompents();
    bindBattleComponents();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._character = new HeroCharacter(ui.gp_buildings, ORIGINAL_SIZE);
    this.createLists();
    this.createOverlays();
    ui.btn_l.onClick(() => this.navigate(-1));
    ui.btn_r.onClick(() => this.navigate(1));
    ui.btn_lv_up.onClick(this.onLevelUp, this);
    ui.btn_unlock.onClick(this.onUnlock, this);
    ui.btn_battle.onClick(() =>
      castleService().changeCamp(HOUSE, this._houseFormId, () => showPlainToast('上阵成功')),
    );
    ui.btn_skillfetter.onClick(() => this.openModule(FeatureId.BattleRogueSkill, this.building.baseCfg.type));
  }
  private createLists(): void {
    const { ui } = this;
    this._attrList = createVirtualList(ui.list_attr, (attribute: Attribute, cell) =>
      this.drawAttr(attribute, cell),
    );
    this._houseAttrList = createVirtualList(ui.list_attr2, (attribute: Attribute, cell) =>
      this.drawHouseAttr(attribute, cell),
    );
    this._levelList = createNonVirtualList(ui.list_eff, (row: LevelRow, cell) => {
      M_CastleUpgradeItem.of(cell).cardHandler = (cardId: number) => this.showCard(cardId);
      M_CastleUpgradeItem.of(cell).refresh(row);
    });
    this._skillList = createNonVirtualList(ui.list_eff2, (row: LevelRow, cell) => {
      M_CastleUpgradeCampItem.of(cell).infoHandler = (text: string) => this.toggleInfo(text);
      M_CastleUpgradeCampItem.of(cell).formHandler = (houseForm: number) => this.showHouseForm(houseForm);
      M_CastleUpgradeCampItem.of(cell).refresh(row);
    });
  }
  /** Creates what appears over the dialog: a card, and the explanation of a skill. */
  private createOverlays(): void {
    const { ui } = this;
    this._card = B_BattleRoguelikeItem.createInstance();
    if (this._card) {
      ui.rogue.addChild(this._card);
      this._card.setXY((ui.rogue.width - this._card.width) / 2, (ui.rogue.height - this._card.height) / 2);
    }
    PanelManager.instance.addOverlay(ui.rogue.node, () => (ui.gu_rogue.visible = false));
    const hideInfo = (): void => {
      ui.gp_camp_info.visible = false;
    };
    PanelManager.instance.addOverlay(ui.img_info.node, hideInfo);
    ui.comp_panelbg.onClick(hideInfo);
  }
  protected override onShow(): void {
    this._buildingId = this._data.id;
    this.ui.ctrl.selectedState = this.isHouse ? 'house' : 'camp';
    this.bindSkillBadge();
    this.refreshView();
  }
  protected override onHide(): void {
    this._character.clear();
    this._card = null;
  }

  /** True for the house, false for camps. */
  private get isHouse(): boolean {
    return this._buildingId === HOUSE;
  }
  private get building(): BuildingInfo {
    return castleService().findBuildingInfo(this._buildingId)!;
  }
  private get houseForms(): HouseFormRow[] {
    return this.building.towerUnlockCfgList;
  }
  private bindSkillBadge(): void {
    if (!this.isHouse)
      bindBadge(this.ui.btn_skillfetter.comp_redPoint, 'BATTLE_ROGUE_SKILL', this.building.cfg.unitType);
  }

  refreshView(): void {
    const { ui, building } = this;
    ui.lb_desc.text = unescapeLineBreaks(
      [building.baseCfg.des, building.baseCfg.des1].filter(Boolean).join('\n'),
    );
    CC_PowerNum.of(ui.comp_power).refresh(building.power);
    this.showLevelUp(building);
    if (this.isHouse) this.showHouse(building);
    else this.showCamp(building);
  }
  private showLevelUp({ lv: level, cfg, costGold, costExp, canUp }: BuildingInfo): void {
    const { ui } = this;
    const hasNextLevel = level < (cfg.campLvMax ?? 0);
    const { sp_check1: expPrice, sp_check2: goldPrice } = ui;
    ui.btn_lv_up.visible = expPrice.visible = goldPrice.visible = hasNextLevel;
    ui.img_maxLv.visible = !hasNextLevel;
    CC_CostComp.of(expPrice).setBonusItem(costExp ?? null);
    CC_CostComp.of(goldPrice).setBonusItem(costGold ?? null);
    setButtonAvailable(ui.btn_lv_up, canUp);
  }
  /** Creates rows with what each level unlocks. */
  private createLevelRows({ lv: level, unlockCfgList }: BuildingInfo): LevelRow[] {
    return unlockCfgList.map((row) => ({ row, level, shownForm: this._houseFormId }));
  }
  private showArrows(index: number, count: number): void {
    this.ui.btn_l.visible = index > 0;
    this.ui.btn_r.visible = index < count - 1;
  }

  private showCamp(building: BuildingInfo): void {
    const { ui } = this;
    const { castleUpInfo: camps } = castleService();
    this.panel.titleUrl = castleImg(`title_${building.id}`);
    ui.img_buildings.url = castleImg(`buildings_${building.id}`);
    this._attrList.refresh(building.attr);
    this._levelList.refresh(this.createLevelRows(building));
    this.showArrows(
      camps.findIndex(({ id }) => id === building.id),
      camps.length,
    );
  }
  /** Shows an attribute of a camp. */
  private drawAttr({ propType, propValue }: Attribute, cell: C_AttrNum): void {
    const { name, value } = formatAttribute(Number(propType), propValue);
    cell.ctrl.selectedState = 'next'; // Shows `txt_r_value`.
    cell.txt_value.visible = false;
    cell.txt_name.text = `${name}：`;
    cell.txt_r_value.text = value;
    cell.loader_icon.url = attrIcon(propType);
  }

  private showHouse(building: BuildingInfo): void {
    const { ui, houseForms } = this;
    // The form in use, and all unlocked ones.
    const { campType, unlockTypeList = [] } = building.cdata;
    if (!this._houseFormId) this._houseFormId = campType ?? houseForms[0].id;
    const index = houseForms.findIndex(({ id }) => id === this._houseFormId);
    const houseForm = houseForms[index];
    this.panel.titleUrl = castleImg(houseForm.showText);
    this._character.showAvatar(houseForm.effectAvatar);
    this._houseAttrList.refresh(
      building.attr.filter(({ propType }) => [LEVEL_ATTR, Attr.hp].includes(Number(propType))),
    );
    this._skillList.refresh(this.skillsOf(building, index));
    const isUnlocked = unlockTypeList.includes(houseForm.id);
    const isInUse = isUnlocked && houseForm.id === campType;
    // For forms of the house, the column `unitType` contains the price.
    ui.sp_check3.visible = Boolean(houseForm.unitType) && !isUnlocked;
    if (houseForm.unitType) CC_CostComp.of(ui.sp_check3).setCost(houseForm.unitType);
    ui.btn_unlock.visible = !isUnlocked;
    setButtonAvailable(
      ui.btn_unlock,
      castleService().canUnlockHouseForm(houseForm, building.lv, unlockTypeList),
    );
    ui.btn_battle.visible = isUnlocked && !isInUse;
    ui.img_inbattle.visible = isInUse;
    this.showArrows(index, houseForms.length);
  }
  /** The first form lists all skills of the house, every other form those that it has in battle. */
  private skillsOf(building: BuildingInfo, index: number): LevelRow[] {
    const rows = this.createLevelRows(building);
    if (index === 0) return rows;
    return rows.filter(({ row, shownForm }) => CastleData.hasFormSkill(shownForm, row.unlockSkill));
  }
  /** Shows an attribute of the house. */
  private drawHouseAttr({ propType, propValue }: Attribute, cell: AttrComp): void {
    const { name, value } = formatAttribute(Number(propType), propValue);
    cell.txt_name.text = `${name}：`;
    cell.txt_value.text = value;
    cell.loader_icon.url = attrIcon(propType);
  }

  private showHouseForm(id: number): void {
    this._houseFormId = id;
    this.refreshView();
  }
  /** Shows the next form of the house, or the next camp. */
  private navigate(offset: number): void {
    if (this.isHouse) {
      const index = this.houseForms.findIndex(({ id }) => id === this._houseFormId);
      this._houseFormId = this.houseForms[index + offset]?.id ?? this._houseFormId;
    } else {
      const { castleUpInfo: camps } = castleService();
      const nextCamp = camps[camps.findIndex(({ id }) => id === this._buildingId) + offset];
      if (!nextCamp?.open) return; // Locked.
      this._buildingId = nextCamp.id;
      this.bindSkillBadge();
    }
    this.refreshView();
  }
  private onLevelUp(): void {
    const { costExp, costGold } = this.building;
    const cost = [costExp, costGold].filter((item) => item instanceof BonusItem);
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(cost);
    if (isMaterialMissing) return;
    castleService().levelUp(this._buildingId, /* oneKeyFlag */ 0, () => showSuccessToast('升级成功'));
  }
  private onUnlock(): void {
    const houseForm = this.houseForms.find(({ id }) => id === this._houseFormId)!;
    const { unitType: price, unlockLv: houseLevel, unlockDungeon: mainLevel } = houseForm;
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(price);
    if (isMaterialMissing) return;
    if (this.building.lv < houseLevel) showPlainToast(`基地达到${houseLevel}级`);
    else if (serviceOf('LevelService').getReachedLevel() < mainLevel) showPlainToast(`通关关卡${mainLevel}`);
    else castleService().unlockCamp(houseForm.id, () => showPlainToast('解锁成功'));
  }
  private showCard(id: number): void {
    const card = BattleRogueData.getRogueOptionCfg(id);
    if (!card || !this._card) return;
    this._card.cntlr.refresh({ cfg: card, isSuggest: false });
    this.ui.gu_rogue.visible = true;
  }
  /** Shows or hides the explanation of a skill. */
  private toggleInfo(text: string): void {
    const { gp_camp_info: tooltip, lb_camp_info: label } = this.ui;
    tooltip.visible = !tooltip.visible && text !== '';
    label.text = text;
  }
}
export const CastleUpgradeModule = screenModule(CastleUpgradeCntlr, [
  ['CastleService', 'CASTLE_INFO_UPGRADE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
