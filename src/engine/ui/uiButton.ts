import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import { animate, Ease } from './animate';
import type { ButtonData, ComponentItem, UIComponentData } from './format';
import { gesture } from './gesture';
import type { StateController } from './stateController';
import { UIComponent } from './uiComponent';
import { playSound, UIConfig } from './uiConfig';

const BUTTON_CHANGED = 'stateChanged';
/** Fired when a press ends in any way: release, leaving the button, scroll, cancellation or disposal. */
export const PRESS_ENDED = 'pressEnded';

const PRESS_MS = 60;
const RELEASE_MS = 120;
/** A released button briefly grows to this scale. */
const RELEASE_SCALE = 1.04;
/** Fraction of `RELEASE_MS` after which the button has reached this scale. */
const PEAK_PROGRESS = 0.6;
const DEFAULT_PRESS_EFFECT_VALUES = { none: 0, scale: 0.94, dark: 0.2 };

/** Returns black with an opacity, as 0xaarrggbb. */
const blackWithOpacity = (opacity: number): number => ((opacity * 255) << 24) >>> 0;

/** A button. In check and radio mode, it can be selected. Its children "title" and "icon" show its text and icon. */
export class UIButton extends UIComponent {
  mode: NonNullable<ButtonData['mode']> = 'common';
  /** "ui://" URL or path. Absent: the default sound. Empty: no sound. */
  sound: string | undefined;
  pressEffect: NonNullable<ButtonData['pressEffect']> = 'scale';
  /** Scale while pressed, or opacity of the black overlay. */
  pressEffectValue = DEFAULT_PRESS_EFFECT_VALUES.scale;
  /** In check and radio mode: true if a click changes `selected`. */
  changeStateOnClick = true;
  selectedTitle = '';
  selectedIcon = '';
  private _title = '';
  private _icon = '';
  private _selected = false;
  private _isHovered = false;
  private _stateLink: UIComponentData['stateLink'];
  /** The stage while the button is pressed. */
  private _pressedStage: Stage | null = null;
  private _stopAnimation: (() => void) | null = null;
  private readonly _onRelease = () => this.release(RELEASE_SCALE);
  private readonly _onCancel = () => this.release(/* peakScale */ 1);

  override setupControl(item: ComponentItem): void {
    const data = item.button ?? {};
    this.mode = data.mode ?? 'common';
    this.sound = data.sound;
    this.pressEffect = data.pressEffect ?? 'scale';
    this.pressEffectValue = data.pressEffectValue ?? DEFAULT_PRESS_EFFECT_VALUES[this.pressEffect];
    this._title = this.getChild('title')?.text ?? '';
    this._icon = this.getChild('icon')?.icon ?? '';
    this.node.on(PointerType.DOWN, this.onPress, this);
    this.node.on(PointerType.OVER, this.onHover, this);
    this.node.on(PointerType.OUT, this.onHover, this);
    this.node.on(PointerType.CLICK, this.handleClick, this);
    this.showState();
  }

  override setupAfterSiblings(data: UIComponentData): void {
    super.setupAfterSiblings(data);
    if (data.selectedTitle) this.selectedTitle = data.selectedTitle;
    if (data.selectedIcon) this.selectedIcon = data.selectedIcon;
    this._stateLink = data.stateLink;
    if (data.checked) this.selected = true;
    if (this._stateLink) this.syncSelected();
  }

  get title(): string {
    return this._title;
  }
  set title(value: string) {
    this._title = String(value ?? '');
    this.showTitle();
    this.storeInState('text');
  }
  override get text(): string {
    return this._title;
  }
  override set text(value: string | null) {
    this.title = value ?? '';
  }
  override get icon(): string {
    return this._icon;
  }
  override set icon(value: string | null) {
    this._icon = value ?? '';
    this.showIcon();
    this.storeInState('icon');
  }

  get selected(): boolean {
    return this._selected;
  }
  set selected(value: boolean) {
    if (this.mode === 'common' || value === this._selected) return;
    this._selected = value;
    this.showState();
    if (this.selectedTitle) this.showTitle();
    if (this.selectedIcon) this.showIcon();
    this.selectLinkedState();
  }

  get relatedController(): StateController | null {
    return this._stateLink && this.parent ? this.parent.getController(this._stateLink.controller) : null;
  }

  override onParentStateChanged(controller: StateController): void {
    if (controller.name === this._stateLink?.controller) this.syncSelected();
  }

  override dispose(): void {
    this.endPress();
    this._stopAnimation?.();
    super.dispose();
  }

  protected override handleGrayedChanged(): void {
    if (!this.getController('button')?.states.includes('disabled')) super.handleGrayedChanged();
    this.showState();
  }

  private syncSelected(): void {
    const controller = this.relatedController;
    if (controller && this.mode !== 'common')
      this.selected = controller.selectedIndex === this._stateLink?.state;
  }

  private selectLinkedState(): void {
    const controller = this.relatedController;
    if (!controller || controller.isChanging) return;
    const { state: linkedIndex } = this._stateLink!;
    if (this._selected || this.mode === 'common') {
      controller.selectedIndex = linkedIndex;
      return;
    }
    // Deselecting a check button selects state 0, or state 1 if state 0 is linked.
    if (this.mode === 'check' && controller.selectedIndex === linkedIndex)
      controller.selectedIndex = linkedIndex === 0 ? 1 : 0;
  }

  private onPress(): void {
    const { stage } = this.node;
    if (!stage || this._pressedStage) return;
    this._pressedStage = stage;
    // The release may happen outside the button, or the press may turn into a scroll.
    stage.on(PointerType.UP, this._onRelease);
    gesture.onCancel(this._onCancel);
    this.showState();
    if (this.pressEffect === 'dark') this.container.setMixedColor(blackWithOpacity(this.pressEffectValue));
    else if (this.pressEffect === 'scale')
      this.animateScale(PRESS_MS, (from, progress) => from + (this.pressEffectValue - from) * progress);
  }

  private release(peakScale: number): void {
    if (!this._pressedStage) return;
    this.endPress();
    this.showState();
    if (this.pressEffect === 'dark') this.container.setMixedColor(0);
    else if (this.pressEffect === 'scale')
      this.animateScale(RELEASE_MS, (from, progress) => {
        if (progress < PEAK_PROGRESS)
          return from + (peakScale - from) * Ease.sineOut(progress / PEAK_PROGRESS);
        const progressAfterPeak = (progress - PEAK_PROGRESS) / (1 - PEAK_PROGRESS);
        return peakScale + (1 - peakScale) * Ease.sineInOut(progressAfterPeak);
      });
  }

  private endPress(): void {
    if (!this._pressedStage) return;
    this._pressedStage.off(PointerType.UP, this._onRelease);
    gesture.offCancel(this._onCancel);
    this._pressedStage = null;
    this.fire(PRESS_ENDED);
  }

  private onHover(event: { type: string }): void {
    this._isHovered = event.type === PointerType.OVER;
    if (!this._isHovered) this.release(/* peakScale */ 1);
    this.showState();
  }

  private handleClick(): void {
    if (this.mode === 'common') this.selectLinkedState();
    else if (this.changeStateOnClick) this.selected = this.mode === 'radio' || !this._selected;
    playSound(this.sound ?? UIConfig.buttonSound);
    if (this.mode !== 'common') this.node.fire(BUTTON_CHANGED);
  }

  private showTitle(): void {
    const child = this.getChild('title');
    if (child) child.text = (this._selected && this.selectedTitle) || this._title;
  }
  private showIcon(): void {
    const child = this.getChild('icon');
    if (child) child.icon = (this._selected && this.selectedIcon) || this._icon;
  }

  /** Updates the controller named "button", if there is one. */
  private showState(): void {
    const controller = this.getController('button');
    if (!controller) return;
    const isDown = this._selected || this._pressedStage !== null;
    const matchingStates: string[] = [];
    if (this.grayed) matchingStates.push('disabled');
    if (this._isHovered) matchingStates.push(isDown ? 'selectedOver' : 'over');
    matchingStates.push(isDown ? 'down' : 'up');
    // Most buttons define only some of the states.
    const state = matchingStates.find((name) => controller.states.includes(name));
    if (state) controller.selectedState = state;
  }

  /** Scales the content around the centre of the button. */
  private animateScale(ms: number, getScale: (from: number, progress: number) => number): void {
    const { container, width, height } = this;
    const from = container.scaleX;
    this._stopAnimation?.();
    this._stopAnimation = animate({ ms, ease: 'linear' }, (progress) => {
      const scale = getScale(from, progress);
      container.scaleX = container.scaleY = scale;
      container.x = (width * (1 - scale)) / 2;
      container.y = (height * (1 - scale)) / 2;
    });
  }

  // All below is unused so far, meant for buttons whose text changes colour.
  get titleColor(): string {
    return this.getChild('title')?.color ?? '#ffffff';
  }
  set titleColor(value: string) {
    const child = this.getChild('title');
    if (child) child.color = value;
  }
}
