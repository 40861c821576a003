import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import type { ComponentItem } from './format';
import { gesture } from './gesture';
import { UIProgressBar } from './uiProgressBar';

export const SLIDER_CHANGED = 'change';

/** A bar whose value the player sets; a child named "grip" marks it. */
export class UISlider extends UIProgressBar {
  /** The stage on which it is being moved. */
  private _stage: Stage | null = null;

  override setupExtension(item: ComponentItem): void {
    super.setupExtension(item);
    this.node.on(PointerType.DOWN, this.onPress, this);
    this.placeGrip();
  }

  override get value(): number {
    return super.value;
  }
  override set value(value: number) {
    super.value = value;
    this.placeGrip();
  }

  private onPress(event: { data: any }): void {
    const { stage } = this.node;
    if (!stage || this._stage) return;
    this._stage = stage;
    // What the slider lies on does not scroll meanwhile.
    gesture.owner = this;
    this.onMove(event);
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.on(PointerType.UP, this.release, this);
  }

  private onMove(event: { data: any }): void {
    this.dragTo(event.data.stageX, event.data.stageY);
  }

  private release(): void {
    gesture.release(this);
    this._stage?.off(PointerType.MOVE, this.onMove, this);
    this._stage?.off(PointerType.UP, this.release, this);
    this._stage = null;
  }

  override dispose(): void {
    this.release();
    super.dispose();
  }

  private dragTo(stageX: number, stageY: number): void {
    const at = this.globalToLocal(stageX, stageY);
    const share = Math.min(1, Math.max(0, at.x / this.width));
    const value = Math.round(this.min + (this.max - this.min) * share);
    if (value === this.value) return;
    this.value = value;
    this.fire(SLIDER_CHANGED, value);
  }

  private placeGrip(): void {
    const grip = this.getChild('grip');
    if (!grip) return;
    const share = this.max > this.min ? (this.value - this.min) / (this.max - this.min) : 0;
    grip.x = this.width * share - grip.width / 2;
  }
}
