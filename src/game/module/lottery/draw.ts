// Shared by the pages for drawing heroes and gems: counters, prices, and one draw at a time.

import { BonusItem, type BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { splitNumbers } from '../../../data/tables';
import type { StateController } from '../../../engine/ui/stateController';
import type { Transition } from '../../../engine/ui/transition';
import type { UIButton } from '../../../engine/ui/uiButton';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { UIText } from '../../../engine/ui/uiText';
import { LayerManager } from '../../../framework/panels/layerManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { GameCntlr } from '../../registry/gameCntlr';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import type { LotteryInfo } from '../../services/lottery/lotteryService';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil, showIconPrice } from '../../utils/costs';
import { getItemQuality } from '../../utils/materials';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { showToast } from '../../utils/toasts';

export const MULTI_DRAW_COUNT = 10;
export const lotteryService = () => serviceOf('LotteryService');

/** Returns how many tickets are missing for the draws, and what they cost in diamonds. */
function getTicketShortage({ itemCost1, itemCost10, moneyCost1 }: LotteryInfo, count: number) {
  const ticket = count === MULTI_DRAW_COUNT ? itemCost10 : itemCost1;
  const ownedCount = ServiceMgr.me.getMaterialCount(ticket.materialType, ticket.materialId);
  const missingCount = Math.max(0, ticket.count - ownedCount);
  const { materialType, materialId } = moneyCost1;
  const price = BonusItem.parseFromTypeIdCount(materialType, materialId, missingCount * moneyCost1.count);
  return { name: ticket.material?.name ?? '', missingCount, price };
}
/** Returns whether the player has enough draws, tickets and diamonds left. */
export const canDraw = (pool: LotteryInfo, count: number): boolean =>
  pool.remainingDraws >= count && MatNotEnoughUtil.checkMatEnough(getTicketShortage(pool, count).price);
/** Draws if the daily limit allows it. Missing tickets are bought with diamonds after a confirmation. */
export function drawWithConfirm(pool: LotteryInfo, count: number, verb: string, draw: () => void): void {
  const { remainingDraws } = pool;
  if (remainingDraws < count) {
    showToast(remainingDraws > 0 ? `今天还能${verb}${remainingDraws}次` : `今天的${verb}次数已用完`);
    return;
  }
  const { name, missingCount, price } = getTicketShortage(pool, count);
  if (missingCount === 0) {
    draw();
    return;
  }
  SystemPanels.showConfirmPanel(
    `${name}不足，是否花费${price.count}钻石购买${name}x${missingCount}并立即${verb}？`,
    () => {
      const areDiamondsMissing = MatNotEnoughUtil.tryShowMatWayNotEnoughEx([FeatureId.Summon], price);
      if (!areDiamondsMissing) draw(); // The server buys the missing tickets.
    },
  );
}

interface DrawButton extends UIButton {
  ctrl: StateController<'ad' | 'price'>;
  cost_icon: UIObject;
  lb: UIText;
}
function showDrawButton(button: DrawButton, price: BonusItem, isAvailable: boolean): void {
  showIconPrice(button.cost_icon, button.lb, price);
  setButtonAvailable(button, isAvailable, NO_BADGE);
}
interface DrawScreen extends UIComponent {
  btn_1: DrawButton;
  btn_10: DrawButton;
  btn_help: UIButton;
  btn_check: UIButton;
  lb_remain: UIObject;
  lb_num1: UIObject;
  lb_num2: UIObject;
  img_overlay: UIObject;
  fadeFromDark: Transition;
}

/**
 * Base of the pages for drawing. A draw is requested, revealed by an animation, and then shown. The animation can be
 * skipped, and ends early if the player leaves the page.
 */
export abstract class LotteryDrawCntlr<U extends DrawScreen, D = unknown> extends GameCntlr<U, D> {
  /** `LotteryType` from which this page draws. */
  protected abstract readonly lotteryType: number;
  /** The verb for drawing in messages to the player. */
  protected abstract readonly drawVerb: string;
  /** True if the player's very first draw costs nothing. */
  protected readonly hasFreeFirstDraw: boolean = false;
  private _skipsAnimation = false;
  private _pool: LotteryInfo | null = null;
  /** The drawn reward until it is shown. */
  private _pendingReward: BonusWrapper | null = null;

  protected override hasMask(): boolean {
    return false;
  }
  /** Plays the animation for the best drawn quality, then calls `showPendingReward`. */
  protected abstract playReveal(bestQuality: number): void;
  protected abstract showDrawnReward(reward: BonusWrapper): void;

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.btn_10.ctrl.selectedState = 'price';
    ui.btn_check.selected = this._skipsAnimation;
    ui.btn_check.onClick(() => {
      this._skipsAnimation = ui.btn_check.selected;
    });
    ui.btn_help.onClick(() => this.openModule(FeatureId.LotteryProbability, this.lotteryType));
    ui.btn_1.onClick(this.onSingleDraw, this);
    ui.btn_10.onClick(() => {
      const pool = this.availablePool;
      if (pool) drawWithConfirm(pool, MULTI_DRAW_COUNT, this.drawVerb, () => this.draw(MULTI_DRAW_COUNT));
    });
  }
  /** Shows the reward immediately if the player leaves during the animation, even for another page. */
  protected override onHide(): void {
    this.showPendingReward();
  }
  protected override onChildHide(): void {
    this.showPendingReward();
  }
  /** Fades out the dark background of the animation. */
  protected endReveal(delay = 0): void {
    if (this.isShow && this.ui.img_overlay.alpha > 0)
      this.ui.fadeFromDark.play(/* onEnd */ null, /* times */ 1, delay);
  }
  /** True from the server's response until the reward is shown. */
  protected get isDrawing(): boolean {
    return this._pendingReward !== null;
  }
  /** The pool to draw from, null while a draw is pending or being shown. */
  private get availablePool(): LotteryInfo | null {
    const isRequestPending = lotteryService().isLottery;
    return this.isDrawing || isRequestPending ? null : this._pool;
  }
  protected get isVisible(): boolean {
    return this.isShow && this.view.container.visible;
  }

  refreshView(): void {
    const { ui } = this;
    const pool = lotteryService().getLotteryInfo(this.lotteryType);
    this._pool = pool;
    if (!pool) return;
    const { cfg, itemCost1, itemCost10 } = pool;
    // Two qualities are guaranteed, each after a number of draws without it.
    const maxDraws = splitNumbers(cfg.guarant);
    const qualities = splitNumbers(cfg.guarantItemsLibrary);
    const formatDrawsLeft = (i: number): string =>
      String((maxDraws[i] ?? 0) - (pool.guaranteeInfo[qualities[i]] ?? 0));
    ui.lb_remain.text = `今日剩余次数：${pool.remainingDraws}/${cfg.limitTimes}`;
    ui.lb_num1.text = formatDrawsLeft(0);
    ui.lb_num2.text = formatDrawsLeft(1);
    const isSingleDrawFree = pool.remainingDraws > 0 && (pool.canAdLottery || this.isFirstDrawFree);
    showDrawButton(ui.btn_1, itemCost1, isSingleDrawFree || canDraw(pool, 1));
    showDrawButton(ui.btn_10, itemCost10, canDraw(pool, MULTI_DRAW_COUNT));
    const buttonState = pool.canAdLottery && !this.isFirstDrawFree ? 'ad' : 'price';
    if (buttonState === ui.btn_1.ctrl.selectedState) return;
    ui.btn_1.ctrl.selectedState = buttonState;
    // Discards a click that has already started, so that it can't buy a draw that was free.
    LayerManager.instance.stage.pointer.invalidateTarget(ui.btn_1.node);
  }
  /** Whether the next draw is free because it is the player's first one. */
  private get isFirstDrawFree(): boolean {
    return this.hasFreeFirstDraw && (this._pool?.totalDrawCount ?? 0) <= 0;
  }

  private onSingleDraw(): void {
    const pool = this.availablePool;
    if (!pool) return;
    if (this.isFirstDrawFree) this.draw(1);
    else if (pool.canAdLottery)
      PlatformUtils.playOrSkipAd(
        () => this.draw(1, { withAd: true }),
        /* onFailure */ null,
        AdTypeEnum.LOTTERY_FREE,
      );
    else drawWithConfirm(pool, 1, this.drawVerb, () => this.draw(1));
  }
  protected draw(count: number, { withAd = false } = {}): void {
    if (this.isDrawing) return;
    lotteryService().lottery(this.lotteryType, count, withAd, (reward) => {
      this._pendingReward = reward;
      if (this._skipsAnimation || !this.isVisible) this.showPendingReward();
      else this.playReveal(Math.max(...reward.getAllBonuses().map(getItemQuality)));
    });
  }
  /** Shows the drawn reward, once. */
  protected showPendingReward(): void {
    const reward = this._pendingReward;
    if (!reward) return;
    this._pendingReward = null;
    this.showDrawnReward(reward);
  }
}
