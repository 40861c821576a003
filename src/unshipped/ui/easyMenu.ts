// For screens with tabs, which are the children of a container. A selected tab shows another layer.

import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIObject } from '../../engine/ui/uiObject';

type MenuCallback = (button: MenuBtnComp, index: number) => void;

export class MenuBtnComp {
  type: unknown;
  data: unknown;
  private _isSelected = false;
  private _selectedLayer: UIObject | null = null;
  private _defaultLayer: UIObject | null = null;
  private _hidesDefaultLayer = false;

  constructor(
    readonly owner: UIComponent,
    readonly index: number,
    private readonly _onPress: (button: MenuBtnComp) => void,
  ) {
    this.type = index;
    owner.onClick(this.onClick, this);
  }
  private onClick(): void {
    this._onPress(this);
  }
  dispose(): void {
    if (!this.owner.isDisposed) this.owner.offClick(this.onClick, this);
  }
  get visible(): boolean {
    return this.owner.visible;
  }
  set visible(isVisible: boolean) {
    this.owner.visible = isVisible;
  }
  /** Sets the layers by child index. With `hidesDefaultLayer`, only one of them is visible at a time. */
  layout(hidesDefaultLayer: boolean, selectedLayer: number, defaultLayer: number): void {
    this._hidesDefaultLayer = hidesDefaultLayer;
    this._selectedLayer = this.owner.children[selectedLayer] ?? null;
    this._defaultLayer = this.owner.children[defaultLayer] ?? null;
    this.updateLayers();
  }
  select(isSelected: boolean): void {
    this._isSelected = isSelected;
    this.updateLayers();
  }
  private updateLayers(): void {
    if (this._selectedLayer) this._selectedLayer.visible = this._isSelected;
    if (this._defaultLayer) this._defaultLayer.visible = !(this._hidesDefaultLayer && this._isSelected);
  }
}

export class EasyMenuComp {
  private _buttons: MenuBtnComp[];
  private _selected: MenuBtnComp | null = null;

  constructor(
    container: UIComponent,
    private readonly _caller: unknown,
    private readonly _onClick: MenuCallback | null = null,
    onRender: MenuCallback | null = null,
  ) {
    const tabs = container.children.filter((child) => child.visible) as UIComponent[];
    this._buttons = tabs.map(
      (tab, i) => new MenuBtnComp(tab, i, ({ index }) => this.selectIndex(index, /* fire */ true)),
    );
    this.layout(/* hidesDefaultLayer */ false);
    for (const button of this._buttons) onRender?.call(_caller, button, button.index);
  }

  get selectedIndex(): number {
    return this._selected?.index ?? -1;
  }
  /** Type of the selected tab, see `setTypes`. */
  get selected(): unknown {
    return this._selected?.type;
  }
  get data(): unknown {
    return this._selected?.data;
  }

  /** Sets which child of each tab is visible while it is selected, and which one by default. */
  layout(hidesDefaultLayer: boolean, selectedLayer = 1, defaultLayer = 0): this {
    for (const button of this._buttons) button.layout(hidesDefaultLayer, selectedLayer, defaultLayer);
    return this;
  }
  /** Sets the type of each tab, for `select`. Hides tabs without one. */
  setTypes(types: unknown[]): this {
    return this.assignToButtons(types, 'type');
  }
  /** Sets the data of each tab. Hides tabs without data. */
  setData(data: unknown[]): this {
    return this.assignToButtons(data, 'data');
  }

  /** `fire`: calls the click callback, as if the player had clicked the tab. */
  selectIndex(index: number, fire = false): void {
    const nextButton = this._buttons[index];
    if (!nextButton || nextButton === this._selected) return;
    for (const button of this._buttons) button.select(button === nextButton);
    this._selected = nextButton;
    if (fire) this._onClick?.call(this._caller, nextButton, index);
  }
  select(type: unknown, fire = false): void {
    this.selectIndex(
      this._buttons.findIndex((button) => button.type === type),
      fire,
    );
  }

  dispose(): void {
    for (const button of this._buttons) button.dispose();
    this._buttons = [];
    this._selected = null;
  }

  private assignToButtons(list: unknown[], member: 'type' | 'data'): this {
    for (const [i, button] of this._buttons.entries()) {
      button.visible = i < list.length;
      if (button.visible) button[member] = list[i];
    }
    return this;
  }
}
