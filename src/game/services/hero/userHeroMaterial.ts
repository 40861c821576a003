import { BonusItem } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { getDispatchIntervalMs } from '../../../data/economy';
import { HeroData } from '../../../data/heroData';
import { toGoldCost } from '../../../data/items';
import { Attr, type Prop } from '../../../data/props';
import type { HeroItemRow, HeroRow, HeroStarsRow } from '../../../data/rows';
import { getCampStrength, getStarBonuses, HERO_TARGET, TEAM_TARGET } from '../../../data/strength';
import { rowsOf } from '../../../data/tables';
import { GenGameMaterialBase, UserUniqueMaterial } from '../../../projectCore/services/materials';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import type { AttrMap } from '../../utils/formulaRoleUtils';
import { canAfford } from '../featureService';

/** Definition of a hero. Heroes are materials, like items and gold, so that rewards can contain them. */
export class HeroMaterial extends GenGameMaterialBase<HeroItemRow> {
  basicCfg: HeroRow | undefined;
}
/** Value of an attribute: its ID in `Attr`, and its value. */
export interface HeroPropValue {
  propId: number;
  propValue: number;
}
/** Stored state of a hero. */
interface StoredHero {
  mId: number;
  heroStar?: number;
  heroPiece?: number;
  force?: number;
}
/** A hero of the player, or one created for display. */
export class UserHeroMaterial extends UserUniqueMaterial<HeroMaterial> {
  /** Number of stars. */
  starCur = 1;
  quality = 1;
  /** Number of owned pieces, which are spent on stars. */
  heroPiece = 0;
  /** Power of another player's hero, as calculated by the server. `power` is that of the player's own heroes. */
  force = 0;
  /** Attributes of another player's hero, as sent by the server. */
  propValue: HeroPropValue[] = [];
  /** Always 0, because stars only increase the percentages. Read by `FormulaRoleUtils`. */
  readonly hpStar = 0;
  readonly atkStar = 0;
  private _level = 0;
  private _starSetting: HeroStarsRow | undefined;

  override fromData({ heroStar, heroPiece, force }: StoredHero): void {
    this.heroPiece = heroPiece ?? 0;
    this.force = force ?? 0;
    this.setStar(heroStar ?? 1);
  }
  /** Sets the stars and the quality, by default the one of the hero's table row. */
  setStar(star: number, quality = this.basicCfg?.heroQuality ?? 1): this {
    this.starCur = star;
    this.quality = quality;
    this._starSetting = HeroData.getStarSetting(this.career, star, quality);
    return this;
  }
  setQuality(quality: number): this {
    return this.setStar(this.starCur, quality);
  }
  setLevel(level: number): this {
    this._level = level;
    return this;
  }

  get basicCfg(): HeroRow | undefined {
    return this.material.basicCfg;
  }
  get career(): number {
    return this.basicCfg?.heroType ?? 1;
  }
  /** Same as `career`, for code that treats heroes like roles in a battle. */
  get job(): number {
    return this.career;
  }
  get heroID(): number {
    return this.material.defineData.heroID;
  }
  get avatarPath(): string {
    return this.basicCfg?.avatarPath ?? '';
  }
  get isSpecial(): boolean {
    return Boolean(this.basicCfg?.specialHero);
  }
  getCurStarSetting(): HeroStarsRow | undefined {
    return this._starSetting;
  }

  /** Pieces ("cards" in the table) and gold for the next star. Null at the highest star. */
  get upgradeCondition() {
    if (this.starCur >= HeroData.getHeroMaxStarNum(this.quality)) return null;
    const cost = HeroData.getUpgradeStarCfg(this.quality, this.starCur);
    if (!cost) return null;
    const { cardCost: needPiece, goldCost: currencyCost } = cost;
    return { heroPiece: this.heroPiece, needPiece, currencyCost, materialId: this.materialId };
  }
  /** True if the player has enough pieces for the next star. */
  get canUpgrade(): boolean {
    const condition = this.upgradeCondition;
    return condition !== null && condition.heroPiece >= condition.needPiece;
  }

  /** True if the player has the pieces and the gold to upgrade the hero by a star. */
  get canAffordStar(): boolean {
    return this.canUpgrade && canAfford(toGoldCost(this.upgradeCondition!.currencyCost));
  }

  /** Level of the hero's camp, unless `setLevel` has set another one. */
  get level(): number {
    return this._level > 0 ? this._level : castleService().getHeroLvByJob(this.career);
  }
  /** Returns the highest level that the hero's stars allow. */
  getCurMaxLevel(): number {
    return this._starSetting?.heroLvMax ?? 1;
  }

  get hp(): number {
    return castleService().getHeroHp(this);
  }
  get atk(): number {
    return castleService().getHeroAtk(this);
  }
  get attrMap(): AttrMap {
    return castleService().getHeroStrength(this).attrs;
  }
  get power(): number {
    return castleService().getHeroStrength(this).power;
  }
  /** Seconds between the soldiers that the hero sends into a battle. */
  get dispatchTime(): string {
    const ms = getDispatchIntervalMs(
      getUserGenData(),
      this.basicCfg?.dispatchTime ?? 0,
      DateUtil.getServerTimeInMs(),
    );
    return (ms / 1000).toFixed(1);
  }

  /** True if the hero is in any team. */
  get inBattle(): boolean {
    return heroService().upHeroGidList.includes(this.gId);
  }
  /** True if the hero is in the team that is edited. */
  get inCurrBattle(): boolean {
    return heroService().upCurrHeroGidList.includes(this.gId);
  }
  /** True if the hero works at an outpost. */
  get inVenture(): boolean {
    return serviceOf('AdventureService').dispatchedHeroIds.includes(this.gId);
  }

  // All below is unused so far, meant for screens with more details of a hero, such as the sources of its strength.
  get hpCastle(): number {
    return getCampStrength(getUserGenData(), this.career).hp;
  }
  /** Attack of the training camp. */
  get atkCastle(): number {
    return getCampStrength(getUserGenData(), this.career).atk;
  }
  /** Bonus to the hit points from the stars of the team, in basis points. */
  get hpSkill(): number {
    return this.inCurrBattle ? (heroService().starTeamAttrMap[Attr.hpPercent] ?? 0) : 0;
  }
  /** Bonus to the attack from the stars of the team, in basis points. */
  get atkSkill(): number {
    return this.inCurrBattle ? (heroService().starTeamAttrMap[Attr.atkPercent] ?? 0) : 0;
  }
  get starAttrArr(): Required<Prop>[] {
    return getStarBonuses(this.basicCfg, this.starCur);
  }
  /** Bonuses of the stars for the whole team. */
  get starAttrTeamArr(): Required<Prop>[] {
    return this.starAttrArr.filter(({ targetType }) => targetType === TEAM_TARGET);
  }
  // Always 0, because handbook bonuses apply to all heroes: see `handbookTeamAttrMap`.
  readonly hpHandbook = 0;
  readonly atkHandbook = 0;
  get head(): string {
    return this.material.defineData.icon;
  }
  /** Returns the maximum level at the next quality. */
  getNextMaxLevel(): number {
    const nextRow = HeroData.getStarUpAttrCfgByQuality(this.quality + 1, this.career);
    return nextRow?.heroLvMax ?? rowsOf('heroAttributeStrengthenSetting').length;
  }
  /** Bonuses of the stars for the hero itself. */
  get starAttrNoumenonArr(): Required<Prop>[] {
    return this.starAttrArr.filter(({ targetType }) => targetType === HERO_TARGET);
  }
  /** True if a hero of the same kind is in the team that is edited. */
  get sameInCurrBattle(): boolean {
    return Boolean(heroService().getFormationHeroByHeroId(this.heroID));
  }
  toBonusItem(): BonusItem {
    return BonusItem.parseFromTypeIdCount(this.materialType, this.materialId, 1);
  }
  get starMaxLevel(): number {
    return this.getCurMaxLevel();
  }
  get isMaxLevel(): boolean {
    return this.level >= this.getCurMaxLevel();
  }
}

const heroService = () => serviceOf('HeroService');
const castleService = () => serviceOf('CastleService');
