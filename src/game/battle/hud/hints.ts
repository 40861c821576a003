// Hints during a battle: the countdown to a boss, bubbles with rules, and introductions of new monsters.

import type { Node } from '../../../engine/display/node';
import { Ease, Tween } from '../../../framework/utils/tween';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { MonsterVo } from '../../comp/monsterVo';
import { BattleBossTimerComp, BattleBubbleTipsComp, BattleMonReminderComp } from '../../ui/BattleUI';
import { itemUrl } from '../../utils/itemUrl';
import type { UIModel } from '../uiModel';

/** Countdown until a boss appears. */
class BossTimerCntlr extends ComponentCntlr<BattleBossTimerComp> {
  private _endTime = 0;

  /** Shows the countdown until `endTime`. Both times are battle times in ms. */
  startRunTimer(now: number, endTime: number, bossId: number): void {
    this._endTime = endTime;
    this._ui.visible = true;
    this._ui.loader_head.url = new MonsterVo(bossId).getHeadPath();
    this.onTick(now);
  }
  onTick(now: number): void {
    const remainingMs = this._endTime - now;
    if (remainingMs < 0) this._ui.visible = false;
    else this._ui.loader_num.url = itemUrl(`BattleUI/DaoJiShi_${Math.ceil(remainingMs / 1000)}`);
  }
}
export class B_BattleBossTimerComp extends withCntlr(BattleBossTimerComp, BossTimerCntlr) {}

const BUBBLE_DURATION_MS = 10_000;
const HIDE_ANIMATION_MS = 500;

export interface Bubble {
  x: number;
  y: number;
  tips: string;
  /** Battle time at which the bubble appeared. */
  tick: number;
  gridType: number;
}

/** Bubble that explains a rule. Closes after a tap or a timeout. */
class BubbleCntlr extends ComponentCntlr<BattleBubbleTipsComp, Bubble> {
  /** Number of bubbles that were closed, by a tap or after their timeout. */
  okCount = 0;
  private _uiModel: UIModel | null = null;
  private _isHiding = false;

  protected override onInited(): void {
    this._ui.onClick(this.hide, this);
  }
  /** Must be called before the first `refresh`, which adds the bubble to this view. */
  setUIModel(ui: UIModel): void {
    this._uiModel = ui;
  }
  protected override onRefresh(): void {
    const { x, y, tips, gridType } = this._data;
    const node = this._ui.displayObject;
    Tween.removeTweens(node);
    this._isHiding = false;
    node.scaleX = node.scaleY = 1;
    this._ui.txt_info.text = tips;
    // Don't use `setXY`: the layout grid only moves the node, so `setXY` might see no change.
    [node.x, node.y] = [x, y];
    this._uiModel?.addUIView('sceneUI', node);
    this._uiModel?.addGridObject(node, gridType);
  }
  get isShown(): boolean {
    return this._ui.displayObject.parent !== null;
  }
  onTick(time: number): void {
    if (this._data && this.isShown && time >= this._data.tick + BUBBLE_DURATION_MS) this.hide();
  }
  /** Shrinks the bubble, and counts it as closed. */
  private hide(): void {
    if (this._isHiding) return;
    this._isHiding = true;
    this.okCount++;
    const node: Node = this._ui.displayObject;
    Tween.get(node)
      .to({ scaleX: 0, scaleY: 0 }, HIDE_ANIMATION_MS, Ease.sineInOut)
      .call(() => node.removeFromParent());
  }
  protected override onDispose(): void {
    Tween.removeTweens(this._ui.displayObject);
  }
}
export class B_BattleBubbleTipsComp extends withCntlr(BattleBubbleTipsComp, BubbleCntlr) {}

const INTRODUCTION_DURATION_MS = 5000;

/** Introduces new monsters, one after another. Some names call an introduction a reminder. */
class IntroductionCntlr extends ComponentCntlr<BattleMonReminderComp> {
  private readonly _queuedIds: number[] = [];
  /** Battle time at which the visible introduction expires. Null if none is visible. */
  private _hideTime: number | null = null;
  private _time = 0;
  /** Battle time until which the countdown to a boss replaces the introductions. */
  private _blockedUntil = 0;
  private _startPosition = { x: 0, y: 0 };
  /** Button to whose position, its top left corner, the introduction shrinks when it closes. */
  targetButton: { x: number; y: number } | null = null;

  protected override onInited(): void {
    this._ui.visible = false;
    this._ui.onClick(() => {
      if (this._hideTime === null) return;
      this._hideTime = this._time;
      this.updateQueue();
    });
  }
  setXY(x: number, y: number): void {
    this._startPosition = { x, y };
  }
  /** Hides introductions until a battle time. New ones are queued. */
  hideUntil(endTime: number): void {
    this._blockedUntil = endTime;
    if (this._hideTime !== null) this._hideTime = this._time;
  }
  addReminder(id: number): void {
    this._queuedIds.push(id);
  }
  /** `time` is the battle time in ms. */
  onTick(time: number): void {
    this._time = time;
    this.updateQueue();
  }
  /** Shows the next introduction when the current one has expired, or closes the last one. */
  private updateQueue(): void {
    if (this._hideTime !== null && this._time < this._hideTime) return;
    const id = this._time < this._blockedUntil ? undefined : this._queuedIds.shift();
    if (id !== undefined) {
      this._hideTime = this._time + INTRODUCTION_DURATION_MS;
      this.showMonster(id);
    } else if (this._hideTime !== null) {
      this._hideTime = null;
      this.playCloseAnimation();
    }
  }
  private showMonster(id: number): void {
    const monster = new MonsterVo(id);
    Tween.removeTweens(this._ui);
    this._ui.setXY(this._startPosition.x, this._startPosition.y);
    this._ui.setScale(1, 1);
    this._ui.visible = true;
    this._ui.loader_head.url = monster.getHeadPath();
    this._ui.loader_career.url = monster.getJobIcon();
    this._ui.txt_desc.text = monster.getMonsterDesc();
    this._ui.txt_career.text = monster.getMonsterDesc1();
  }
  private playCloseAnimation(): void {
    const { x, y } = this.targetButton ?? this._startPosition;
    Tween.get(this._ui)
      .to({ x, y, scaleX: 0, scaleY: 0 }, HIDE_ANIMATION_MS, Ease.sineInOut)
      .call(() => {
        this._ui.visible = false;
      });
  }
  protected override onDispose(): void {
    Tween.removeTweens(this._ui);
  }
}
export class B_BattleMonReminderComp extends withCntlr(BattleMonReminderComp, IntroductionCntlr) {}
