// Packs that the server offers for a limited time.

import { DateUtil } from '../../../base/dateUtil';
import type { StoredValue, StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { gameState } from '../../../data/gameState';
import { PushGiftData } from '../../../data/shopData';
import { type LevelGift, LevelGifts, type PopupOffer, PopupOffers } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { onTimePassed } from '../../utils/timers';
import {
  createReplyHandler,
  FeatureService,
  markOfferShown,
  wasOfferShown,
  withOptimisticValue,
} from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';

/** Base of services for packs that are stored separately, and expire. */
abstract class TimedPackService<Pack extends { packageId: number }> extends FeatureService {
  /** IDs of the packs that were available after the last change. All others are new. */
  private _knownIds = new Set<number>();

  protected abstract readonly storedPacks: {
    type: StoredValueType;
    byId: (id: number) => StoredValue<Pack | null>;
  };
  protected abstract fireChanged(): void;
  protected abstract getEndTime(pack: Pack): number;
  protected abstract onNewPack(pack: Pack): void;

  override getGenDataType(): StoredValueType {
    return this.storedPacks.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this.updateKnownIds();
    const getEndTimes = (): number[] =>
      this.packIds
        .map((id) => this.findPack(id))
        .filter((pack) => pack !== null)
        .map((pack) => this.getEndTime(pack));
    onTimePassed(getEndTimes, () => {
      this.updateKnownIds();
      this.fireChanged();
    });
  }
  private updateKnownIds(): void {
    this._knownIds = new Set(this.activePackIds);
  }
  private findPack(id: number): Pack | null {
    return this.read(this.storedPacks.byId(id)) as Pack | null;
  }
  /** IDs of all packs, including expired ones. */
  private get packIds(): number[] {
    return getUserGenData().getDataIds(this.storedPacks.type);
  }
  protected get activePackIds(): number[] {
    return this.packIds.filter((id) => this.isValid(this.findPack(id)));
  }
  protected isValid(pack: Pack | null): boolean {
    return pack !== null && pack.packageId !== 0 && this.getEndTime(pack) > DateUtil.getServerTimeInMs();
  }
  get gifts(): Pack[] {
    return this.activePackIds.map((id) => this.findPack(id)!);
  }
  canOpenModule(): boolean {
    return this.activePackIds.length > 0;
  }
  protected override onStoredValueChanged(id: number): void {
    // A pack that had expired, and is available again, is new as well.
    const pack = this.findPack(id);
    const isNew = !this._knownIds.has(id) && this.isValid(pack);
    this.updateKnownIds();
    if (isNew) this.onNewPack(pack!);
    this.fireChanged();
  }
}

const NO_PACK = -1;

/** Packs for completed chapters, each with one reward that the player chooses. */
export class LevelGiftService extends TimedPackService<LevelGift> {
  declare readonly eventTypes: FeatureService['eventTypes'] & { UPDATA_INFO: null };
  popupGiftId = NO_PACK;
  private _canPopup = true;
  protected override fireChanged(): void {
    this.fire('UPDATA_INFO');
  }
  override getModuleId(): FeatureId {
    return FeatureId.LevelGift;
  }
  protected override get storedPacks() {
    return LevelGifts;
  }
  protected override getEndTime({ endTime }: LevelGift): number {
    return endTime;
  }
  protected override isValid(pack: LevelGift | null): boolean {
    return super.isValid(pack) && !pack!.buyFlag;
  }
  protected override onNewPack({ packageId }: LevelGift): void {
    this.popupGiftId = packageId;
    this._canPopup = true;
  }
  protected override onNextDay(): void {
    this._canPopup = true;
  }
  get openEntry(): boolean {
    return this.canOpenModule();
  }
  /** True if the dialog should open automatically: once a day, and after each new pack. */
  get needPopup(): boolean {
    return this._canPopup && this.openEntry;
  }
  resetPopupState(): void {
    this.popupGiftId = NO_PACK;
    this._canPopup = false;
  }
  buyGift(packageId: number, billId: number, rewardIndex: number): void {
    const pay = (): void => serviceOf('BillService').pay(billId);
    const storedValue = this.activePackIds
      .map(LevelGifts.byId)
      .find((candidate) => this.read(candidate)?.packageId === packageId);
    const pack = storedValue && this.read(storedValue);
    if (!pack) return;
    // After a repeated tap the reward is already chosen, so only the payment is started again.
    if (pack.rewardIndex === rewardIndex) return pay();
    const onReply = createReplyHandler('ChooseChapterRewardIndex error', pay);
    ProtoSendHelper.instance.ChooseChapterRewardIndex(
      packageId,
      rewardIndex,
      withOptimisticValue(storedValue, { ...pack, rewardIndex }, onReply),
    );
  }
}

/** Packs of this type are offered only in the lobby. */
const LOBBY_PACK_TYPE = 5;

/** Packs that the server offers when the player needs them. */
export class PushGiftService extends TimedPackService<PopupOffer> {
  declare readonly eventTypes: FeatureService['eventTypes'] & { GIFT_INFO_CHANGE: null };
  protected override fireChanged(): void {
    this.fire('GIFT_INFO_CHANGE');
  }
  override getModuleId(): FeatureId {
    return FeatureId.PushGift;
  }
  protected override get storedPacks() {
    return PopupOffers;
  }
  protected override getEndTime({ packageEndTime }: PopupOffer): number {
    return packageEndTime;
  }
  private isNew({ packageId, packageEndTime }: PopupOffer): boolean {
    return gameState.canPay() && !wasOfferShown(`gift ${packageId}`, packageEndTime);
  }
  protected override onNewPack(pack: PopupOffer): void {
    const { packageId } = pack;
    const waitsForLobby = PushGiftData.getGiftCfg(packageId)?.pushType === LOBBY_PACK_TYPE;
    if (!waitsForLobby && this.isNew(pack) && isFeatureUnlocked(this.getModuleId()))
      GameModuleMgr.me.openModule(FeatureId.PushGift, packageId);
  }
  /** Time at which the first pack ends, or 0 without packs. */
  get minEndTime(): number {
    const endTimes = this.gifts.map((pack) => this.getEndTime(pack));
    return endTimes.length > 0 ? Math.min(...endTimes) : 0;
  }
  /** True if there is a pack that the dialog hasn't shown yet. */
  get needPopup(): boolean {
    return this.gifts.some((pack) => this.isNew(pack));
  }
  popupModule(): void {
    const pack = this.gifts.filter((candidate) => this.isNew(candidate)).at(-1);
    if (pack) GameModuleMgr.me.openModule(FeatureId.PushGift, pack.packageId);
  }
  /** Marks all packs as shown, because the dialog contains all of them. */
  onPopupOpened(): void {
    for (const { packageId, packageEndTime } of this.gifts)
      markOfferShown(`gift ${packageId}`, packageEndTime);
  }
}
