import type { WeeklyTargetRewardRow } from '../../../data/rows';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Ease, Tween } from '../../../framework/utils/tween';
import { type BaseView, ViewMgr } from '../../../projectCore/modules/baseView';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { WeeklyTargetScoreBinder, WeeklyTargetScoreMain } from '../../ui/WeeklyTargetScore';

const PROGRESS_ANIMATION_MS = 1200;
const FADE_MS = 600;

/** A change of the score, and the target that it counts towards. */
interface ScoreChange {
  oldScore: number;
  currScore: number;
  task: WeeklyTargetRewardRow;
}

/** Briefly shows the progress towards the weekly target. `_data` is the change that is displayed. */
export class WeeklyTargetScoreCntlr extends GameCntlr<WeeklyTargetScoreMain, ScoreChange> {
  /** The displayed score, which a tween changes. */
  private _animatedScore = { score: 0 };
  /** Points for the next target, shown after the message that this one is reached. */
  private _nextChange: ScoreChange | null = null;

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
    this._nextChange = null;
    this.showProgress(this._data);
  }
  /** Called when more points arrive while the message is visible. */
  addPoints(change: ScoreChange): void {
    if (change.task === this._data.task)
      this.showProgress({ ...change, oldScore: this._animatedScore.score });
    else this._nextChange = change;
  }
  private showProgress(change: ScoreChange): void {
    const { ui } = this;
    this.stop();
    this._data = change;
    this._animatedScore = { score: change.oldScore };
    ui.alpha = 1;
    ui.c1.selectedState = 'counting';
    ui.txt_name.text = change.task.des;
    this.updateBar();
    this.animateBar();
  }
  private updateBar(): void {
    const { ui } = this;
    const { score } = this._animatedScore;
    const { demand: targetScore } = this._data.task;
    ui.bar_progress.value = (100 * score) / targetScore;
    ui.txt_progress.text = `${Math.ceil(score)}/${targetScore}`;
  }
  private animateBar(): void {
    const { ui } = this;
    const { currScore, task } = this._data;
    const onUpdate = (): void => {
      if (!ui.isDisposed) this.updateBar();
    };
    Tween.get(this._animatedScore)
      .to({ score: Math.min(currScore, task.demand) }, PROGRESS_ANIMATION_MS, /* ease */ undefined, onUpdate)
      .call(() => {
        if (!ui.isDisposed) this.fadeOut(currScore >= task.demand);
      });
  }
  private fadeOut(isReached: boolean): void {
    const { ui } = this;
    ui.c1.selectedState = isReached ? 'reached' : 'counting';
    // Players get more time to read that the target is reached.
    Tween.get(ui)
      .to({ alpha: 0 }, isReached ? 2 * FADE_MS : FADE_MS, Ease.quadIn)
      .call(() => {
        const nextChange = this._nextChange;
        this._nextChange = null;
        if (nextChange) this.showProgress(nextChange);
        else this.closeMe();
      });
  }
  protected override onHide(): void {
    this.stop();
  }
  private stop(): void {
    Tween.removeTweens(this._animatedScore);
    if (this._ui) Tween.removeTweens(this._ui);
  }
}
/** Isn't a panel: announcements don't wait for it, and "back" applies to the screen below. */
export class WeeklyTargetScoreModule extends screenModule(WeeklyTargetScoreCntlr) {
  override reopen(change: ScoreChange): void {
    if (this.isLoading) super.reopen(change);
    else this.cntlr!.addPoints(change);
  }
  override onAddViewToLayer(view: BaseView): void {
    ViewMgr.me.addSubView(this.moduleID, view);
    LayerManager.instance.get2dLayerByType(view.layerType).addChild(view.container);
  }
}
