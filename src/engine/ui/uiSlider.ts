import { type PointerData, PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import type { ComponentItem } from './format';
import { gesture } from './gesture';
import { UIProgressBar } from './uiProgressBar';

export const SLIDER_CHANGED = 'change';

/** A progress bar whose value the player can change. The child "thumb" marks the value. */
export class UISlider extends UIProgressBar {
  /** The stage while the slider is dragged. */
  private _dragStage: Stage | null = null;

  override setupControl(item: ComponentItem): void {
    super.setupControl(item);
    this.node.on(PointerType.DOWN, this.onPress, this);
    this.updateThumb();
  }

  override get value(): number {
    return super.value;
  }
  override set value(value: number) {
    super.value = value;
    this.updateThumb();
  }

  private onPress(event: { data: PointerData }): void {
    const { stage } = this.node;
    // A second finger doesn't start another drag.
    if (!stage || this._dragStage) return;
    this._dragStage = stage;
    // Prevents the container from scrolling during the drag.
    gesture.owner = this;
    this.onMove(event);
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.on(PointerType.UP, this.release, this);
  }

  private onMove(event: { data: PointerData }): void {
    this.dragTo(event.data.stageX, event.data.stageY);
  }

  private release(): void {
    gesture.release(this);
    this._dragStage?.off(PointerType.MOVE, this.onMove, this);
    this._dragStage?.off(PointerType.UP, this.release, this);
    this._dragStage = null;
  }

  override dispose(): void {
    this.release();
    super.dispose();
  }

  private dragTo(stageX: number, stageY: number): void {
    const position = this.globalToLocal(stageX, stageY);
    const fraction = Math.min(1, Math.max(0, position.x / this.width));
    const value = Math.round(this.min + (this.max - this.min) * fraction);
    if (value === this.value) return;
    this.value = value;
    this.fire(SLIDER_CHANGED, value);
  }

  private updateThumb(): void {
    const thumb = this.getChild('thumb');
    if (!thumb) return;
    const fraction = this.max > this.min ? (this.value - this.min) / (this.max - this.min) : 0;
    thumb.x = this.width * fraction - thumb.width / 2;
  }
}
