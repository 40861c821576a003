import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { LotteryType } from '../../../data/featureData';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_GemBox, CellSource } from '../../comp/common/equips';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { addGlow, playBurst } from '../../comp/glowEffects';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import {
  AwardItemBox,
  LotteryTreasureBinder,
  LotteryTreasureMain,
  LotteryTreasureShowReward,
} from '../../ui/LotteryTreasure';
import type { CL_ListComp } from '../../utils/clListComp';
import { getItemQuality } from '../../utils/materials';
import { LotteryDrawCntlr } from './draw';

/** Rare gems appear in a burst of light, and keep a glowing frame. */
const MIN_RARE_QUALITY = 4;
const isRare = (gem: BonusItem): boolean => getItemQuality(gem) >= MIN_RARE_QUALITY;
const GLOW_FRAME = 'baoshipinzhikuang';
const MATERIAL_SERVICES = ['MoneyService', 'BasicItemService'] as const;
const SHAKE_MS = 200;
const MAX_SHAKE_PX = 5;
/** Delay between two gems. */
const GEM_DELAY_MS = 40;
/** Delay after a rare gem. */
const RARE_GEM_DELAY_MS = 2 * SHAKE_MS;
/** Width of the list with one gem, and with ten. */
const SINGLE_WIDTH_PX = 100;
const MULTI_WIDTH_PX = 541;

/** A drawn gem. */
class GemRewardCntlr extends ComponentCntlr<AwardItemBox, BonusItem> {
  private _shownReward: BonusItem | null = null;
  private _frame: AnimAvatarWrapper | null = null;

  protected override onInited(): void {
    const cell = CC_GemBox.of(this._ui.sp_item);
    cell.source = CellSource.lottery;
    cell.showCount(false);
  }
  protected override onRefresh(): void {
    // Gems that are already shown don't repeat their animation when the next one appears.
    const { _ui: ui, _data: reward } = this;
    if (reward === this._shownReward) return;
    this._shownReward = reward;
    this._frame?.destroy();
    this._frame = null;
    const gem = serviceOf('GemService').findGemByMIdAndEffId(reward.materialId, Number(reward.ext0));
    if (gem) CC_GemBox.of(ui.sp_item).refresh(gem);
    if (isRare(reward)) this.revealRareGem(reward);
    else {
      ui.sp_item.visible = true;
      ui.appear.play();
    }
  }
  private revealRareGem(reward: BonusItem): void {
    const { _ui: ui } = this;
    const quality = getItemQuality(reward);
    ui.sp_item.visible = false;
    playBurst(ui.gp_ani, quality, () => {
      if (this._shownReward !== reward || ui.isDisposed) return;
      ui.sp_item.visible = true;
      ui.appear.play();
      this._frame = addGlow(ui.gp_ani, {
        folder: GLOW_FRAME,
        file: GLOW_FRAME,
        clip: String(quality),
        loop: true,
      });
    });
  }
}
class M_AwardItemBox extends withCntlr(AwardItemBox, GemRewardCntlr) {}

/** Shows the drawn gems one after another. */
class GemRewardListCntlr extends ComponentCntlr<LotteryTreasureShowReward, BonusItem[]> {
  /** Screen that rare gems shake. */
  screen!: LotteryTreasureMain;
  private _rewardList!: CL_ListComp<BonusItem, M_AwardItemBox>;
  private _nextDelayMs = 0;
  private _remainingShakeMs = 0;

  protected override onInited(): void {
    this._rewardList = createVirtualList(this._ui.gp_list, M_AwardItemBox);
  }
  protected override setListeners(isOn: boolean): void {
    if (isOn) EnterFrameDispatcher.instance.addEventListener(this);
    else EnterFrameDispatcher.instance.removeEventListener(this);
  }
  protected override onRefresh(): void {
    this.shake(this._remainingShakeMs); // Ends the last shake.
    this._nextDelayMs = 0;
    this._ui.gp_list.width = this._data.length > 1 ? MULTI_WIDTH_PX : SINGLE_WIDTH_PX;
    this._rewardList.refresh([]);
  }
  /** Adds the next gem once its delay is over. */
  onEnterFrame(elapsed: number): void {
    if (!this._data) return; // Nothing was drawn yet.
    if (this._remainingShakeMs > 0) this.shake(elapsed);
    this._nextDelayMs -= elapsed;
    const shownCount = this._rewardList.data.length;
    if (shownCount >= this._data.length || this._nextDelayMs > 0) return;
    this._rewardList.refresh(this._data.slice(0, shownCount + 1));
    if (isRare(this._data[shownCount])) {
      this._remainingShakeMs = SHAKE_MS;
      this._nextDelayMs = RARE_GEM_DELAY_MS;
    } else this._nextDelayMs = GEM_DELAY_MS;
  }
  /** Moves the screen at random, and back to its position when the time is over. */
  private shake(elapsed: number): void {
    this._remainingShakeMs -= elapsed;
    const randomOffset = (): number =>
      this._remainingShakeMs > 0 ? MAX_SHAKE_PX * (2 * Math.random() - 1) : 0;
    // Moves only the display object, so that the screen itself keeps its position.
    this.screen.displayObject.x = this.screen.x + randomOffset();
    this.screen.displayObject.y = this.screen.y + randomOffset();
  }
}
class M_LotteryTreasureShowReward extends withCntlr(LotteryTreasureShowReward, GemRewardListCntlr) {}

/** The page for drawing gems from a chest. The gems appear one after another, and rare ones shake the page. */
export class LotteryTreasureCntlr extends LotteryDrawCntlr<LotteryTreasureMain> {
  protected readonly lotteryType = LotteryType.Treasure;
  protected readonly drawVerb = '抽取';

  constructor() {
    super(LotteryTreasureMain);
  }
  protected override onBindGCompents(): void {
    LotteryTreasureBinder.bindAll();
    registerComponents(M_AwardItemBox, M_LotteryTreasureShowReward);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    M_LotteryTreasureShowReward.of(this.ui.gp_reward).screen = this.ui;
  }
  protected override onShow(): void {
    this.refreshView();
  }
  /** Closes the chest when the player returns from another page. */
  protected override onChildShow(): void {
    this.showRewards([]);
    this.showChest(false);
  }
  private showChest(isOpen: boolean): void {
    this.ui.img_open.visible = isOpen;
    this.ui.img_closed.visible = this.ui.gp_looseGems.visible = !isOpen;
  }
  private showRewards(items: BonusItem[]): void {
    M_LotteryTreasureShowReward.of(this.ui.gp_reward).refresh(items);
  }
  protected playReveal(bestQuality: number): void {
    const { ui } = this;
    this.showRewards([]);
    this.showChest(false);
    const openChest = (): void => {
      // If the player has left the page, the reward was already shown.
      if (this.isDrawing) ui.open.play(() => this.showPendingReward());
    };
    ui.shakeChest.play(() => playBurst(ui.gp_box1, bestQuality, openChest));
  }
  protected showDrawnReward(reward: BonusWrapper): void {
    const rewards = reward.getAllBonuses();
    // Rare rewards delay the end by as long as they delay the next reward.
    this.endReveal(RARE_GEM_DELAY_MS * rewards.filter(isRare).length);
    if (!this.isVisible) {
      showAward(reward); // In a dialog, because the player has left the page.
      return;
    }
    this.showChest(true);
    this.showRewards(rewards);
  }
}
export const LotteryTreasureModule = screenModule(LotteryTreasureCntlr, [
  ['LotteryService', 'LOTTERY_INFO_UPGRADE', 'refreshView'],
  ...MATERIAL_SERVICES.map((service) => [service, 'ME_MATERIAL_UPDATE', 'refreshView'] as const),
]);
