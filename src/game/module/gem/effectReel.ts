// A reel like that of a slot machine, which scrolls through gem effects and stops at the new one.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { GemData } from '../../../data/equipData';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { GemPropRollComp } from '../../ui/GemWash';

const ROW_HEIGHT = 58;
const MAX_TEXTS = 8;
/** How often all texts scroll past. */
const REEL_ROUNDS = 3;
/** Time in which one text scrolls to the next. A pause of `STEP_PAUSE_MS` follows. */
const STEP_MS = 70;
const STEP_PAUSE_MS = 90;

/** Returns the old effect, random others, and the gem's new effect last. Gems with few effects have fewer texts. */
function createReelTexts(
  { type, quality, entryId: newEffect }: UserGemMaterial,
  oldEffect: number,
): string[] {
  const allEffects = GemData.getGemTotalEffect(type, quality);
  const candidates = allEffects.filter(({ id }) => id !== oldEffect && id !== newEffect);
  // Removes each chosen effect from the candidates, so that none is chosen twice.
  const randomTexts = Array.from(
    { length: Math.min(MAX_TEXTS - 2, candidates.length) },
    () => candidates.splice(Math.floor(Math.random() * candidates.length), 1)[0].desc,
  );
  return [
    GemData.describeEffect(oldEffect, quality),
    ...randomTexts,
    GemData.describeEffect(newEffect, quality),
  ];
}

/** Scrolls three rows, whose texts change after each step. */
class EffectReelCntlr extends ComponentCntlr<GemPropRollComp> implements IFrameListener {
  private _texts: string[] = [];
  private _stepCount = 0;
  private _elapsedMs = 0;

  private get cells() {
    const { scrollCell_0, scrollCell_1, scrollCell_2 } = this._ui;
    return [scrollCell_0, scrollCell_1, scrollCell_2];
  }
  get isSpinning(): boolean {
    return this._texts.length > 0;
  }
  /** Shows an effect without animation. */
  setEffectDesc(text: string): void {
    this.stop();
    this.cells.forEach((cell, i) => {
      cell.y = i * ROW_HEIGHT;
      cell.txt_effect.text = i === 0 ? text : '';
    });
  }
  /** Starts the animation, which ends with the new effect of the gem. */
  scrollTo(gem: UserGemMaterial, oldEffect: number): void {
    this.stop();
    this._texts = createReelTexts(gem, oldEffect);
    this._stepCount = (this._texts.length - 1) * REEL_ROUNDS;
    this._elapsedMs = 0;
    EnterFrameDispatcher.instance.on(this);
  }
  onEnterFrame(elapsed: number): void {
    this._elapsedMs += elapsed;
    const step = this._elapsedMs / (STEP_MS + STEP_PAUSE_MS);
    if (step >= this._stepCount) {
      this.setEffectDesc(this._texts.at(-1) ?? '');
      return;
    }
    // Each step scrolls by one row, and then pauses. `offset` is the scrolled part of a row.
    const firstIndex = Math.floor(step);
    const offset = Math.min(1, ((step - firstIndex) * (STEP_MS + STEP_PAUSE_MS)) / STEP_MS);
    const { length } = this._texts;
    this.cells.forEach((cell, i) => {
      const isFinal = firstIndex + i >= this._stepCount;
      cell.txt_effect.text = isFinal ? this._texts[length - 1] : this._texts[(firstIndex + i) % length];
      cell.y = (i - offset) * ROW_HEIGHT;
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
export class M_GemPropRollComp extends withCntlr(GemPropRollComp, EffectReelCntlr) {}
