// What drawing heroes and drawing gems have in common: counters, prices, and one draw at a time.

import { BonusItem, type BonusWrapper } from '../../../base/bonus';
import { ModuleId } from '../../../data/features';
import { splitNumbers } from '../../../data/tables';
import type { Transition } from '../../../engine/ui/transition';
import type { UIButton } from '../../../engine/ui/uiButton';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { UIText } from '../../../engine/ui/uiText';
import { LayerManager } from '../../../framework/panels/layerManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { GameCntlr } from '../../framework/gameCntlr';
import { ServiceMgr, serviceOf } from '../../framework/serviceMgr';
import type { LotteryInfo } from '../../services/lottery/lotteryService';
import { colorOf } from '../../utils/materials';
import { MatNotEnoughUtil, setPayable, showIconPrice } from '../../utils/matNotEnough';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { showTip } from '../../utils/tips';

export const MULTI_DRAW_COUNT = 10;
const ButtonState = { video: 0, price: 1 } as const;
export const lotteryService = () => serviceOf('LotteryService');

/** How many tickets are missing for so many draws, and what they cost in diamonds. */
function ticketShortage({ itemCost1, itemCost10, moneyCost1 }: LotteryInfo, count: number) {
  const ticket = count === MULTI_DRAW_COUNT ? itemCost10 : itemCost1;
  const missing = Math.max(
    0,
    ticket.count - ServiceMgr.me.getMaterialCount(ticket.materialType, ticket.materialId),
  );
  const { materialType, materialId } = moneyCost1;
  const price = BonusItem.parseFromTypeIdCount(materialType, materialId, missing * moneyCost1.count);
  return { name: ticket.material.name, missing, price };
}
/** Whether the player has enough draws, tickets and diamonds left. */
export const canDraw = (info: LotteryInfo, count: number): boolean =>
  info.left >= count && MatNotEnoughUtil.checkMatEnough(ticketShortage(info, count).price);
/** Draws, if the day has so many draws left. Tickets that are missing are bought for diamonds, after a question. */
export function drawWithConfirm(info: LotteryInfo, count: number, word: string, draw: () => void): void {
  const { left } = info;
  if (left < count) {
    showTip(left > 0 ? `今天还能${word}${left}次` : `今天的${word}次数已用完`);
    return;
  }
  const { name, missing, price } = ticketShortage(info, count);
  if (missing === 0) {
    draw();
    return;
  }
  SystemPanels.showConfirmPanel(
    `${name}不足，是否花费${price.count}钻石购买${name}x${missing}并立即${word}？`,
    () => {
      if (!MatNotEnoughUtil.tryShowMatWayNotEnoughEx([ModuleId.Summon], price)) draw();
    },
  );
}

interface DrawButton extends UIButton {
  ctrl: { selectedIndex: number };
  cost_icon: UIObject;
  lb: UIText;
}
interface DrawScreen extends UIComponent {
  btn_1: DrawButton;
  btn_10: DrawButton;
  btn_help: UIButton;
  btn_check: UIButton;
  lb_remain: UIObject;
  lb_num1: UIObject;
  lb_num2: UIObject;
  img_night: UIObject;
  calm: Transition;
}

export abstract class DrawCntlr<U extends DrawScreen, D = any> extends GameCntlr<U, D> {
  protected abstract readonly pool: number;
  /** The word for drawing that stands in questions to the player. */
  protected abstract readonly word: string;
  protected readonly firstIsFree: boolean = false;
  private _skip = false;
  private _info: LotteryInfo | null = null;
  /** What was drawn and isn't shown yet. */
  private _drawn: BonusWrapper | null = null;

  protected override hasMask(): boolean {
    return false;
  }
  /** Plays the lights, which tell the best quality that was drawn, and then calls `finish`. */
  protected abstract playReveal(best: number): void;
  protected abstract showDrawn(reward: BonusWrapper): void;

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.btn_10.ctrl.selectedIndex = ButtonState.price;
    ui.btn_check.selected = this._skip;
    ui.btn_check.onClick(() => {
      this._skip = ui.btn_check.selected;
    });
    ui.btn_help.onClick(() => this.openModule(ModuleId.LotteryProbability, this.pool));
    ui.btn_1.onClick(this.onOne, this);
    ui.btn_10.onClick(() => {
      const info = this.choice;
      if (info) drawWithConfirm(info, MULTI_DRAW_COUNT, this.word, () => this.draw(MULTI_DRAW_COUNT, false));
    });
  }
  /** Players who leave during the lights, also for another page, see at once what was drawn. */
  protected override onHide(): void {
    this.finish();
  }
  protected override onChildHide(): void {
    this.finish();
  }
  /** Ends the night that falls for the lights. */
  protected endReveal(delay = 0): void {
    if (this.isShow && this.ui.img_night.alpha > 0) this.ui.calm.play(null, 1, delay);
  }
  protected get isDrawing(): boolean {
    return this._drawn !== null;
  }
  /** The pool that can be drawn from; null while a draw is on its way or being shown. */
  private get choice(): LotteryInfo | null {
    return this.isDrawing || lotteryService().isLottery ? null : this._info;
  }
  protected get isVisible(): boolean {
    return this.isShow && this.view.container.visible;
  }

  refreshView(): void {
    const { ui } = this;
    const info = lotteryService().getLotteryInfo(this.pool);
    this._info = info;
    if (!info) return;
    const { cfg, itemCost1, itemCost10 } = info;
    const limits = splitNumbers(cfg.guarant);
    const keys = splitNumbers(cfg.guarantItemsLibrary);
    const left = (i: number): string => String((limits[i] ?? 0) - (info.guaranteeInfo[keys[i]] ?? 0));
    ui.lb_remain.text = `今日剩余次数：${info.left}/${cfg.limitTimes}`;
    ui.lb_num1.text = left(0);
    ui.lb_num2.text = left(1);
    const isFree = info.canAdLottery || this.isPresent;
    for (const [button, cost, count] of [
      [ui.btn_1, itemCost1, 1],
      [ui.btn_10, itemCost10, MULTI_DRAW_COUNT],
    ] as const) {
      showIconPrice(button.cost_icon, button.lb, cost);
      setPayable(button, canDraw(info, count) || (info.left > 0 && count === 1 && isFree), null);
    }
    const face = info.canAdLottery && !this.isPresent ? ButtonState.video : ButtonState.price;
    if (face === ui.btn_1.ctrl.selectedIndex) return;
    ui.btn_1.ctrl.selectedIndex = face;
    // After a free draw the same button has a price: a second tap that was meant for the free one doesn't count.
    LayerManager.instance.stage.pointer.invalidateTarget(ui.btn_1.node);
  }
  /** Whether the draw is a present: every player's first hero is free. */
  private get isPresent(): boolean {
    return this.firstIsFree && (this._info?.totalDrawCount ?? 0) <= 0;
  }

  private onOne(): void {
    const info = this.choice;
    if (!info) return;
    if (this.isPresent) this.draw(1, false);
    else if (info.canAdLottery)
      PlatformUtils.playOrSkipAd(() => this.draw(1, true), null, AdTypeEnum.LOTTERY_FREE);
    else drawWithConfirm(info, 1, this.word, () => this.draw(1, false));
  }
  protected draw(count: number, forAd: boolean): void {
    if (this.isDrawing) return;
    lotteryService().lottery(this.pool, count, forAd, (reward) => {
      this._drawn = reward;
      if (this._skip || !this.isVisible) this.finish();
      else this.playReveal(Math.max(...reward.getAllBonuses().map(colorOf)));
    });
  }
  protected finish(): void {
    const reward = this._drawn;
    if (!reward) return;
    this._drawn = null;
    this.showDrawn(reward);
  }
}
