// Tells for a moment how much nearer the player has come to the target of the week.

import type { CirculateWeekRewardSettingRow } from '../../../data/rows';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Ease, Tween } from '../../../framework/utils/tween';
import { type BaseView, ViewMgr } from '../../../projectCore/modules/baseView';
import { GameCntlr } from '../../framework/gameCntlr';
import { screenModule } from '../../framework/screenModule';
import { WeeklyTargetScoreBinder, WeeklyTargetScoreMain } from '../../ui/WeeklyTargetScore';

const GROW_MS = 1200;
const FADE_MS = 600;
const Page = { reached: 0, counting: 1 } as const;

interface Score {
  oldScore: number;
  currScore: number;
  task: CirculateWeekRewardSettingRow;
}

export class WeeklyTargetScoreCntlr extends GameCntlr<WeeklyTargetScoreMain, Score> {
  private _state = { score: 0 };
  /** Points towards the next target, which wait until the player has read that he has reached this one. */
  private _next: Score | null = null;

  constructor() {
    super(WeeklyTargetScoreMain);
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    WeeklyTargetScoreBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    this.ui.touchable = false;
  }
  protected override onShow(): void {
    this._next = null;
    this.count(this._data);
  }
  /** More points have come while the tip is there. */
  addPoints(points: Score): void {
    if (points.task === this._data.task) this.count({ ...points, oldScore: this._state.score });
    else this._next = points;
  }
  private count(points: Score): void {
    const { ui } = this;
    const { oldScore, currScore, task } = points;
    const { demand, des } = task;
    const reached = currScore >= demand;
    this.stop();
    this._data = points;
    const state = { score: oldScore };
    this._state = state;
    const draw = (): void => {
      ui.bar_progress.value = (100 * state.score) / demand;
      ui.txt_progress.text = `${Math.ceil(state.score)}/${demand}`;
    };
    ui.alpha = 1;
    ui.c1.selectedIndex = Page.counting;
    ui.txt_name.text = des;
    draw();
    Tween.get(state)
      .to({ score: Math.min(currScore, demand) }, GROW_MS, undefined, () => {
        if (!ui.isDisposed) draw();
      })
      .call(() => {
        if (ui.isDisposed) return;
        ui.c1.selectedIndex = reached ? Page.reached : Page.counting;
        Tween.get(ui)
          .to({ alpha: 0 }, reached ? 2 * FADE_MS : FADE_MS, Ease.quadIn)
          .call(() => {
            const next = this._next;
            this._next = null;
            if (next) this.count(next);
            else this.closeMe();
          });
      });
  }
  protected override onHide(): void {
    this.stop();
  }
  private stop(): void {
    Tween.removeTweens(this._state);
    if (this._ui) Tween.removeTweens(this._ui);
  }
}
/** No window, so nothing waits for its end, and "back" means what lies below. */
export class WeeklyTargetScoreModule extends screenModule(WeeklyTargetScoreCntlr) {
  override reopen(points: Score): void {
    if (this.isLoading) super.reopen(points);
    else this.cntlr!.addPoints(points);
  }
  override onAddViewToLayer(view: BaseView): void {
    ViewMgr.me.addSubView(this.moduleID, view);
    LayerManager.instance.get2dLayerByType(view.layerType).addChild(view.container);
  }
}
