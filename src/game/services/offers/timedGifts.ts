// Packs that the server offers for a limited time.

import { DateUtil } from '../../../base/dateUtil';
import type { StoredValue, StoredValueType } from '../../../base/ids';
import { PushGiftData } from '../../../data/activityData';
import { FeatureId } from '../../../data/features';
import { gameState } from '../../../data/gameState';
import { type LevelGift, LevelGifts, type PushGift, PushGifts } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { onTimePassed } from '../../utils/timers';
import {
  createReplyHandler,
  FeatureService,
  markOfferShown,
  setOptimistically,
  wasOfferShown,
} from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';

/** Base of services for packs that are stored separately, and expire. */
abstract class TimedGiftService<Gift extends { packageId: number }> extends FeatureService {
  /** IDs of the gifts that were available after the last change. */
  private _previousIds = new Set<number>();

  protected abstract readonly storedGifts: {
    type: StoredValueType;
    byId: (id: number) => StoredValue<Gift | null>;
  };
  protected abstract fireChanged(): void;
  protected abstract getEndTime(gift: Gift): number;
  protected abstract onNewGift(gift: Gift): void;

  override getGenDataType(): StoredValueType {
    return this.storedGifts.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this._previousIds = new Set(this.validIds);
    const getGiftIds = (): number[] => getUserGenData().getDataIds(this.storedGifts.type);
    const getEndTimes = (): number[] =>
      getGiftIds()
        .flatMap((id) => this.findGift(id) ?? [])
        .map(this.getEndTime);
    onTimePassed(getEndTimes, () => {
      this._previousIds = new Set(this.validIds);
      this.fireChanged();
    });
  }
  private findGift(id: number): Gift | null {
    return this.read(this.storedGifts.byId(id)) as Gift | null;
  }
  protected get validIds(): number[] {
    return getUserGenData()
      .getDataIds(this.storedGifts.type)
      .filter((id) => this.isValid(this.findGift(id)));
  }
  protected isValid(gift: Gift | null): boolean {
    return gift !== null && gift.packageId !== 0 && this.getEndTime(gift) > DateUtil.getServerTimeInMs();
  }
  get gifts(): Gift[] {
    return this.validIds.map((id) => this.findGift(id)!);
  }
  canOpenModule(): boolean {
    return this.validIds.length > 0;
  }
  protected override onStoredValueChanged(id: number): void {
    // A gift that has expired in the meantime is treated as new.
    const gift = this.findGift(id);
    const isNew = !this._previousIds.has(id) && this.isValid(gift);
    this._previousIds = new Set(this.validIds);
    if (isNew) this.onNewGift(gift!);
    this.fireChanged();
  }
}

const NO_GIFT = -1;

/** Packs for completed chapters, each with one reward that the player chooses. */
export class LevelGiftService extends TimedGiftService<LevelGift> {
  declare readonly eventTypes: FeatureService['eventTypes'] & { LEVEL_GIFTS_CHANGED: null };
  popupGiftId = NO_GIFT;
  private _canPopup = true;
  protected override fireChanged(): void {
    this.fire('LEVEL_GIFTS_CHANGED');
  }
  override getModuleId(): FeatureId {
    return FeatureId.LevelGift;
  }
  protected override get storedGifts() {
    return LevelGifts;
  }
  protected override getEndTime({ endTime }: LevelGift): number {
    return endTime;
  }
  protected override isValid(gift: LevelGift | null): boolean {
    return super.isValid(gift) && !gift!.buyFlag;
  }
  protected override onNewGift({ packageId }: LevelGift): void {
    this.popupGiftId = packageId;
    this._canPopup = true;
  }
  protected override onNextDay(): void {
    this._canPopup = true;
  }
  get openEntry(): boolean {
    return this.canOpenModule();
  }
  /** True if the dialog should open automatically: once a day, and after each new gift. */
  get needPopup(): boolean {
    return this._canPopup && this.openEntry;
  }
  resetPopupState(): void {
    this.popupGiftId = NO_GIFT;
    this._canPopup = false;
  }
  buyGift(packageId: number, billId: number, rewardIndex: number): void {
    const pay = (): void => serviceOf('BillService').pay(billId);
    const storedValue = this.validIds
      .map(LevelGifts.byId)
      .find((candidate) => this.read(candidate)?.packageId === packageId);
    const gift = storedValue && this.read(storedValue);
    if (!gift) return;
    // After a repeated tap the reward is already chosen, so only the payment is started again.
    if (gift.rewardIndex === rewardIndex) return pay();
    const onReply = createReplyHandler('ChooseChapterRewardIndex error', pay);
    ProtoSendHelper.instance.ChooseChapterRewardIndex(
      packageId,
      rewardIndex,
      setOptimistically(storedValue, { ...gift, rewardIndex }, onReply),
    );
  }
}

/** Packs of this type are offered only in the lobby. */
const LOBBY_PACK_TYPE = 5;

/** Packs that the server offers when the player needs them. */
export class PushGiftService extends TimedGiftService<PushGift> {
  declare readonly eventTypes: FeatureService['eventTypes'] & { PUSH_GIFTS_CHANGED: null };
  protected override fireChanged(): void {
    this.fire('PUSH_GIFTS_CHANGED');
  }
  override getModuleId(): FeatureId {
    return FeatureId.PushGift;
  }
  protected override get storedGifts() {
    return PushGifts;
  }
  protected override getEndTime({ packageEndTime }: PushGift): number {
    return packageEndTime;
  }
  private isNew({ packageId, packageEndTime }: PushGift): boolean {
    return gameState.canPay() && !wasOfferShown(`gift ${packageId}`, packageEndTime);
  }
  protected override onNewGift(gift: PushGift): void {
    const { packageId } = gift;
    const waitsForLobby = PushGiftData.getGiftCfg(packageId)?.pushType === LOBBY_PACK_TYPE;
    if (!waitsForLobby && this.isNew(gift) && isFeatureUnlocked(this.getModuleId()))
      GameModuleMgr.me.openModule(FeatureId.PushGift, packageId);
  }
  /** Time at which the first gift ends, or 0 without gifts. */
  get minEndTime(): number {
    const endTimes = this.gifts.map((gift) => this.getEndTime(gift));
    return endTimes.length > 0 ? Math.min(...endTimes) : 0;
  }
  /** True once per gift. */
  get needPopup(): boolean {
    return this.gifts.some((gift) => this.isNew(gift));
  }
  popupModule(): void {
    const gift = this.gifts.filter((candidate) => this.isNew(candidate)).at(-1);
    if (gift) GameModuleMgr.me.openModule(FeatureId.PushGift, gift.packageId);
  }
  /** Marks all gifts as shown, because the dialog contains all of them. */
  onPopupOpened(): void {
    for (const { packageId, packageEndTime } of this.gifts)
      markOfferShown(`gift ${packageId}`, packageEndTime);
  }
}
