// Tells for a moment how much nearer the player has come to the target of the week.

import type { CirculateWeekRewardSettingRow } from '../../../data/rows';
import { Tween } from '../../../framework/utils/tween';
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
  protected override onShow(): void {
    const { ui } = this;
    const { oldScore, currScore, task } = this._data;
    const { demand, des } = task;
    const reached = currScore >= demand;
    this.stop();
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
          .to({ alpha: 0 }, reached ? 2 * FADE_MS : FADE_MS)
          .call(() => this.closeMe());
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
export const WeeklyTargetScoreModule = screenModule(WeeklyTargetScoreCntlr);
