import { BonusItem } from '../../../base/bonus';
import { buildingNames, careers, HOUSE } from '../../../data/careers';
import { CastleData } from '../../../data/castleData';
import { castleFeatures, FeatureId } from '../../../data/features';
import { Currency } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { Attr, extPropEnumNum } from '../../../data/props';
import { RoleData } from '../../../data/roleData';
import type { BuildingLevelRow, BuildingUnlockRow, HouseFormRow, UnitRow } from '../../../data/rows';
import { Camps, type StoredCamp } from '../../../data/storedValues';
import {
  campLevel,
  createStarGetter,
  createStrengthCalculator,
  getCareerBonuses,
  getLevelGrowth,
  getUnitStrength,
} from '../../../data/strength';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { getUserGenData, ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { FormulaRoleUtils, PowerType, type PropEntry } from '../../utils/formulaRoleUtils';
import {
  cacheByUserData,
  canAfford,
  createSuccessHandler,
  onDataChange,
  type ResultCallback,
  withOptimisticPayment,
  withOptimisticValue,
} from '../featureService';
import type { UserHeroMaterial } from '../hero/userHeroMaterial';

/** Cost of a building's next level. */
interface UpgradeCosts {
  costGold?: BonusItem;
  costExp?: BonusItem;
  costGoldEnough: boolean;
  costExpEnough: boolean;
}
/** At the highest level. */
const NO_COSTS: UpgradeCosts = { costGoldEnough: false, costExpEnough: false };
/** A building with the cost of its next level. */
export interface BuildingInfo extends UpgradeCosts {
  /** Career of a camp, or `HOUSE`. */
  id: number;
  /** Stored state. */
  cdata: StoredCamp;
  lv: number;
  /** Skill levels, by the row that unlocks the skill. */
  skillInfoMap: Record<string, number>;
  /** IDs of unlocked cards, which many names call "rogue events". */
  unlockRogueEventList: readonly number[];
  /** Row of the building. */
  cfg: BuildingLevelRow;
  openModuleId: FeatureId;
  open: boolean;
  /** True if the building is unlocked, and the player can pay for the next level. */
  canUp: boolean;
  /** Row of the unit that the building strengthens. */
  baseCfg: UnitRow;
  attr: PropEntry[];
  power: number;
  /** True if the player can upgrade a skill of the house. */
  canSkillUp: boolean;
  /** True if the player can buy another form of the house. */
  canUnlock: boolean;
  /** Skills and cards that levels of the building unlock. */
  unlockCfgList: readonly BuildingUnlockRow[];
  /** Forms of the house, each with its own image and skill. */
  towerUnlockCfgList: HouseFormRow[];
}

/** Form of the house that every player has from the start. */
const DEFAULT_FORM_ID = 601;
/** Types of rows in `unitLvUpCost`. */
const CostType = { camp: 1, house: 2 } as const;
const net = ProtoSendHelper.instance;
const countOwned = (materialType: number, id: number): number =>
  ServiceMgr.me.getMaterialCount(materialType, id);

/** Manages the house and the training camps, one for each career. The level of a camp is the level of its heroes. */
export class CastleService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & { CASTLE_INFO_UPGRADE: null };
  readonly castleTypes = [HOUSE, ...careers];
  /** Feature that unlocks each building. */
  readonly castleOpenIdMap = castleFeatures;
  readonly castleNameMap = buildingNames;
  /** Calculates the strength of heroes. Cached until the player data changes, because every hero uses it. */
  private readonly _getStrengthCalculator = cacheByUserData(() => createStrengthCalculator(getUserGenData()));

  override getModuleId(): FeatureId {
    return FeatureId.Castle;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    CastleData.init();
    onDataChange((valueType) => {
      if (valueType === Camps.type) this.fire('CASTLE_INFO_UPGRADE');
    });
  }
  get skillMaxLv(): number {
    return rowsOf('baseSkillLevelSetting').length;
  }
  private getStoredCamp(building: number): StoredCamp {
    return getUserGenData().get(Camps.byId(building));
  }

  /** All visible buildings: the house, then the camps by career, then locked ones. */
  get castleInfo(): BuildingInfo[] {
    return this.castleTypes
      .map((building) => this.findBuildingInfo(building))
      .filter((info) => info !== null)
      .sort((a, b) => Number(b.open) - Number(a.open));
  }
  /** Returns null while the building is hidden from the player. */
  findBuildingInfo(building: number): BuildingInfo | null {
    const openModuleId = this.castleOpenIdMap[building];
    const modules = serviceOf('ModuleOpenService');
    const cfg = CastleData.castleBuildingsCfg(building);
    const baseCfg = RoleData.getRoleCfg(cfg?.mappingId ?? 0);
    if (!cfg || !baseCfg || !modules.isShowEntry(openModuleId)) return null;
    const isOpen = modules.tryModuleOpen(openModuleId);
    const level = this.getHeroLvByJob(building);
    const isMaxLevel = level >= (cfg.campLvMax ?? 0);
    const costs = isMaxLevel ? NO_COSTS : this.getUpgradeCosts(building, level, baseCfg);
    const storedCamp = this.getStoredCamp(building);
    const {
      skillInfoMap = {},
      unlockRogueEventList = [],
      unlockTypeList = [cfg.defaultAvatar ?? 0],
    } = storedCamp;
    const defaultForm = isOpen ? cfg.defaultAvatar : undefined;
    const towerUnlockCfgList = CastleData.getTowerUnlockCfgList(building);
    return {
      id: building,
      cdata: { ...storedCamp, campType: storedCamp.campType ?? defaultForm, unlockTypeList },
      lv: level,
      skillInfoMap,
      unlockRogueEventList,
      cfg,
      openModuleId,
      open: isOpen,
      ...costs,
      canUp: isOpen && costs.costGoldEnough && costs.costExpEnough,
      baseCfg,
      ...this.calculateUnitStrength(building, baseCfg),
      canSkillUp: building === HOUSE && this.getSkillRows().some((row) => this.getCampSkillIsLevelUp(row.id)),
      canUnlock:
        isOpen && towerUnlockCfgList.some((row) => this.canUnlockHouseForm(row, level, unlockTypeList)),
      unlockCfgList: CastleData.getUnitUnlockCfgList(building),
      towerUnlockCfgList,
    };
  }
  /** Returns the cost of the next level, in gold and in experience items. */
  private getUpgradeCosts(building: number, level: number, unit: UnitRow): UpgradeCosts {
    const row = CastleData.getCastleUpCost(building === HOUSE ? CostType.house : CostType.camp, level);
    if (!row) return NO_COSTS;
    const [expType, expId] = unit.unitLvUpCost!.split(':').map(Number);
    return {
      costGold: BonusItem.parseFromTypeIdCount(MaterialType.MONEY, Currency.gold, row.cost2),
      costExp: BonusItem.parseFromTypeIdCount(expType, expId, row.cost1),
      costGoldEnough: countOwned(MaterialType.MONEY, Currency.gold) >= row.cost2,
      costExpEnough: countOwned(expType, expId) >= row.cost1,
    };
  }
  private calculateUnitStrength(building: number, unit: UnitRow): Pick<BuildingInfo, 'attr' | 'power'> {
    const { hp, atk } = getUnitStrength(getUserGenData(), building);
    const attr = FormulaRoleUtils.getOtherAttrList(
      [unit],
      { [extPropEnumNum.LV]: this.getHeroLvByJob(building), [Attr.atk]: atk, [Attr.hp]: hp },
      /* showAll */ false,
      /* keepsBase */ true,
      unit.type,
    );
    return { attr, power: FormulaRoleUtils.getOtherAttrPower(attr, PowerType.Unit, unit.coeForce) };
  }
  /** Returns whether the player can buy a form of the house. The column `unitType` contains its price. */
  canUnlockHouseForm(row: HouseFormRow, buildingLevel: number, unlockedFormIds: readonly number[]): boolean {
    if (!row.unitType || unlockedFormIds.includes(row.id)) return false;
    const level = serviceOf('LevelService').getReachedLevel();
    return buildingLevel >= row.unlockLv && level >= row.unlockDungeon && canAfford(row.unitType);
  }
  /** All camps, without the house. */
  get castleUpInfo(): BuildingInfo[] {
    return this.castleInfo.filter((info) => info.id !== HOUSE);
  }
  /** Returns the level of a career's training camp, which is the level of all its heroes. */
  getHeroLvByJob(career: number): number {
    return campLevel(getUserGenData(), career);
  }

  // ---- Strength of heroes.

  getHeroStrength(hero: UserHeroMaterial) {
    const { gId, inCurrBattle: inTeam } = hero;
    // Previews of a hero with other stars are separate objects with its ID.
    const isPreview = serviceOf('HeroService').getHeroInfoById(gId) !== hero;
    const calculateStrength =
      isPreview && inTeam ? this.createPreviewCalculator(hero) : this._getStrengthCalculator();
    return calculateStrength({ row: hero.basicCfg, stars: hero.getCurStarSetting(), inTeam });
  }
  /** Creates a calculator for the team with this preview, whose stars also strengthen the other heroes. */
  private createPreviewCalculator({ gId, starCur }: UserHeroMaterial) {
    const playerData = getUserGenData();
    const getOwnedStars = createStarGetter(playerData);
    return createStrengthCalculator(playerData, (id) => (id === gId ? starCur : getOwnedStars(id)));
  }
  getHeroHp(hero: UserHeroMaterial): number {
    return this.getHeroStrength(hero).hp;
  }
  getHeroAtk(hero: UserHeroMaterial): number {
    return this.getHeroStrength(hero).atk;
  }

  // ---- Forms and skills of the house.

  /** Returns the descriptions of the forms that have a skill. */
  getCampSkillEffect(skill: number): string {
    const descriptions = CastleData.getFormsWithSkill(skill).map(({ des }) => des);
    return [...new Set(descriptions)].filter(Boolean).join('、');
  }
  /** Returns the form of the house that has a skill. */
  getCampSkillEffect2CampId(skill: number): number {
    return CastleData.getFormsWithSkill(skill)[0]?.id ?? DEFAULT_FORM_ID;
  }
  /** Returns the rows that unlock skills of the house. */
  private getSkillRows(): BuildingUnlockRow[] {
    return CastleData.getUnitUnlockCfgList(HOUSE).filter((row) => row.unlockSkill);
  }
  /** Returns whether the house has learnt a skill. Skills of a form for sale also require this form. */
  isSkillUnlocked({ unlockSkill, unlockLv }: BuildingUnlockRow): boolean {
    const { campLevel = 1, unlockTypeList = [] } = this.getStoredCamp(HOUSE);
    const requiredForm = CastleData.findRequiredForm(unlockSkill);
    return campLevel >= unlockLv && (requiredForm === null || unlockTypeList.includes(requiredForm));
  }
  /** Returns whether a skill of the house is unlocked, and the player can pay for its next level. */
  getCampSkillIsLevelUp(rowId: number): boolean {
    if (!this.getSkillRows().some((row) => row.id === rowId && this.isSkillUnlocked(row))) return false;
    const level = this.getStoredCamp(HOUSE).skillInfoMap?.[rowId] ?? 1;
    return level < this.skillMaxLv && canAfford(CastleData.getBaseSkillLevelCfg(level)?.levelCost);
  }
  /**
   * Returns whether a camp has reached a level. Conditions have the form "camp:level". All heroes of a career have the
   * level of their camp.
   */
  checkCondEnough(condition: string): boolean {
    const [camp, level] = condition.split(':').map(Number);
    // `!(…)` is also true for NaN.
    return !(level > 0) || this.getHeroLvByJob(camp) >= level;
  }
  /** Formats a condition such as "camp:level" for the player. */
  getCondTip(condition: string): string {
    const [camp, level] = condition.split(':').map(Number);
    return `${this.castleNameMap[camp] ?? ''}${level}级解锁`;
  }

  // ---- Requests.

  /**
   * Upgrades a building by one level, or with `oneKeyFlag` by as many as the player can pay. The server calculates that
   * number, so only a single upgrade is shown before its response.
   */
  levelUp(building: number, oneKeyFlag: number, callback: ResultCallback = null): void {
    const onReply = createSuccessHandler('CampUpgrade error', callback);
    if (oneKeyFlag) {
      net.CampUpgrade(building, oneKeyFlag, onReply);
      return;
    }
    const { lv: level, costGold, costExp } = this.findBuildingInfo(building)!;
    const cost = [costGold, costExp].flatMap((item) => item?.bonusToString() ?? []).join('#');
    const upgradedCamp = { ...this.getStoredCamp(building), campLevel: level + 1 };
    net.CampUpgrade(
      building,
      /* oneKeyFlag */ 0,
      withOptimisticValue(Camps.byId(building), upgradedCamp, withOptimisticPayment(cost, onReply)),
    );
  }
  /** Buys a form of the house, which has its own image and skill. */
  unlockCamp(rowId: number, callback: ResultCallback = null): void {
    net.CampTypeUnlock(rowId, createSuccessHandler('CampTypeUnlock error', callback));
  }
  levelUpSkill(rowId: number, callback: ResultCallback = null): void {
    const { skillInfoMap, ...storedCamp } = this.getStoredCamp(HOUSE);
    const level = skillInfoMap?.[rowId] ?? 1;
    const cost = CastleData.getBaseSkillLevelCfg(level)?.levelCost ?? '';
    const onReply = withOptimisticPayment(cost, createSuccessHandler('CampSkillLevelUp error', callback));
    const upgradedCamp = { ...storedCamp, skillInfoMap: { ...skillInfoMap, [rowId]: level + 1 } };
    net.CampSkillLevelUp(rowId, withOptimisticValue(Camps.byId(HOUSE), upgradedCamp, onReply));
  }
  /** Selects one of the purchased forms. */
  changeCamp(building: number, rowId: number, callback: ResultCallback = null): void {
    net.CampTypeChange(building, rowId, createSuccessHandler('CampTypeChange error', callback));
  }
  CampSkillUnlock(rowId: number, callback: ResultCallback = null): void {
    net.CampSkillUnlock(rowId, createSuccessHandler('CampSkillUnlock error', callback));
  }

  // All below is unused so far, meant for screens that show all buildings, or the bonuses of one.
  get castleMapInfo(): Record<number, BuildingInfo> {
    return Object.fromEntries(this.castleInfo.map((info) => [info.id, info]));
  }
  /** Returns the bonus to the hit points of a career, in basis points. */
  getHpExtraAddRatio(building: number): number {
    return getCareerBonuses(getUserGenData(), building)[Attr.hpPercent] ?? 0;
  }
  /** Returns the bonus to the attack of a career, in basis points. */
  getAtkExtraAddRatio(building: number): number {
    return getCareerBonuses(getUserGenData(), building)[Attr.atkPercent] ?? 0;
  }
  /** Returns the hit points of a unit at a level of its building. */
  calculateHpMap(unit: UnitRow, building: number, level: number): number {
    return unit.hp + (getLevelGrowth(building, level)?.hp ?? 0);
  }
  /** Returns the attack of a unit at a level of its building. */
  calculateAtkMap(unit: UnitRow, building: number, level: number): number {
    return unit.atk + (getLevelGrowth(building, level)?.atk ?? 0);
  }
  getCastleTypes(): number[] {
    return this.castleTypes;
  }
  getConditionValue(building: number): number {
    return this.getHeroLvByJob(building);
  }
}
