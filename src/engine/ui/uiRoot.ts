import type { Stage } from '../display/stage';
import { UIComponent } from './uiComponent';

/** Holds UI objects that stand on the stage itself, and keeps the stage's size. */
export class UIRoot extends UIComponent {
  constructor(private readonly _stage: Stage) {
    super();
    this.name = 'root';
    this.opaque = false;
    _stage.addChild(this.node);
    _stage.on('resize', this.fit, this);
    this.fit();
  }

  override dispose(): void {
    this._stage.off('resize', this.fit, this);
    super.dispose();
  }

  private fit(): void {
    this.setSize(this._stage.width, this._stage.height);
  }
}
