import { BonusItem } from '../../../base/bonus';
import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import {
  AdventureData,
  DispatchOperation,
  type House,
  OutpostRequirement,
  VentureType,
} from '../../../data/adventureData';
import { getOutputBreakdown, getOutputRate, type OutputContribution } from '../../../data/economy';
import { FeatureId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import { Outposts } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { getMaterialService } from '../../utils/materials';
import { showPlainToast } from '../../utils/toasts';
import {
  canAfford,
  createReplyHandler,
  createRewardHandler,
  createSuccessHandler,
  FeatureService,
  type ResultCallback,
  type RewardCallback,
  withOptimisticPayment,
  withOptimisticValue,
} from '../featureService';
import type { HeroService } from '../hero/heroService';
import type { UserHeroMaterial } from '../hero/userHeroMaterial';

/** Number of heroes that can work at an outpost. */
export const SEAT_MAX = 3;
const HERO_SLOTS = Array.from({ length: SEAT_MAX }, (_, slot) => slot);

/**
 * Manages the outposts, which produce resources while the player is away. Heroes in their slots increase the output.
 * Many names call an outpost an adventure, a venture or a house.
 */
export class AdventureService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { VENTURE_INFO_CHANGE: null };

  override getModuleId(): FeatureId {
    return FeatureId.Adventure;
  }
  override getGenDataType(): StoredValueType {
    return Outposts.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('PrivilegeCardService').on('MONTHLY_CARD_INFO_INIT', this.onStoredValueChanged, this);
  }
  protected override onStoredValueChanged(): void {
    this.fire('VENTURE_INFO_CHANGE');
  }
  private get heroService(): HeroService {
    return serviceOf('HeroService');
  }
  private get mainLevel(): number {
    return serviceOf('LevelService').getReachedLevel();
  }

  /** Returns an outpost, in its initial state if the player hasn't built it. */
  getVentureHouseInfo(outpostId: number): House | null {
    const info = this.read(Outposts.byId(outpostId));
    return info
      ? AdventureData.instance.buildVenture(info)
      : AdventureData.instance.getVentureHouseInfo(outpostId);
  }
  /** All outposts. */
  get ventureHouseList(): House[] {
    return AdventureData.instance.adventureCfgs
      .map(({ id }) => this.getVentureHouseInfo(id))
      .filter((outpost) => outpost !== null)
      .sort((a, b) => a.adventureId - b.adventureId);
  }
  /** Returns whether an outpost is unlocked. `showTip` tells the player how to unlock it. */
  ventureIsOpen(outpostId: number, showTip = false): boolean {
    const outpost = this.getVentureHouseInfo(outpostId);
    return (
      outpost !== null &&
      serviceOf('ModuleOpenService').tryModuleOpen(outpost.basicCfg.functionOpenID, showTip)
    );
  }

  /** Returns the campaign level that unlocks a slot, or infinity if none does. */
  private getUnlockLevel(outpostId: number, slot: number): number {
    // One condition per slot: "1:20" requires level 20.
    const condition = splitList(this.getVentureHouseInfo(outpostId)?.basicCfg.appointCondition)[slot];
    return condition === undefined ? Number.POSITIVE_INFINITY : Number(condition.split(':')[1]);
  }
  houseHeroSeatIsUnlock(outpostId: number, slot: number): boolean {
    return this.mainLevel >= this.getUnlockLevel(outpostId, slot);
  }
  /** Returns the name of the level that unlocks a slot, or an empty text if none does. */
  houseHeroSeatUnlockLevelName(outpostId: number, slot: number): string {
    return LevelData.getInfoById(this.getUnlockLevel(outpostId, slot))?.name ?? '';
  }
  private findHero(outpostId: number, slot: number): UserHeroMaterial | null {
    // The stored slots start at 1.
    const gId = this.getVentureHouseInfo(outpostId)?.sendTaskHero[slot + 1];
    return gId ? this.heroService.getHeroInfoById(gId) : null;
  }
  getHouseHeroSeatInfo(outpostId: number): { hero: UserHeroMaterial | null; unlock: boolean }[] {
    return HERO_SLOTS.map((slot) => ({
      hero: this.findHero(outpostId, slot),
      unlock: this.houseHeroSeatIsUnlock(outpostId, slot),
    }));
  }
  getOutpostHeroes(outpostId: number): UserHeroMaterial[] {
    return HERO_SLOTS.map((slot) => this.findHero(outpostId, slot)).filter((hero) => hero !== null);
  }
  /**
   * Returns the slot for a new hero: a free one, or that of the weakest hero if the new one is stronger. Returns -1 if
   * there is none.
   */
  getHouseHeroSeatIndex(outpostId: number, power = 0): number {
    const slots = this.getHouseHeroSeatInfo(outpostId).map((slot, index) => ({ ...slot, index }));
    const unlockedSlots = slots.filter(({ unlock }) => unlock);
    const emptySlot = unlockedSlots.find(({ hero }) => !hero);
    if (emptySlot) return emptySlot.index;
    const [weakestSlot] = unlockedSlots.sort((a, b) => a.hero!.power - b.hero!.power);
    return weakestSlot && power > weakestSlot.hero!.power ? weakestSlot.index : -1;
  }
  /** IDs of all heroes at outposts. */
  get dispatchedHeroIds(): number[] {
    return this.ventureHouseList.flatMap(({ sendTaskHero }) => Object.values(sendTaskHero).filter(Boolean));
  }
  getIdleHeroList(career: number): UserHeroMaterial[] {
    const dispatchedIds = this.dispatchedHeroIds;
    return this.heroService
      .getOwnedHeroByCareer(career, /* excludesTeam */ false)
      .filter(({ gId }) => !dispatchedIds.includes(gId));
  }
  getHouseHeroPower(outpostId: number): number {
    return this.getOutpostHeroes(outpostId).reduce((sum, { power }) => sum + power, 0);
  }

  /** Returns the sources of an outpost's output, such as its level and its heroes. */
  getHouseOutputModeList(outpostId: number): OutputContribution[] {
    const outpost = this.getVentureHouseInfo(outpostId);
    if (!outpost) return [];
    return getOutputBreakdown(
      getUserGenData(),
      outpost,
      this.getHouseHeroPower(outpostId),
      DateUtil.getServerTimeInMs(),
    );
  }
  /** Returns the output per minute. */
  getHouseMinuteResOutput(outpostId: number): number {
    return getOutputRate(
      this.getHouseOutputModeList(outpostId),
      this.getVentureHouseInfo(outpostId)?.basicCfg.gapTime ?? 1,
    );
  }
  /** Returns the production time in ms since the last collection, up to the outpost's limit. */
  getHouseResStorageDuration(outpostId: number): number {
    const outpost = this.getVentureHouseInfo(outpostId);
    // -1: the outpost hasn't been built.
    if (!outpost || outpost.lastTakeRewardTime === -1) return 0;
    const elapsedMs = DateUtil.getServerTimeInMs() - outpost.lastTakeRewardTime;
    return Math.min(Math.max(0, elapsedMs), outpost.basicCfg.maxTime * MINUTE_MS);
  }
  /** Returns whether the storage of an outpost is full. */
  checkHouseResStorageIsMax(outpostId: number): boolean {
    const outpost = this.getVentureHouseInfo(outpostId);
    return (
      outpost !== null && this.getHouseResStorageDuration(outpostId) >= outpost.basicCfg.maxTime * MINUTE_MS
    );
  }

  checkHouseLevelIsMax(outpostId: number): boolean {
    return (
      this.getVentureHouseInfo(outpostId)?.adventureLevel ===
      AdventureData.instance.getVentureMaxLevel(outpostId)
    );
  }
  /** Returns whether the outpost can be upgraded. With `showTips`, it also shows what is missing. */
  checkVentrueUpgrade(outpostId: number, showTips = false): boolean {
    const level = this.getVentureHouseInfo(outpostId)?.adventureLevel ?? 0;
    const row = AdventureData.instance.getVentureLvCfg(outpostId, level);
    if (level < 1 || !row?.cost || this.checkHouseLevelIsMax(outpostId)) return false;
    const obstacle = canAfford(row.cost) ? this.findUnmetCondition(row.condition) : '升级材料数量不足';
    if (obstacle !== null && showTips) showPlainToast(obstacle);
    return obstacle === null;
  }
  /** Describes the first unmet condition of "requirement:value#requirement:value". Returns null if all are met. */
  private findUnmetCondition(conditions: string): string | null {
    const playerLevel = serviceOf('UserDataService').userInfoData?.level ?? 0;
    const sawmillLevel = this.getVentureHouseInfo(VentureType.FMC)?.adventureLevel ?? 0;
    for (const condition of splitList(conditions)) {
      const [kind, value] = condition.split(':').map(Number);
      if (kind === OutpostRequirement.playerLevel && playerLevel < value) return `需要角色等级达到${value}级`;
      if (kind === OutpostRequirement.campaignLevel && this.mainLevel < value)
        return `需要通关关卡${LevelData.getInfoById(value)?.name ?? value}`;
      if (kind === OutpostRequirement.sawmill && sawmillLevel < value) return `需要伐木场等级达到${value}级`;
    }
    return null;
  }

  private hasOpenOutpost(check: (outpostId: number) => boolean): boolean {
    return this.ventureHouseList.some(
      ({ adventureId }) => this.ventureIsOpen(adventureId) && check(adventureId),
    );
  }
  /** True if any outpost has a free slot. */
  get haveVentureHeroSeat(): boolean {
    return this.hasOpenOutpost((outpostId) =>
      this.getHouseHeroSeatInfo(outpostId).some(({ hero, unlock }) => unlock && !hero),
    );
  }
  /** True if any outpost has stopped because its storage is full. */
  get haveVentureFullRes(): boolean {
    return this.hasOpenOutpost((outpostId) => this.checkHouseResStorageIsMax(outpostId));
  }
  /** True if any outpost can be upgraded. */
  get haveNeedUpgradeVenture(): boolean {
    return this.hasOpenOutpost((outpostId) => this.checkVentrueUpgrade(outpostId));
  }

  /** Sends a hero to a slot, or calls it back. Does nothing if that was already done, for example by a repeated tap. */
  heroSetting(kind: number, outpostId: number, gId: number, slot: number): void {
    const outpost = this.read(Outposts.byId(outpostId));
    const isSending = kind === DispatchOperation.send;
    const isDone = isSending
      ? this.dispatchedHeroIds.includes(gId)
      : this.findHero(outpostId, slot)?.gId !== gId;
    if (!outpost || isDone) return;
    // The stored slots start at 1.
    const storedSlot = slot + 1;
    const sendTaskHero: Record<number, number> = { ...outpost.sendTaskHero };
    if (isSending) sendTaskHero[storedSlot] = gId;
    else delete sendTaskHero[storedSlot];
    const onReply = withOptimisticValue(
      Outposts.byId(outpostId),
      { ...outpost, sendTaskHero },
      createReplyHandler('AdventureSendHero error'),
    );
    ProtoSendHelper.instance.AdventureSendHero(kind, gId, outpostId, storedSlot, onReply);
  }
  /**
   * Calls back all heroes of an outpost, then sends the strongest ones of this career. Does nothing if none of them is
   * idle.
   */
  oneKeySettingVentureHero(outpostId: number, career: number): void {
    if (this.getIdleHeroList(career).length === 0) return;
    for (const slot of HERO_SLOTS) {
      const hero = this.findHero(outpostId, slot);
      if (hero) this.heroSetting(DispatchOperation.recall, outpostId, hero.gId, slot);
    }
    for (const slot of HERO_SLOTS) {
      const [strongestHero] = this.getIdleHeroList(career);
      if (strongestHero && this.houseHeroSeatIsUnlock(outpostId, slot))
        this.heroSetting(DispatchOperation.send, outpostId, strongestHero.gId, slot);
    }
  }
  oneKeySettingAllVentureHero(): void {
    ProtoSendHelper.instance.AdventureAutoSendHero(createReplyHandler('AdventureAutoSendHero error'));
  }
  /** Claims the resources that an outpost has produced. */
  getReward(outpostId: number, callback: RewardCallback = null): void {
    if (!this.ventureIsOpen(outpostId, /* showTip */ true)) return;
    ProtoSendHelper.instance.AdventureTakeReward(
      outpostId,
      createRewardHandler('AdventureTakeReward error', callback),
    );
  }
  /** Upgrades an outpost, and shows its new level without waiting for the server. */
  reqAdventureLevelUp(outpostId: number, callback: ResultCallback = null): void {
    const outpost = this.read(Outposts.byId(outpostId));
    if (!outpost) return;
    const { adventureLevel } = outpost;
    const cost = AdventureData.instance.getVentureLvCfg(outpostId, adventureLevel)?.cost ?? '';
    const onReply = withOptimisticPayment(cost, createSuccessHandler('reqAdventureLevelUp error', callback));
    ProtoSendHelper.instance.AdventureLevelUp(
      outpostId,
      withOptimisticValue(
        Outposts.byId(outpostId),
        { ...outpost, adventureLevel: adventureLevel + 1 },
        onReply,
      ),
    );
  }

  // All below is unused so far, meant for screens that show the slot of a hero, and the product of an outpost.
  getHeroInHouseIndex(outpostId: number, gId: number): number {
    return HERO_SLOTS.findIndex((slot) => this.findHero(outpostId, slot)?.gId === gId);
  }
  /** Returns the name and icon of the item that the outpost produces. */
  getHouseOutputResInfo(outpostId: number): { name: string; icon: string } | null {
    const product = BonusItem.parseFromString(AdventureData.instance.getAdventureCfg(outpostId)?.itemID);
    const row =
      product && getMaterialService(product.materialType)?.getMaterialById(product.materialId)?.defineData;
    return row ? { name: row.name, icon: row.icon } : null;
  }
}
