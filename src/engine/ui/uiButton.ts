import { PointerType } from '../display/pointer';
import { animate } from './animate';
import type { ButtonData, ChildData, ComponentChild, ComponentItem } from './format';
import { UIComponent } from './uiComponent';
import { UIConfig } from './uiConfig';
import type { UIController } from './uiController';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

export const BUTTON_CHANGED = 'stateChanged';
/** Pages of a controller named "button", where the component has one. */
const PAGES = { up: 'up', down: 'down', over: 'over', selectedOver: 'selectedOver', disabled: 'disabled' };
const DOWN_MS = 60;
const UP_MS = 120;

/** A component that is pressed; in check and radio mode it stays chosen. Children named "title" and "icon" are its own. */
export class UIButton extends UIComponent {
  mode: NonNullable<ButtonData['mode']> = 'common';
  /** Absent: the default sound; empty: none. */
  sound: string | undefined;
  down: NonNullable<ButtonData['down']> = 'scale';
  downValue = 0.94;
  /** In check and radio mode: a click changes the state by itself. */
  changeStateOnClick = true;
  selectedTitle = '';
  selectedIcon = '';
  private _title = '';
  private _icon = '';
  private _selected = false;
  private _pressed = false;
  private _over = false;
  private _link: ComponentChild['pageLink'];
  private _stopMotion: (() => void) | null = null;

  override setupExtension(item: ComponentItem): void {
    const data = item.button ?? {};
    this.mode = data.mode ?? 'common';
    this.sound = data.sound;
    this.down = data.down ?? 'scale';
    if (data.downValue !== undefined) this.downValue = data.downValue;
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
    if (this._link) this.followPage();
  }

  get title(): string {
    return this._title;
  }
  set title(value: string) {
    this._title = value ?? '';
    const child = this.getChild('title');
    if (child) child.text = this._selected && this.selectedTitle ? this.selectedTitle : this._title;
    if (this.hasGears) this.gears.store('text');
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
    const child = this.getChild('icon');
    if (child) child.icon = this._selected && this.selectedIcon ? this.selectedIcon : this._icon;
    if (this.hasGears) this.gears.store('icon');
  }
  get titleColor(): string {
    return this.getChild('title')?.color ?? '#ffffff';
  }
  set titleColor(value: string) {
    const child = this.getChild('title');
    if (child) child.color = value;
  }

  get selected(): boolean {
    return this._selected;
  }
  set selected(value: boolean) {
    if (this.mode === 'common' || value === this._selected) return;
    this._selected = value;
    this.showState();
    if (this.selectedTitle) this.title = this._title;
    if (this.selectedIcon) this.icon = this._icon;
    if (value) this.turnPage();
  }

  get relatedController(): UIController | null {
    return this._link && this.parent ? this.parent.getController(this._link.controller) : null;
  }

  override parentPageChanged(controller: UIController): void {
    if (controller.name === this._link?.controller) this.followPage();
  }

  override dispose(): void {
    this._stopMotion?.();
    super.dispose();
  }

  protected override handleGrayedChanged(): void {
    if (!this.getController('button')?.pages.includes(PAGES.disabled)) super.handleGrayedChanged();
    this.showState();
  }

  private followPage(): void {
    const controller = this.relatedController;
    if (controller && this.mode !== 'common') this.selected = controller.selectedIndex === this._link?.page;
  }

  private turnPage(): void {
    const controller = this.relatedController;
    if (controller && !controller.changing) controller.selectedIndex = this._link!.page;
  }

  private onPress(): void {
    this._pressed = true;
    this.showState();
    this.move(this.downValue, DOWN_MS);
    // The finger may leave the button before it is lifted.
    this.node.stage?.once(PointerType.UP, this.onLift, this);
  }

  private onLift(): void {
    if (!this._pressed || this.isDisposed) return;
    this._pressed = false;
    this.showState();
    this.move(1, UP_MS);
  }

  private onHover(event: { type: string }): void {
    this._over = event.type === PointerType.OVER;
    this.showState();
  }

  private onOwnClick(): void {
    if (this.changeStateOnClick) {
      if (this.mode === 'check') this.selected = !this._selected;
      else if (this.mode === 'radio') this.selected = true;
    }
    if (this.mode === 'common') this.turnPage();
    this.playClickSound();
    if (this.mode !== 'common') this.node.fire(BUTTON_CHANGED);
  }

  private playClickSound(): void {
    const sound = this.sound ?? UIConfig.buttonSound;
    if (!sound) return;
    const item = UIPackage.isAddress(sound) ? UIPackage.find(sound)?.item : null;
    if (item?.type === 'sound') UIConfig.playSound(item.file);
    else if (!UIPackage.isAddress(sound)) UIConfig.playSound(sound);
  }

  private showState(): void {
    const controller = this.getController('button');
    if (!controller) return;
    const chosen = this._selected || this._pressed;
    const wanted =
      this.grayed && controller.pages.includes(PAGES.disabled)
        ? PAGES.disabled
        : chosen
          ? this._over && controller.pages.includes(PAGES.selectedOver)
            ? PAGES.selectedOver
            : PAGES.down
          : this._over && controller.pages.includes(PAGES.over)
            ? PAGES.over
            : PAGES.up;
    controller.selectedPage = wanted;
  }

  /** The content gives way under the finger and springs back a little too far. */
  private move(scale: number, ms: number): void {
    if (this.down !== 'scale') return;
    const { container, width, height } = this;
    const from = container.scaleX;
    this._stopMotion?.();
    this._stopMotion = animate({ ms, ease: scale < 1 ? 'quadOut' : 'backOut' }, (share) => {
      const now = from + (scale - from) * share;
      container.scaleX = now;
      container.scaleY = now;
      container.x = (width * (1 - now)) / 2;
      container.y = (height * (1 - now)) / 2;
    });
  }
}

export function isButton(object: UIObject | null): object is UIButton {
  return object instanceof UIButton;
}
