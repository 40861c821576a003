import { animate } from './animate';
import type { ComponentItem, ProgressData, UIComponentData } from './format';
import { UIComponent } from './uiComponent';
import { UIImage } from './uiImage';
import type { UIObject } from './uiObject';

/** Children: "bar" grows horizontally, "bar_v" vertically, "title" shows the value, "ani" is at the end of the bar. */
export class UIProgressBar extends UIComponent {
  private _min = 0;
  private _max = 100;
  private _value = 50;
  private _titleType: NonNullable<ProgressData['title']> = 'percent';
  private _isReversed = false;
  private _bar: UIObject | null = null;
  private _verticalBar: UIObject | null = null;
  /** The bars at 100 %, and the size of the component at that time. */
  private _fullBar = { x: 0, width: 0 };
  private _fullVerticalBar = { y: 0, height: 0 };
  private _designSize = { width: 0, height: 0 };
  private _stopAnimation: (() => void) | null = null;

  override setupControl(item: ComponentItem): void {
    this._titleType = item.progress?.title ?? 'percent';
    this._isReversed = item.progress?.reverse ?? false;
    this._bar = this.getChild('bar');
    this._verticalBar = this.getChild('bar_v');
    if (this._bar) this._fullBar = { x: this._bar.x, width: this._bar.width };
    if (this._verticalBar)
      this._fullVerticalBar = { y: this._verticalBar.y, height: this._verticalBar.height };
    this._designSize = { width: this.width, height: this.height };
    this.showValue(this._value);
  }

  override setupAfterSiblings(data: UIComponentData): void {
    super.setupAfterSiblings(data);
    const { min, max, value } = data;
    if (min !== undefined) this._min = min;
    if (max !== undefined) this._max = max;
    this.value = value ?? this._value;
  }

  get min(): number {
    return this._min;
  }
  set min(value: number) {
    this._min = value;
    this.showValue(this._value);
  }
  get max(): number {
    return this._max;
  }
  set max(value: number) {
    this._max = value;
    this.showValue(this._value);
  }
  get value(): number {
    return this._value;
  }
  set value(value: number) {
    this._stopAnimation?.();
    this._value = value;
    this.showValue(this._value);
  }

  /** Animates to a value. `step` gets the value that is shown in each frame. */
  tweenValue(value: number, ms: number, step?: (shownValue: number) => void, onEnd?: () => void): void {
    this._stopAnimation?.();
    const from = this._value;
    this._value = value;
    this._stopAnimation = animate(
      { ms, ease: 'linear' },
      (fraction) => {
        const shownValue = from + (value - from) * fraction;
        this.showValue(shownValue);
        step?.(shownValue);
      },
      onEnd,
    );
  }

  override dispose(): void {
    this._stopAnimation?.();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this._bar || this._verticalBar) this.showValue(this._value);
  }

  private showValue(value: number): void {
    const range = this._max - this._min;
    const fraction = range > 0 ? Math.min(1, Math.max(0, (value - this._min) / range)) : 0;
    const title = this.getChild('title');
    if (title) title.text = this.formatTitle(value, fraction);
    // The bars keep their margins when the component is resized.
    const width = this._fullBar.width + this.width - this._designSize.width;
    const height = this._fullVerticalBar.height + this.height - this._designSize.height;
    if (this._bar) {
      fillTo(this._bar, width * fraction, fraction, 'width');
      if (this._isReversed) this._bar.x = this._fullBar.x + width * (1 - fraction);
    }
    if (this._verticalBar) {
      fillTo(this._verticalBar, height * fraction, fraction, 'height');
      if (this._isReversed) this._verticalBar.y = this._fullVerticalBar.y + height * (1 - fraction);
    }
    const endMarker = this.getChild('ani');
    if (endMarker) endMarker.x = this._fullBar.x + width * (this._isReversed ? 1 - fraction : fraction);
  }

  private formatTitle(value: number, fraction: number): string {
    const roundedValue = Math.round(value);
    switch (this._titleType) {
      case 'value':
        return String(roundedValue);
      case 'max':
        return String(this._max);
      case 'valueAndMax':
        return `${roundedValue}/${this._max}`;
      default:
        return `${Math.floor(fraction * 100)}%`;
    }
  }
}

/** Fills a bar. Images with `fill` are clipped, other objects are resized, and hidden if empty. */
function fillTo(bar: UIObject, length: number, fraction: number, dimension: 'width' | 'height'): void {
  if (bar instanceof UIImage && bar.node.fill) {
    bar.fillAmount = fraction;
    return;
  }
  bar[dimension] = length;
  bar.node.visible = bar.isEffectivelyVisible && fraction > 0;
}
