import { PointerType } from '../display/pointer';
import type { ComponentItem } from './format';
import { UIProgressBar } from './uiProgressBar';

export const SLIDER_CHANGED = 'change';

/** A bar whose value the player sets; a child named "grip" marks it. */
export class UISlider extends UIProgressBar {
  private _dragging = false;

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
    if (!stage) return;
    this._dragging = true;
    this.follow(event.data.stageX, event.data.stageY);
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.once(PointerType.UP, this.onLift, this);
    event.data.stop();
  }

  private onMove(event: { data: any }): void {
    if (this._dragging) this.follow(event.data.stageX, event.data.stageY);
  }

  private onLift(): void {
    this._dragging = false;
    this.node.stage?.off(PointerType.MOVE, this.onMove, this);
  }

  private follow(stageX: number, stageY: number): void {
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
