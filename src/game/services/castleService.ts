import { BonusItem } from '../../base/bonus';
import type { FeatureId } from '../../base/ids';
import { buildingNames, careers, HOUSE } from '../../data/careers';
import { CastleData } from '../../data/castleData';
import { type CampCell, Camps } from '../../data/cells';
import { castleFeatures, ModuleId } from '../../data/features';
import { Currency } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { Attr } from '../../data/props';
import { RoleData } from '../../data/roleData';
import type {
  TowerUnlockSettingRow,
  UnitAttributeStrengthenSettingRow,
  UnitBasicSettingRow,
  UnitUnlockSettingRow,
} from '../../data/rows';
import {
  buildingBonuses,
  campLevel,
  createStrengthCalculator,
  levelGrowth,
  starReader,
  unitStrength,
} from '../../data/strength';
import { rowsOf, splitNumbers } from '../../data/tables';
import { ProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { getUserGenData, ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { FormulaRoleUtils, PowerType, type PropEntry } from '../utils/formulaRoleUtils';
import {
  canAfford,
  fromData,
  onDataChange,
  onDone,
  payOptimistically,
  type ResultCallback,
  setOptimistically,
} from './featureService';
import type { UserHeroMaterial } from './hero/userHeroMaterial';

export interface CastleInfo {
  id: number;
  cdata: CampCell;
  lv: number;
  skillInfoMap: Record<string, number>;
  unlockRogueEventList: readonly number[];
  cfg: UnitAttributeStrengthenSettingRow;
  openModuleId: FeatureId;
  open: boolean;
  costGold?: BonusItem;
  costExp?: BonusItem;
  costGoldEnough: boolean;
  costExpEnough: boolean;
  canUp: boolean;
  baseCfg: UnitBasicSettingRow;
  attr: PropEntry[];
  power: number;
  canSkillUp: boolean;
  canUnlock: boolean;
  unlockCfgList: readonly UnitUnlockSettingRow[];
  towerUnlockCfgList: TowerUnlockSettingRow[];
}

/** First appearance of the house in `towerUnlockSetting`. */
const DEFAULT_HOUSE_ID = 601;
const net = ProtoSendHelper.instance;
const countOwned = (type: number, id: number): number => ServiceMgr.me.getMaterialCount(type, id);

/** The house and the five camps that train the heroes. A hero is as strong as the camp of its career. */
export class CastleService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & { CASTLE_INFO_UPGRADE: null };
  readonly castleTypes = [HOUSE, ...careers];
  readonly castleOpenIdMap = castleFeatures;
  readonly castleNameMap = buildingNames;

  override getModuleId(): FeatureId {
    return ModuleId.Castle;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    CastleData.init();
    onDataChange((type) => {
      if (type === Camps.type) this.fire('CASTLE_INFO_UPGRADE');
    });
  }
  get skillMaxLv(): number {
    return rowsOf('baseSkillLevelSetting').length;
  }
  private getCell(type: number): CampCell {
    return getUserGenData().get(Camps.at(type));
  }

  /** All buildings, unlocked ones first. */
  get castleInfo(): CastleInfo[] {
    const getSortKey = (info: CastleInfo): number =>
      (info.open ? 0 : 100) + (info.id === HOUSE ? 0 : info.id);
    return this.castleTypes
      .flatMap((type) => this.infoOf(type) ?? [])
      .sort((a, b) => getSortKey(a) - getSortKey(b));
  }
  /** Returns null while the building is hidden from the player. */
  infoOf(type: number): CastleInfo | null {
    const openModuleId = this.castleOpenIdMap[type];
    const modules = serviceOf('ModuleOpenService');
    const cfg = CastleData.castleBuildingsCfg(type);
    const baseCfg = RoleData.getRoleCfg(cfg?.mappingId ?? 0);
    if (!cfg || !baseCfg || !modules.isShowEntry(openModuleId)) return null;
    const open = modules.tryModuleOpen(openModuleId);
    const cell = this.getCell(type);
    const lv = this.getHeroLvByJob(type);
    const cdata = {
      ...cell,
      campType: cell.campType ?? (open ? cfg.defaultAvatar : undefined),
      unlockTypeList: cell.unlockTypeList ?? [cfg.defaultAvatar ?? 0],
    };
    const towerUnlockCfgList = CastleData.getTowerUnlockCfgList(type);
    const info: CastleInfo = {
      id: type,
      cdata,
      lv,
      skillInfoMap: cell.skillInfoMap ?? {},
      unlockRogueEventList: cell.unlockRogueEventList ?? [],
      cfg,
      openModuleId,
      open,
      costGoldEnough: false,
      costExpEnough: false,
      canUp: false,
      baseCfg,
      ...this.calculateUnitStrength(type, baseCfg),
      canSkillUp: type === HOUSE && this.getSkillRows().some((row) => this.getCampSkillIsLevelUp(row.id)),
      canUnlock: open && towerUnlockCfgList.some((row) => this.canUnlockTower(row, lv, cdata.unlockTypeList)),
      unlockCfgList: CastleData.getUnitUnlockCfgList(type),
      towerUnlockCfgList,
    };
    this.addCosts(info);
    return info;
  }
  private addCosts(info: CastleInfo): void {
    const { id, lv, cfg, baseCfg, open } = info;
    // Cost types are 2 for the house, and 1 for camps.
    const row = CastleData.getCastleUpCost(id === HOUSE ? 2 : 1, lv);
    if (lv >= (cfg.campLvMax ?? 0) || !row) return;
    const [type, item] = (baseCfg.unitLvUpCost ?? '').split(':').map(Number);
    info.costGold = BonusItem.parseFromTypeIdCount(MaterialType.MONEY, Currency.gold, row.cost2);
    info.costExp = BonusItem.parseFromTypeIdCount(type || MaterialType.ITEM, item || 0, row.cost1);
    info.costGoldEnough = countOwned(MaterialType.MONEY, Currency.gold) >= row.cost2;
    info.costExpEnough = countOwned(type, item) >= row.cost1;
    info.canUp = open && info.costGoldEnough && info.costExpEnough;
  }
  private calculateUnitStrength(type: number, unit: UnitBasicSettingRow): Pick<CastleInfo, 'attr' | 'power'> {
    const { hp, atk } = unitStrength(getUserGenData(), type);
    const attr = FormulaRoleUtils.getOtherAttrList(
      [unit],
      { '-1': this.getHeroLvByJob(type), [Attr.atk]: atk, [Attr.hp]: hp },
      false,
      true,
      unit.type,
    );
    return { attr, power: FormulaRoleUtils.getOtherAttrPower(attr, PowerType.Unit, unit.coeForce) };
  }
  canUnlockTower(row: TowerUnlockSettingRow, lv: number, unlocked: readonly number[]): boolean {
    if (!row.unitType || unlocked.includes(row.id)) return false;
    const level = serviceOf('LevelService').getCurrLevel();
    return lv >= row.unlockLv && level >= row.unlockDungeon && canAfford(row.unitType);
  }
  get castleUpInfo(): CastleInfo[] {
    return this.castleInfo.filter((info) => info.id !== HOUSE);
  }
  getHeroLvByJob(career: number): number {
    return campLevel(getUserGenData(), career);
  }
  /** Cached until the player data changes, because every hero uses it. */
  private readonly _strengths = fromData(() => createStrengthCalculator(getUserGenData()));
  heroStrength(hero: UserHeroMaterial) {
    const { gId, starCur, inCurrBattle: inTeam } = hero;
    const cells = getUserGenData();
    const getStars = starReader(cells);
    // A preview of the next star also changes what the hero adds to the whole team.
    const isPreview = inTeam && serviceOf('HeroService').getHeroInfoById(gId) !== hero;
    const calculateStrength = isPreview
      ? createStrengthCalculator(cells, (id) => (id === gId ? starCur : getStars(id)))
      : this._strengths();
    return calculateStrength({ row: hero.basicCfg, stars: hero.getCurStarSetting(), inTeam });
  }
  getHeroHp(hero: UserHeroMaterial): number {
    return this.heroStrength(hero).hp;
  }
  getHeroAtk(hero: UserHeroMaterial): number {
    return this.heroStrength(hero).atk;
  }

  private findUnitsWithSkill(skill: number): TowerUnlockSettingRow[] {
    return this.castleTypes
      .flatMap((type) => this.infoOf(type)?.towerUnlockCfgList ?? [])
      .filter(({ effectSkill }) => splitNumbers(effectSkill).includes(Number(skill)));
  }
  getCampSkillEffect(skill: number): string {
    return [...new Set(this.findUnitsWithSkill(skill).flatMap(({ des }) => des || []))].join('、');
  }
  getCampSkillEffect2CampId(skill: number): number {
    return this.findUnitsWithSkill(skill)[0]?.id ?? DEFAULT_HOUSE_ID;
  }
  private getSkillRows(): UnitUnlockSettingRow[] {
    return CastleData.getUnitUnlockCfgList(HOUSE).filter((row) => row.unlockSkill);
  }
  getCampSkillIsLevelUp(rowId: number): boolean {
    const { campLevel = 1, skillInfoMap } = this.getCell(HOUSE);
    if (!this.getSkillRows().some(({ id, unlockLv }) => id === rowId && campLevel >= unlockLv)) return false;
    const level = skillInfoMap?.[rowId] ?? 1;
    return level < this.skillMaxLv && canAfford(CastleData.getBaseSkillLevelCfg(level)?.levelCost);
  }
  /** Returns whether a camp has reached a level. Conditions have the form "camp:level". */
  checkCondEnough(condition: string): boolean {
    const [camp, level] = condition.split(':').map(Number);
    return !(level > 0) || this.getHeroLvByJob(camp) >= level;
  }
  getCondTip(condition: string): string {
    const [camp, level] = condition.split(':').map(Number);
    return `${this.castleNameMap[camp] ?? ''}${level}级解锁`;
  }

  /**
   * Upgrades a building by one level, or with `oneKeyFlag` by as many as the player can pay. The server calculates that
   * number, so only a single upgrade is shown before its response.
   */
  levelUp(type: number, oneKeyFlag: number, callback: ResultCallback = null): void {
    const onReply = onDone('CampUpgrade error', callback);
    if (oneKeyFlag) {
      net.CampUpgrade(type, oneKeyFlag, onReply);
      return;
    }
    const { lv, costGold, costExp } = this.infoOf(type)!;
    const cost = [costGold, costExp].flatMap((item) => item?.bonusToString() ?? []).join('#');
    const upgradedCell = { ...this.getCell(type), campLevel: lv + 1 };
    net.CampUpgrade(
      type,
      0,
      setOptimistically(Camps.at(type), upgradedCell, payOptimistically(cost, onReply)),
    );
  }
  unlockCamp(rowId: number, callback: ResultCallback = null): void {
    net.CampTypeUnlock(rowId, onDone('CampTypeUnlock error', callback));
  }
  levelUpSkill(rowId: number, callback: ResultCallback = null): void {
    const { skillInfoMap, ...cell } = this.getCell(HOUSE);
    const level = skillInfoMap?.[rowId] ?? 1;
    const cost = CastleData.getBaseSkillLevelCfg(level)?.levelCost ?? '';
    const onReply = payOptimistically(cost, onDone('CampSkillLevelUp error', callback));
    const upgradedCell = { ...cell, skillInfoMap: { ...skillInfoMap, [rowId]: level + 1 } };
    net.CampSkillLevelUp(rowId, setOptimistically(Camps.at(HOUSE), upgradedCell, onReply));
  }
  changeCamp(type: number, rowId: number, callback: ResultCallback = null): void {
    net.CampTypeChange(type, rowId, onDone('CampTypeChange error', callback));
  }
  CampSkillUnlock(rowId: number, callback: ResultCallback = null): void {
    net.CampSkillUnlock(rowId, onDone('CampSkillUnlock error', callback));
  }

  // Unused so far: for screens that show all buildings, or the bonuses of one.
  get castleMapInfo(): Record<number, CastleInfo> {
    return Object.fromEntries(this.castleInfo.map((info) => [info.id, info]));
  }
  getHpExtraAddRatio(type: number): number {
    return buildingBonuses(getUserGenData(), type)[Attr.hpPercent] ?? 0;
  }
  getAtkExtraAddRatio(type: number): number {
    return buildingBonuses(getUserGenData(), type)[Attr.atkPercent] ?? 0;
  }
  calculateHpMap(unit: UnitBasicSettingRow, type: number, level: number): number {
    return unit.hp + (levelGrowth(type, level)?.hp ?? 0);
  }
  calculateAtkMap(unit: UnitBasicSettingRow, type: number, level: number): number {
    return unit.atk + (levelGrowth(type, level)?.atk ?? 0);
  }
  getCastleTypes(): number[] {
    return this.castleTypes;
  }
  getConditionValue(type: number): number {
    return this.getHeroLvByJob(type);
  }
}
