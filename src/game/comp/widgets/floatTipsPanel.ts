import { FloatTipsContainer } from '../../../framework/panels/floatTips';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Ease, Tween } from '../../../framework/utils/tween';
import { FloatTipsItem, ItemBinder } from '../../ui/Item';

const SHOW_MS = 1300;
const FADE_MS = 1200;

/** Short message that rises, stays for a while and fades out. */
export class FloatTipsPanel extends FloatTipsContainer {
  private _item: FloatTipsItem | null = null;

  override reset(text: string): void {
    if (!this._item) {
      ItemBinder.bindAll();
      this._item = FloatTipsItem.createInstance();
      if (!this._item) return;
      this._item.touchable = false;
      this.addChild(this._item.node);
      this.height = this._item.height;
      // The position of the node is its centre, not its corner.
      this._item.setXY(-this._item.width / 2, -this._item.height / 2);
    }
    this._item.txt_des.text = text;
    this.isExpired = false;
    this.alpha = 0;
    this.scaleX = this.scaleY = 0.2;
    this.resetPos();
  }
  resetPos(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.x = Math.floor(logicWidth / 2);
    this.y = Math.floor((logicHeight * 2) / 3);
  }
  override playAppearMove(): void {
    Tween.get<FloatTipsContainer>(this)
      .to({ y: LayerManager.instance.logicHeight / 2, alpha: 1, scaleX: 1, scaleY: 1 }, 175, Ease.backOut)
      .wait(SHOW_MS)
      .to({ alpha: 0 }, FADE_MS)
      .call(() => {
        this.isExpired = true;
      });
  }
  override destroy(): void {
    this._item?.dispose();
    this._item = null;
    super.destroy();
  }
}
