import { BonusWrapper } from '../../../base/bonus';
import type { StoredValueType } from '../../../base/ids';
import { type BonusSums, getGuestBonuses, getGuestEconomyBonuses } from '../../../data/bonuses';
import { BartenderData, CommonItemTableData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { Guests, type StoredGuest } from '../../../data/storedValues';
import { splitNumbers } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData, ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import {
  createReplyHandler,
  createSuccessHandler,
  FeatureService,
  type ResultCallback,
  withOptimisticPayment,
  withOptimisticValue,
} from '../featureService';

/** State of a guest. Those at the last level are `ready` to be chosen, and one of them is `inUse`. */
export const GuestState = {
  growing: 0,
  canLevelUp: 1,
  /** The next level is the last one. */
  canFinish: 2,
  ready: 3,
  inUse: 4,
  locked: 5,
} as const;

/**
 * Guests of the tavern. Presents raise their level, and each level strengthens the player. Some names call them
 * bartenders or chess attendants.
 */
export class BartenderService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { BARTENDER_UPDATA_INFO: null };
  override getModuleId(): FeatureId {
    return FeatureId.Bartender;
  }
  override getGenDataType(): StoredValueType {
    return Guests.type;
  }
  protected override onStoredValueChanged(): void {
    this.fire('BARTENDER_UPDATA_INFO');
  }

  /** ID of the guest whose state is `inUse`. */
  get curBartenderId(): number {
    return this.read(Guests.selectedId);
  }
  /** Returns the player's progress with a guest, or null if there is none yet. The table row is in `BartenderData`. */
  getBartenderCfgById(id: number): StoredGuest | null {
    return this.read(Guests.byId(id));
  }
  private getProgress(id: number): StoredGuest {
    return this.getBartenderCfgById(id) ?? { level: 1, exp: 0 };
  }
  getBartenderState(id: number): number {
    const row = BartenderData.getBartenderCfgById(id);
    if (!row) return GuestState.locked;
    const unlockLevel = Number(row.unlockChapter);
    if (serviceOf('LevelService').getReachedLevel() < unlockLevel) return GuestState.locked;
    const { level, exp } = this.getProgress(id);
    // Guests who take no presents are marked by a negative unlock level.
    const takesPresents = unlockLevel >= 0;
    if (!takesPresents || level >= row.maxLevel)
      return id === this.curBartenderId ? GuestState.inUse : GuestState.ready;
    const requiredExp =
      BartenderData.getChessAttentantLvUpCfg(id, level)?.costNum ?? Number.POSITIVE_INFINITY;
    if (exp < requiredExp) return GuestState.growing;
    return level + 1 < row.maxLevel ? GuestState.canLevelUp : GuestState.canFinish;
  }
  /** Returns whether a guest has a badge: if it can reach a level, or the player has presents for it. */
  bartenderHasRed(id: number): boolean {
    const state = this.getBartenderState(id);
    if (state === GuestState.canLevelUp || state === GuestState.canFinish) return true;
    return state === GuestState.growing && this.hasPresents(id);
  }
  private hasPresents(id: number): boolean {
    const presentIds = splitNumbers(BartenderData.getBartenderCfgById(id)?.cost);
    return presentIds.some((itemId) => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, itemId) > 0);
  }
  get hasRed(): boolean {
    return BartenderData.showChessattendantCfg.some(({ id }) => this.bartenderHasRed(id));
  }

  /** Gives presents to a guest. `cost` has the form "type:id:count#…". */
  upBartenderExp(id: number, cost: string, callback: ResultCallback = null): void {
    const guest = this.getProgress(id);
    let { exp } = guest;
    for (const { materialId, count } of BonusWrapper.parseOrEmpty(cost).getAllBonuses()) {
      // The `parameter` of an item is the experience that it adds.
      exp += count * (CommonItemTableData.getBasicItemTableInfo(materialId)?.parameter ?? 0);
    }
    const onReply = withOptimisticPayment(cost, createSuccessHandler('upBartenderExp error', callback));
    ProtoSendHelper.instance.BartenderExpUp(
      id,
      cost,
      withOptimisticValue(Guests.byId(id), { ...guest, exp }, onReply),
    );
  }
  /** Raises the level of a guest, which consumes the experience from its presents. */
  upBartenderLevel(id: number, callback: ResultCallback = null): void {
    const { level, exp } = this.getProgress(id);
    const requiredExp = BartenderData.getChessAttentantLvUpCfg(id, level)?.costNum ?? 0;
    const onReply = createSuccessHandler('upBartenderLevel error', callback);
    ProtoSendHelper.instance.BartenderLevelUp(
      id,
      withOptimisticValue(Guests.byId(id), { level: level + 1, exp: exp - requiredExp }, onReply),
    );
  }

  // All below is unused so far, meant for screens that show the bonuses of all guests, or choose the guest at the bar.
  get bartendersPropMap(): BonusSums {
    return getGuestBonuses(getUserGenData());
  }
  /** Bonuses of the guests to the economy. */
  get ecoAttrMap(): BonusSums {
    return getGuestEconomyBonuses(getUserGenData());
  }
  getAttrAddValue(effect: number): number {
    return this.ecoAttrMap[effect] ?? 0;
  }
  useBartender(id: number, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.BartenderUse(
      id,
      createReplyHandler('UseBartender error', () => {
        callback?.(0);
        this.fire('BARTENDER_UPDATA_INFO');
      }),
    );
  }
}
