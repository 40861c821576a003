// Dialogs with rewards for sharing the game, adding it to the desktop, and opening it from the platform's
// sidebar.

import { BonusWrapper } from '../../../base/bonus';
import { DateUtil, HOUR_MS } from '../../../base/dateUtil';
import { MaterialType } from '../../../data/materialType';
import { ActivityData } from '../../../data/shopData';
import { settingsOf } from '../../../data/tables';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList } from '../../comp/rewardList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import type { DailyShareService, DesktopShareService } from '../../services/social/shareServices';
import { DailyShareBinder, DailyShareMain } from '../../ui/DailyShare';
import { DesktopShareBinder, DesktopShareMain } from '../../ui/DesktopShare';
import { EntryRewardBinder, EntryRewardMain } from '../../ui/EntryReward';
import { PlatformUtils } from '../../utils/platformUtils';
import { setOneSecondTimer } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

const parsePackReward = (packId: number): BonusWrapper =>
  BonusWrapper.parseOrEmpty(ActivityData.getActCfgById(packId)?.reward);

/** The dialog with the reward for sharing the game. */
export class DailyShareCntlr extends PopupCntlr<DailyShareMain> {
  constructor() {
    super(DailyShareMain, { binder: DailyShareBinder });
  }
  private get service(): DailyShareService {
    return serviceOf('DailyShareService');
  }
  private get reward(): BonusWrapper {
    return BonusWrapper.parseOrEmpty(settingsOf('initializeSetting').shareReward);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    createRewardList(this.ui.list_reward).refresh(this.reward.getAllBonuses());
    this.ui.btn_close.onClick(this.closeMe, this);
    this.ui.btn_share.onClick(() => {
      if (this.service.todayShareCount > 0) showToast('今天已经分享过了,请明天再来');
      else
        PlatformUtils.share(
          /* param */ null,
          /* message */ '',
          /* image */ '',
          // `getReward` only calls back if the server has granted the reward.
          /* onSuccess */ () => this.service.getReward((_result, reward) => showAward(reward)),
          /* onFailure */ () => {},
        );
    });
  }
  protected override onShow(): void {
    this.refreshView();
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  refreshView(): void {
    this.ui.btn_share.grayed = this.service.todayShareCount > 0;
    this.onSecond();
  }
  /** Shows the remaining time of the buff that the player got for sharing. */
  onSecond(): void {
    const buff = this.reward.getAllBonuses().find(({ materialType }) => materialType === MaterialType.BUFF);
    const activeBuff = buff && serviceOf('BuffItemService').getUnexpiredBuffItem(buff.materialId);
    const remainingMs = (activeBuff?.expireTime ?? 0) - DateUtil.getServerTimeInMs();
    this.ui.txt_timer.visible = remainingMs > 0;
    const hasHours = remainingMs >= HOUR_MS;
    this.ui.txt_timer.text = `剩余:${DateUtil.formatDeltTime(hasHours ? 'HH:mm:ss' : 'mm:ss', remainingMs)}`;
  }
}
export const DailyShareModule = screenModule(DailyShareCntlr, [
  ['DailyShareService', 'DailyShare_UPDATA_INFO', 'refreshView'],
]);

/** The dialog with the reward for adding the game to the desktop. */
export class DesktopShareCntlr extends PopupCntlr<DesktopShareMain> {
  constructor() {
    super(DesktopShareMain, { binder: DesktopShareBinder });
  }
  private get service(): DesktopShareService {
    return serviceOf('DesktopShareService');
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui, service } = this;
    createRewardList(ui.list_reward).refresh(parsePackReward(service.activityId).getAllBonuses());
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_share.onClick(() => {
      const close = this.closeCallback();
      PlatformUtils.addDesktop(
        () =>
          service.getReward(service.activityId, (result, reward) => {
            if (result !== 0 || !reward) return;
            showAward(reward);
            close();
          }),
        () => showToast('添加到桌面失败哦！'),
      );
      if (this.isShow) this.refresh();
    });
  }
  protected override onShow(): void {
    this.refresh();
  }
  private refresh(): void {
    this.ui.txt_award.visible = this.ui.list_reward.grayed = this.service.getAddCount() === 0;
    this.showButton({ exists: false, isOutdated: false }); // Until the platform responds.
    PlatformUtils.checkAddDesktop(
      ({ status }) => {
        if (!this.isShow) return;
        this.showButton({ exists: status?.exist ?? false, isOutdated: status?.needUpdate ?? false });
      },
      /* onFailure */ () => {},
    );
  }
  /**
   * Shows the button if a shortcut can be added, or an outdated one renewed. Shortcuts can only be renewed after the reward
   * was claimed, because the reward is only for new ones.
   */
  private showButton({ exists, isOutdated }: { exists: boolean; isOutdated: boolean }): void {
    const hasReward = this.service.getAddCount() > 0;
    const canAddShortcut = hasReward && !exists && !isOutdated;
    const canRenewShortcut = !hasReward && isOutdated;
    this.ui.btn_share.visible = canAddShortcut || canRenewShortcut;
  }
}
export const DesktopShareModule = screenModule(DesktopShareCntlr);

/** The dialog with the reward for opening the game from the platform's sidebar. */
export class EntryRewardCntlr extends PopupCntlr<EntryRewardMain> {
  constructor() {
    super(EntryRewardMain, { binder: EntryRewardBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    const packId: number = serviceOf('EntryRewardService').activityId;
    createRewardList(ui.list_item).refresh(parsePackReward(packId).getAllBonuses());
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_get.onClick(() => {
      const close = this.closeCallback();
      const onBought = (isDone: boolean, reward?: BonusWrapper | null): void => {
        if (!isDone) return;
        if (reward) showAward(reward);
        close();
      };
      serviceOf('GiftActivityService').buyActivityGift(packId, onBought, /* isPurchase */ false);
    });
    ui.btn_go.onClick(() => {
      PlatformUtils.tryShowEntryReward();
      this.closeMe();
    });
  }
  protected override onShow(): void {
    this.ui.cntrl_type.selectedState = PlatformUtils.getShowEntryReward()?.hasReward === true ? 'get' : 'go';
  }
}
export const EntryRewardModule = screenModule(EntryRewardCntlr);
