import { BonusItem } from '../../../base/bonus';
import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import type { CellType, FeatureId } from '../../../base/ids';
import {
  AdventureData,
  type House,
  OutpostRequirement,
  SeatOp,
  VentureType,
} from '../../../data/adventureData';
import { Outposts } from '../../../data/cells';
import { type OutputPart, outputParts, outputRate } from '../../../data/economy';
import { ModuleId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import { splitList } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { showPlainTip } from '../../utils/tips';
import {
  canAfford,
  FeatureService,
  onDone,
  onReward,
  onSuccess,
  payOptimistically,
  type ResultCallback,
  type RewardCallback,
  setOptimistically,
} from '../featureService';
import type { HeroService } from '../hero/heroService';
import type { UserHeroMaterial } from '../hero/userHeroMaterial';
import { isModuleOpen } from '../moduleOpenService';

export const SEAT_MAX = 3;
const SEATS = Array.from({ length: SEAT_MAX }, (_, seat) => seat);

/** Outposts that gather things while the player is away. Heroes make them faster. */
export class AdventureService extends FeatureService {
  declare readonly fires: FeatureService['fires'] & { VENTURE_INFO_CHANGE: null };

  override getModuleId(): FeatureId {
    return ModuleId.Adventure;
  }
  override getGenDataType(): CellType {
    return Outposts.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('PrivilegeCardService').on('MONTHLY_CARD_INFO_INIT', this.onCellChanged, this);
  }
  protected override onCellChanged(): void {
    this.fire('VENTURE_INFO_CHANGE');
  }
  private get heroes(): HeroService {
    return serviceOf('HeroService');
  }
  private get mainLevel(): number {
    return serviceOf('LevelService').getCurrLevel();
  }

  getVentureHouseInfo(id: number): House | null {
    const info = this.read(Outposts.at(id));
    return info ? AdventureData.instance.buildVenture(info) : AdventureData.instance.getVentureHouseInfo(id);
  }
  get ventureHouseList(): House[] {
    return AdventureData.instance.adventureCfgs
      .flatMap(({ id }) => this.getVentureHouseInfo(id) ?? [])
      .sort((a, b) => a.adventureId - b.adventureId);
  }
  ventureIsOpen(id: number, showTip = false): boolean {
    const house = this.getVentureHouseInfo(id);
    return house !== null && isModuleOpen(house.basicCfg.functionOpenID, showTip);
  }

  /** The level of the campaign that opens a seat. */
  private seatLevel(id: number, seat: number): number {
    const condition = splitList(this.getVentureHouseInfo(id)?.basicCfg.appointCondition)[seat];
    return condition === undefined ? Number.POSITIVE_INFINITY : Number(condition.split(':')[1]);
  }
  houseHeroSeatIsUnlock(id: number, seat: number): boolean {
    return this.mainLevel >= this.seatLevel(id, seat);
  }
  houseHeroSeatUnlockLevelName(id: number, seat: number): string {
    return LevelData.getInfoById(this.seatLevel(id, seat))?.name ?? '';
  }
  private heroAt(id: number, seat: number): UserHeroMaterial | null {
    const gId = this.getVentureHouseInfo(id)?.sendTaskHero[seat + 1];
    return gId ? this.heroes.getHeroInfoById(gId) : null;
  }
  getHouseHeroSeatInfo(id: number): { hero: UserHeroMaterial | null; unlock: boolean }[] {
    return SEATS.map((seat) => ({
      hero: this.heroAt(id, seat),
      unlock: this.houseHeroSeatIsUnlock(id, seat),
    }));
  }
  getHouseHeros(id: number): UserHeroMaterial[] {
    return SEATS.flatMap((seat) => this.heroAt(id, seat) ?? []);
  }
  /** The seat for a new hero: a free one, else that of the weakest hero if the new one is stronger. */
  getHouseHeroSeatIndex(id: number, power = 0): number {
    const seats = this.getHouseHeroSeatInfo(id).map((seat, index) => ({ ...seat, index }));
    const open = seats.filter(({ unlock }) => unlock);
    const free = open.find(({ hero }) => !hero);
    if (free) return free.index;
    const [weakest] = open.sort((a, b) => a.hero!.power - b.hero!.power);
    return weakest && power > weakest.hero!.power ? weakest.index : -1;
  }
  /** The numbers of all heroes that are at an outpost. */
  get dispatchedHeroIds(): number[] {
    return this.ventureHouseList.flatMap(({ sendTaskHero }) => Object.values(sendTaskHero).filter(Boolean));
  }
  getIdleHeroList(career: number): UserHeroMaterial[] {
    const out = this.dispatchedHeroIds;
    return this.heroes.getOwnedHeroByCareer(career, false).filter(({ gId }) => !out.includes(gId));
  }
  getHouseHeroPower(id: number): number {
    return this.getHouseHeros(id).reduce((sum, { power }) => sum + power, 0);
  }

  getHouseOutputModeList(id: number): OutputPart[] {
    const house = this.getVentureHouseInfo(id);
    if (!house) return [];
    return outputParts(getUserGenData(), house, this.getHouseHeroPower(id), DateUtil.getServerTimeInMs());
  }
  getHouseMinuteResOutput(id: number): number {
    return outputRate(this.getHouseOutputModeList(id), this.getVentureHouseInfo(id)?.basicCfg.gapTime ?? 1);
  }
  /** For how many ms the outpost has worked since its things were fetched. */
  getHouseResStorageDuration(id: number): number {
    const house = this.getVentureHouseInfo(id);
    if (!house || house.lastTakeRewardTime === -1) return 0;
    const passed = DateUtil.getServerTimeInMs() - house.lastTakeRewardTime;
    return Math.min(Math.max(0, passed), house.basicCfg.maxTime * MINUTE_MS);
  }
  checkHouseResStorageIsMax(id: number): boolean {
    const house = this.getVentureHouseInfo(id);
    return house !== null && this.getHouseResStorageDuration(id) >= house.basicCfg.maxTime * MINUTE_MS;
  }

  checkHouseLevelIsMax(id: number): boolean {
    return this.getVentureHouseInfo(id)?.adventureLevel === AdventureData.instance.getVentureMaxLevel(id);
  }
  /** Whether the outpost can be raised. With `showTips` the player is told what is missing. */
  checkVentrueUpgrade(id: number, showTips = false): boolean {
    const level = this.getVentureHouseInfo(id)?.adventureLevel ?? 0;
    const row = AdventureData.instance.getVentureLvCfg(id, level);
    if (level < 1 || !row?.cost || this.checkHouseLevelIsMax(id)) return false;
    const missing = canAfford(row.cost)
      ? splitList(row.condition).flatMap((condition) => this.unmetCondition(condition) ?? [])[0]
      : '升级材料数量不足';
    if (missing !== undefined && showTips) showPlainTip(missing);
    return missing === undefined;
  }
  private unmetCondition(condition: string): string | null {
    const [kind, value] = condition.split(':').map(Number);
    if (
      kind === OutpostRequirement.playerLevel &&
      (serviceOf('UserDataService').userInfoData?.level ?? 0) < value
    )
      return `需要角色等级达到${value}级`;
    if (kind === OutpostRequirement.mainLevel && this.mainLevel < value)
      return `需要通关关卡${LevelData.getInfoById(value)?.name ?? value}`;
    const sawmill = this.getVentureHouseInfo(VentureType.FMC)?.adventureLevel ?? 0;
    return kind === OutpostRequirement.sawmill && sawmill < value ? `需要伐木场等级达到${value}级` : null;
  }

  private hasOpenOutpost(check: (id: number) => boolean): boolean {
    return this.ventureHouseList.some(
      ({ adventureId }) => this.ventureIsOpen(adventureId) && check(adventureId),
    );
  }
  get haveVentureHeroSeat(): boolean {
    return this.hasOpenOutpost((id) =>
      this.getHouseHeroSeatInfo(id).some(({ hero, unlock }) => unlock && !hero),
    );
  }
  get haveVentureFullRes(): boolean {
    return this.hasOpenOutpost((id) => this.checkHouseResStorageIsMax(id));
  }
  get haveNeedUpgradeVenture(): boolean {
    return this.hasOpenOutpost((id) => this.checkVentrueUpgrade(id));
  }

  /** Sends a hero to a seat or calls it back, unless that has happened already, as after a second tap. */
  heroSetting(kind: number, id: number, gId: number, seat: number): void {
    const house = this.read(Outposts.at(id));
    const isDone =
      kind === SeatOp.send ? this.dispatchedHeroIds.includes(gId) : this.heroAt(id, seat)?.gId !== gId;
    if (!house || isDone) return;
    const { [seat + 1]: _left, ...others } = house.sendTaskHero;
    const sendTaskHero = kind === SeatOp.send ? { ...others, [seat + 1]: gId } : others;
    const done = setOptimistically(
      Outposts.at(id),
      { ...house, sendTaskHero },
      onSuccess('AdventureSendHero error'),
    );
    ProtoSendHelper.instance.AdventureSendHero(kind, gId, id, seat + 1, done);
  }
  /** Calls all heroes of an outpost back, then sends the strongest free ones of this career. */
  oneKeySettingVentureHero(id: number, career: number): void {
    for (const seat of SEATS) {
      const hero = this.heroAt(id, seat);
      if (hero) this.heroSetting(SeatOp.callBack, id, hero.gId, seat);
    }
    for (const seat of SEATS) {
      const [strongest] = this.getIdleHeroList(career);
      if (strongest && this.houseHeroSeatIsUnlock(id, seat))
        this.heroSetting(SeatOp.send, id, strongest.gId, seat);
    }
  }
  oneKeySettingAllVentureHero(): void {
    ProtoSendHelper.instance.AdventureAutoSendHero(onSuccess('AdventureAutoSendHero error'));
  }
  getReward(id: number, callback: RewardCallback = null): void {
    if (!this.ventureIsOpen(id, true)) return;
    ProtoSendHelper.instance.AdventureTakeReward(
      id,
      onReward('AdventureTakeReward error', (reward) => callback?.(0, reward)),
    );
  }
  reqAdventureLevelUp(id: number, callback: ResultCallback = null): void {
    const house = this.read(Outposts.at(id));
    if (!house) return;
    const { adventureLevel } = house;
    const cost = AdventureData.instance.getVentureLvCfg(id, adventureLevel)?.cost ?? '';
    const done = payOptimistically(cost, onDone('AdventureLevelUp error', callback));
    ProtoSendHelper.instance.AdventureLevelUp(
      id,
      setOptimistically(Outposts.at(id), { ...house, adventureLevel: adventureLevel + 1 }, done),
    );
  }

  // Unused so far: for screens that ask where a hero sits, and what an outpost makes.
  getHeroInHouseIndex(id: number, gId: number): number {
    return SEATS.findIndex((seat) => this.heroAt(id, seat)?.gId === gId);
  }
  /** What the outpost makes. */
  getHouseOutputResInfo(id: number): { name: string; icon: string } | null {
    const cost = AdventureData.instance.getAdventureCfg(id)?.itemID;
    const row = cost && BonusItem.parseFromString(cost)?.material?.defineData;
    return row ? { name: row.name, icon: row.icon } : null;
  }
}
