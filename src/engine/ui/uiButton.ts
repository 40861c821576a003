import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import { animate, EASE } from './animate';
import type { ButtonData, ChildData, ComponentChild, ComponentItem } from './format';
import { gesture } from './gesture';
import { UIComponent } from './uiComponent';
import { playSound, UIConfig } from './uiConfig';
import type { UIController } from './uiController';

const BUTTON_CHANGED = 'stateChanged';
/**
 * However a press on the button ends: lifted, slid off, scrolled, taken away by the system, or gone with its screen.
 */
export const PRESS_ENDED = 'letGo';

const DOWN_MS = 60;
const UP_MS = 120;
/** A released button jumps up to this size before it rests. */
const RELEASE_SCALE = 1.04;
const DOWN_VALUE = { none: 0, scale: 0.94, dark: 0.2 };

/**
 * A component that is pressed; in check and radio mode it stays chosen. Children named "title" and "icon" are its own.
 */
export class UIButton extends UIComponent {
  mode: NonNullable<ButtonData['mode']> = 'common';
  /** Absent: the default sound; empty: none. */
  sound: string | undefined;
  down: NonNullable<ButtonData['down']> = 'scale';
  /** Size while pressed, or share of black. */
  downValue = DOWN_VALUE.scale;
  /** In check and radio mode: a click changes the state by itself. */
  changeStateOnClick = true;
  selectedTitle = '';
  selectedIcon = '';
  private _title = '';
  private _icon = '';
  private _selected = false;
  private _over = false;
  private _link: ComponentChild['pageLink'];
  /** The stage on which it is being pressed. */
  private _pressedOn: Stage | null = null;
  private _stopMotion: (() => void) | null = null;
  private readonly _lift = () => this.release(RELEASE_SCALE);
  private readonly _cancel = () => this.release(1);

  override setupExtension(item: ComponentItem): void {
    const data = item.button ?? {};
    this.mode = data.mode ?? 'common';
    this.sound = data.sound;
    this.down = data.down ?? 'scale';
    this.downValue = data.downValue ?? DOWN_VALUE[this.down];
    this._title = this.getChild('title')?.text ?? '';
    this._icon = this.getChild('icon')?.icon ?? '';
    this.node.on(PointerType.DOWN, this.onPress, this);
    this.node.on(PointerType.OVER, this.onHover, this);
    this.node.on(PointerType.OUT, this.onHover, this);
    this.node.on(PointerType.CLICK, this.onOwnClick, this);
    this.showState();
  }

  override setupAfterSiblings(data: ChildData): void {
    super.setupAfterSiblings(data);
    const child = data as ComponentChild;
    if (child.selectedTitle) this.selectedTitle = child.selectedTitle;
    if (child.selectedIcon) this.selectedIcon = child.selectedIcon;
    this._link = child.pageLink;
    if (child.checked) this.selected = true;
    if (this._link) this.syncWithPage();
  }

  get title(): string {
    return this._title;
  }
  set title(value: string) {
    this._title = String(value ?? '');
    this.showTitle();
    if (this.hasGears) this.gears.storeValue('text');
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
    if (this.hasGears) this.gears.storeValue('icon');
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
    this.selectLinkedPage();
  }

  get relatedController(): UIController | null {
    return this._link && this.parent ? this.parent.getController(this._link.controller) : null;
  }

  override onParentPageChanged(controller: UIController): void {
    if (controller.name === this._link?.controller) this.syncWithPage();
  }

  override dispose(): void {
    this.endPress();
    this._stopMotion?.();
    super.dispose();
  }

  protected override handleGrayedChanged(): void {
    if (!this.getController('button')?.pages.includes('disabled')) super.handleGrayedChanged();
    this.showState();
  }

  private syncWithPage(): void {
    const controller = this.relatedController;
    if (controller && this.mode !== 'common') this.selected = controller.selectedIndex === this._link?.page;
  }

  private selectLinkedPage(): void {
    const controller = this.relatedController;
    if (!controller || controller.changing) return;
    const { page } = this._link!;
    if (this._selected || this.mode === 'common') controller.selectedIndex = page;
    // A switch between two pages.
    else if (this.mode === 'check' && controller.selectedIndex === page)
      controller.selectedIndex = page === 0 ? 1 : 0;
  }

  private onPress(): void {
    const { stage } = this.node;
    if (!stage || this._pressedOn) return;
    this._pressedOn = stage;
    // The finger may leave the button before it is lifted, or scroll what the button lies on.
    stage.on(PointerType.UP, this._lift);
    gesture.onCancel(this._cancel);
    this.showState();
    if (this.down === 'dark') this.container.setMixedColor(((this.downValue * 255) << 24) >>> 0);
    else if (this.down === 'scale')
      this.move(DOWN_MS, (from, share) => from + (this.downValue - from) * share);
  }

  private release(jump: number): void {
    if (!this._pressedOn) return;
    this.endPress();
    this.showState();
    if (this.down === 'dark') this.container.setMixedColor(0);
    else if (this.down === 'scale')
      this.move(UP_MS, (from, share) =>
        share < 0.6
          ? from + (jump - from) * EASE.sineOut(share / 0.6)
          : jump + (1 - jump) * EASE.sineInOut((share - 0.6) / 0.4),
      );
  }

  private endPress(): void {
    if (!this._pressedOn) return;
    this._pressedOn.off(PointerType.UP, this._lift);
    gesture.offCancel(this._cancel);
    this._pressedOn = null;
    this.fire(PRESS_ENDED);
  }

  private onHover(event: { type: string }): void {
    this._over = event.type === PointerType.OVER;
    if (!this._over) this.release(1);
    this.showState();
  }

  private onOwnClick(): void {
    if (this.mode === 'common') this.selectLinkedPage();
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

  /** Turns a controller named "button" to the first page that it has for the state. */
  private showState(): void {
    const controller = this.getController('button');
    if (!controller) return;
    const chosen = this._selected || this._pressedOn !== null;
    const wanted = [
      this.grayed && 'disabled',
      this._over && (chosen ? 'selectedOver' : 'over'),
      chosen ? 'down' : 'up',
    ];
    const page = wanted.find((name) => name && controller.pages.includes(name));
    if (page) controller.selectedPage = page;
  }

  /** The content gets smaller and larger around the button's middle. */
  private move(ms: number, size: (from: number, share: number) => number): void {
    const { container, width, height } = this;
    const from = container.scaleX;
    this._stopMotion?.();
    this._stopMotion = animate({ ms, ease: 'linear' }, (share) => {
      const scale = size(from, share);
      container.scaleX = container.scaleY = scale;
      container.x = (width * (1 - scale)) / 2;
      container.y = (height * (1 - scale)) / 2;
    });
  }

  // Unused so far: for buttons whose words change their colour.
  get titleColor(): string {
    return this.getChild('title')?.color ?? '#ffffff';
  }
  set titleColor(value: string) {
    const child = this.getChild('title');
    if (child) child.color = value;
  }
}
