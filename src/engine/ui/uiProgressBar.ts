import { animate } from './animate';
import type { ChildData, ComponentChild, ComponentItem, ProgressData } from './format';
import { UIComponent } from './uiComponent';
import { UIImage } from './uiImage';
import type { UIObject } from './uiObject';

/**
 * Children: "bar" grows to the right, "bar_v" upwards or downwards, "title" tells the value, "ani" rides on its end.
 */
export class UIProgressBar extends UIComponent {
  private _min = 0;
  private _max = 100;
  private _value = 50;
  private _titleType: NonNullable<ProgressData['title']> = 'percent';
  private _reverse = false;
  private _bar: UIObject | null = null;
  private _barV: UIObject | null = null;
  private _full = { width: 0, height: 0, x: 0, y: 0, own: 0, ownV: 0 };
  private _stop: (() => void) | null = null;

  override setupExtension(item: ComponentItem): void {
    this._titleType = item.progress?.title ?? 'percent';
    this._reverse = item.progress?.reverse ?? false;
    this._bar = this.getChild('bar');
    this._barV = this.getChild('bar_v');
    this._full = {
      width: this._bar?.width ?? 0,
      height: this._barV?.height ?? 0,
      x: this._bar?.x ?? 0,
      y: this._barV?.y ?? 0,
      own: this.width,
      ownV: this.height,
    };
    this.show(this._value);
  }

  override setupAfterSiblings(data: ChildData): void {
    super.setupAfterSiblings(data);
    const { min, max, value } = data as ComponentChild;
    if (min !== undefined) this._min = min;
    if (max !== undefined) this._max = max;
    this.value = value ?? this._value;
  }

  get min(): number {
    return this._min;
  }
  set min(value: number) {
    this._min = value;
    this.show(this._value);
  }
  get max(): number {
    return this._max;
  }
  set max(value: number) {
    this._max = value;
    this.show(this._value);
  }
  get value(): number {
    return this._value;
  }
  set value(value: number) {
    this._stop?.();
    this._value = Number(value) || 0;
    this.show(this._value);
  }

  /** Runs to the value; `step` hears what is shown meanwhile. */
  tweenValue(value: number, ms: number, step?: (shown: number) => void, end?: () => void): void {
    this._stop?.();
    const from = this._value;
    this._value = value;
    this._stop = animate(
      { ms, ease: 'linear' },
      (share) => {
        const shown = from + (value - from) * share;
        this.show(shown);
        step?.(shown);
      },
      end,
    );
  }

  override dispose(): void {
    this._stop?.();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this._bar || this._barV) this.show(this._value);
  }

  private show(value: number): void {
    const span = this._max - this._min;
    const share = span > 0 ? Math.min(1, Math.max(0, (value - this._min) / span)) : 0;
    const title = this.getChild('title');
    if (title) title.text = this.titleOf(value, share);
    // The bar keeps its margins when the whole is resized.
    const width = this._full.width + this.width - this._full.own;
    const height = this._full.height + this.height - this._full.ownV;
    if (this._bar) {
      fillTo(this._bar, width * share, share, 'width');
      if (this._reverse) this._bar.x = this._full.x + width * (1 - share);
    }
    if (this._barV) {
      fillTo(this._barV, height * share, share, 'height');
      if (this._reverse) this._barV.y = this._full.y + height * (1 - share);
    }
    const rider = this.getChild('ani');
    if (rider) rider.x = this._full.x + width * (this._reverse ? 1 - share : share);
  }

  private titleOf(value: number, share: number): string {
    const rounded = Math.round(value);
    switch (this._titleType) {
      case 'value':
        return String(rounded);
      case 'max':
        return String(this._max);
      case 'valueAndMax':
        return `${rounded}/${this._max}`;
      default:
        return `${Math.floor(share * 100)}%`;
    }
  }
}

/** Pictures with a fill part are cut, all others get shorter. A bar of nothing is hidden, not squeezed. */
function fillTo(bar: UIObject, length: number, share: number, side: 'width' | 'height'): void {
  if (bar instanceof UIImage && bar.node.fill) {
    bar.fillAmount = share;
    return;
  }
  bar[side] = length;
  bar.node.visible = bar.finalVisible && share > 0;
}
