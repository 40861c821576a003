import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { getSoldierRefreshMs } from '../../../data/economy';
import { FeatureId } from '../../../data/features';
import { type SoldierCard, SoldierStore } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData } from '../../registry/serviceMgr';
import {
  createRewardHandler,
  createSuccessHandler,
  FeatureService,
  openOutsideBattle,
  type ResultCallback,
  type RewardCallback,
} from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';

/** Offers three hidden hero cards for hire ("soldiers" or "mercenaries"), which are replaced at intervals. */
export class SoldierStoreService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { UPDATA_STORE_INFO: null };
  override getModuleId(): FeatureId {
    return FeatureId.SoldierStore;
  }
  override getGenDataType(): StoredValueType {
    return SoldierStore.type;
  }
  protected override onStoredValueChanged(): void {
    this.fire('UPDATA_STORE_INFO');
  }
  get goodsList(): readonly SoldierCard[] {
    return this.read(SoldierStore.goods);
  }
  get lastRefreshTime(): number {
    return this.read(SoldierStore.refreshTime);
  }
  get refreshTimeGap(): number {
    return getSoldierRefreshMs(getUserGenData(), DateUtil.getServerTimeInMs());
  }
  /** Time at which the cards are due to be replaced. */
  get nextRefrshTime(): number {
    return this.lastRefreshTime + this.refreshTimeGap;
  }
  /** True if the cards are due to be replaced. */
  get needRefrsh(): boolean {
    return DateUtil.getServerTimeInMs() >= this.nextRefrshTime;
  }
  /** True if there are new or hidden cards. */
  get showRed(): boolean {
    return (
      isFeatureUnlocked(FeatureId.SoldierStore) &&
      (this.needRefrsh || this.goodsList.some(({ showFlag }) => !showFlag))
    );
  }
  showStore(): void {
    const openStore = (): void => openOutsideBattle(FeatureId.SoldierStore);
    if (this.needRefrsh) this.reqRefreshStore(openStore);
    else openStore();
  }

  reqRefreshStore(callback: ResultCallback = null): void {
    ProtoSendHelper.instance.RefreshMercenaryInfo(
      createSuccessHandler('RefreshMercenaryInfo error', callback),
    );
  }
  reqBuyCard(index: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.HireMercenary(index, createRewardHandler('HireMercenary error', callback));
  }
  /** Reveals a card. */
  reqOpenCard(index: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.ShowMercenary(index, createRewardHandler('ShowMercenary error', callback));
  }
}
