import { ShapeNode } from '../display/shapeNode';
import type { UIShapeData } from './format';
import { UIObject } from './uiObject';

/** A shape, or an empty placeholder to which code adds a display object. */
export class UIShape extends UIObject {
  declare readonly node: ShapeNode;
  private _data: UIShapeData | null = null;
  private _color = '#ffffff';

  protected override createNode(): ShapeNode {
    return new ShapeNode();
  }

  override setup(data: UIShapeData): void {
    this._data = data;
    this._color = data.color ?? this._color;
    super.setup(data);
    this.node.touchEnabled = this.touchable;
    this.draw();
  }

  override get color(): string {
    return this._color;
  }
  override set color(value: string) {
    this._color = value;
    this.draw();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this.isStretched) this.node.stretch(this.width, this.height);
    else this.draw();
  }

  /** Filled rectangles are drawn once, and stretched to their size. */
  private get isStretched(): boolean {
    const { _data: data } = this;
    return data?.shape === 'rect' && !data.line && !data.radius;
  }

  private draw(): void {
    const { _data: data, node, width, height } = this;
    if (!data) return;
    node.clear();
    // Shapes with a line are only filled if they have a colour, too.
    const isFilled = !data.line || Boolean(data.color);
    const style = { color: isFilled ? this._color : undefined, line: data.line };
    if (this.isStretched) node.drawRect(0, 0, 1, 1, style).stretch(width, height);
    else if (data.shape === 'rect') node.drawRect(0, 0, width, height, style, data.radius);
    else if (data.shape === 'ellipse') node.drawEllipse(width / 2, height / 2, width / 2, height / 2, style);
    else if (data.shape === 'polygon' && data.points) node.drawPolygon(data.points, style);
  }
}
