// Packs that the server offers to a player for some time.

import { DateUtil } from '../../../base/dateUtil';
import type { Cell, CellType, FeatureId } from '../../../base/ids';
import { PushGiftData } from '../../../data/activityData';
import { type LevelGift, LevelGifts, type PushGift, PushGifts } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { gameState } from '../../../data/gameState';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { onMomentPassed } from '../../utils/timers';
import {
  FeatureService,
  markOfferShown,
  onSuccess,
  setOptimistically,
  wasOfferShown,
} from '../featureService';
import { isModuleOpen } from '../moduleOpenService';

abstract class TimedGiftService<G extends { packageId: number }> extends FeatureService {
  /** The cells whose gift could be bought when a cell changed last. */
  private _valid = new Set<number>();

  protected abstract readonly cells: { type: CellType; at: (id: number) => Cell<G | null> };
  protected abstract fireChanged(): void;
  protected abstract endOf(gift: G): number;
  protected abstract onNewGift(gift: G): void;

  override getGenDataType(): CellType {
    return this.cells.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this._valid = new Set(this.validIds);
    const all = (): number[] => getUserGenData().getDataIds(this.cells.type);
    const ends = (): number[] =>
      all()
        .flatMap((id) => this.giftAt(id) ?? [])
        .map(this.endOf);
    onMomentPassed(ends, () => {
      this._valid = new Set(this.validIds);
      this.fireChanged();
    });
  }
  private giftAt(id: number): G | null {
    return this.read(this.cells.at(id)) as G | null;
  }
  protected get validIds(): number[] {
    return getUserGenData()
      .getDataIds(this.cells.type)
      .filter((id) => this.isValid(this.giftAt(id)));
  }
  protected isValid(gift: G | null): boolean {
    return gift !== null && gift.packageId !== 0 && this.endOf(gift) > DateUtil.getServerTimeInMs();
  }
  get gifts(): G[] {
    return this.validIds.map((id) => this.giftAt(id)!);
  }
  canOpenModule(): boolean {
    return this.validIds.length > 0;
  }
  protected override onCellChanged(id: number): void {
    // A gift that has ended meanwhile counts as new when it comes again.
    const gift = this.giftAt(id);
    const isNew = !this._valid.has(id) && this.isValid(gift);
    this._valid = new Set(this.validIds);
    if (isNew) this.onNewGift(gift!);
    this.fireChanged();
  }
}

const NONE = -1;

/** The packs for finished chapters, each with one reward of the player's choice. */
export class LevelGiftService extends TimedGiftService<LevelGift> {
  declare readonly fires: FeatureService['fires'] & { UPDATA_INFO: null };
  popupGiftId = NONE;
  private _mayPopup = true;
  protected override fireChanged(): void {
    this.fire('UPDATA_INFO');
  }
  override getModuleId(): FeatureId {
    return ModuleId.LevelGift;
  }
  protected override get cells() {
    return LevelGifts;
  }
  protected override endOf({ endTime }: LevelGift): number {
    return endTime;
  }
  protected override isValid(gift: LevelGift | null): boolean {
    return super.isValid(gift) && !gift!.buyFlag;
  }
  protected override onNewGift({ packageId }: LevelGift): void {
    this.popupGiftId = packageId;
    this._mayPopup = true;
  }
  protected override onNextDay(): void {
    this._mayPopup = true;
  }
  get openEntry(): boolean {
    return this.canOpenModule();
  }
  /** Whether the window should open by itself, which it does each day until it was shown. */
  get needPopup(): boolean {
    return this._mayPopup && this.openEntry;
  }
  resetPopupState(): void {
    this.popupGiftId = NONE;
    this._mayPopup = false;
  }
  buyGift(packageId: number, billId: number, rewardIndex: number): void {
    const pay = (): void => serviceOf('BillService').pay(billId);
    const cell = this.validIds.map(LevelGifts.at).find((each) => this.read(each)?.packageId === packageId);
    const gift = cell && this.read(cell);
    if (!gift) return;
    // After a second tap the reward is chosen already: only the order is asked for again.
    if (gift.rewardIndex === rewardIndex) return pay();
    const done = onSuccess('ChooseChapterRewardIndex error', pay);
    ProtoSendHelper.instance.ChooseChapterRewardIndex(
      packageId,
      rewardIndex,
      setOptimistically(cell, { ...gift, rewardIndex }, done),
    );
  }
}

/** Packs of this type wait until the player is in the lobby. */
const LOBBY_PACK_TYPE = 5;

/** Packs that the server offers when the player could use them. */
export class PushGiftService extends TimedGiftService<PushGift> {
  declare readonly fires: FeatureService['fires'] & { GIFT_INFO_CHANGE: null };
  protected override fireChanged(): void {
    this.fire('GIFT_INFO_CHANGE');
  }
  override getModuleId(): FeatureId {
    return ModuleId.PushGift;
  }
  protected override get cells() {
    return PushGifts;
  }
  protected override endOf({ packageEndTime }: PushGift): number {
    return packageEndTime;
  }
  private isNew({ packageId, packageEndTime }: PushGift): boolean {
    return gameState.canPay() && !wasOfferShown(`gift ${packageId}`, packageEndTime);
  }
  protected override onNewGift(gift: PushGift): void {
    const { packageId } = gift;
    const waits = PushGiftData.getGiftCfg(packageId)?.pushType === LOBBY_PACK_TYPE;
    if (!waits && this.isNew(gift) && isModuleOpen(this.getModuleId()))
      GameModuleMgr.me.openModule(ModuleId.PushGift, packageId);
  }
  /** When the first of the gifts ends; 0 without any. */
  get minEndTime(): number {
    const ends = this.gifts.map((gift) => this.endOf(gift));
    return ends.length > 0 ? Math.min(...ends) : 0;
  }
  /** Once per gift. */
  get needPopup(): boolean {
    return this.gifts.some((gift) => this.isNew(gift));
  }
  popupModule(): void {
    const gift = this.gifts.filter((each) => this.isNew(each)).at(-1);
    if (gift) GameModuleMgr.me.openModule(ModuleId.PushGift, gift.packageId);
  }
  /** The dialog shows all gifts. */
  onPopupOpened(): void {
    for (const { packageId, packageEndTime } of this.gifts)
      markOfferShown(`gift ${packageId}`, packageEndTime);
  }
}
