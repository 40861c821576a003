// A drum with the effects of gems: they roll past until the new one stays.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { GemData } from '../../../data/equipData';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { GemPropRollComp } from '../../ui/GemWash';

const ROW_HEIGHT = 58;
const MAX_TEXTS = 8;
const ROLL_ROUNDS = 3;
const STEP_MS = 70;
const STEP_PAUSE_MS = 90;
const STEPS = (MAX_TEXTS - 1) * ROLL_ROUNDS;

/** The old effect, some others by chance, and the new one last. Gems that know few effects have fewer texts. */
function rollTexts(type: number, quality: number, from: number, to: number): string[] {
  const all = GemData.getGemTotalEffect(type, quality);
  const others = all.filter(({ id }) => id !== from && id !== to);
  const between = Array.from(
    { length: Math.min(MAX_TEXTS - 2, others.length) },
    () => others.splice(Math.floor(Math.random() * others.length), 1)[0].desc,
  );
  return [GemData.describeEntry(from, quality), ...between, GemData.describeEntry(to, quality)];
}

class EffectRollCntlr extends CompCntlr<GemPropRollComp> implements IFrameListener {
  private _texts: string[] = [];
  private _steps = 0;
  private _time = 0;

  private get cells(): any[] {
    const { scrollCell_0, scrollCell_1, scrollCell_2 } = this._ui;
    return [scrollCell_0, scrollCell_1, scrollCell_2];
  }
  get running(): boolean {
    return this._texts.length > 0;
  }
  setEffectDesc(text: string): void {
    this.stop();
    this.cells.forEach((cell, i) => {
      cell.y = i * ROW_HEIGHT;
      cell.txt_effect.text = i === 0 ? text : '';
    });
  }
  scrollTo(type: number, quality: number, from: number, to: number): void {
    this.stop();
    this._texts = rollTexts(type, quality, from, to);
    this._steps = Math.min(STEPS, (this._texts.length - 1) * ROLL_ROUNDS);
    this._time = 0;
    EnterFrameDispatcher.instance.on(this);
  }
  onEnterFrame(elapsed: number): void {
    this._time += elapsed;
    const step = this._time / (STEP_MS + STEP_PAUSE_MS);
    if (step >= this._steps) {
      this.setEffectDesc(this._texts.at(-1) ?? '');
      return;
    }
    const first = Math.floor(step);
    const moved = Math.min(1, ((step - first) * (STEP_MS + STEP_PAUSE_MS)) / STEP_MS);
    const { length } = this._texts;
    this.cells.forEach((cell, i) => {
      const last = first + i >= this._steps;
      cell.txt_effect.text = last ? this._texts[length - 1] : this._texts[(first + i) % length];
      cell.y = (i - moved) * ROW_HEIGHT;
    });
  }
  private stop(): void {
    this._texts = [];
    EnterFrameDispatcher.instance.off(this);
  }
  protected override onDispose(): void {
    this.stop();
  }
}
export class M_GemPropRollComp extends withCntlr(GemPropRollComp, EffectRollCntlr) {}
