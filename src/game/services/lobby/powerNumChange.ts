import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Tween } from '../../../framework/utils/tween';
import { PowerNumChangeBinder, PowerNumChangeUI, type PowerNumPanelUI } from '../../ui/PowerNumChange';

const ARROW_TOP_Y = 4;
const ARROW_BOTTOM_Y = 14;
const BOUNCE_MS = 300;
const HIDE_DELAY_MS = 500;
/** Distance below the centre of the screen, so that toasts there stay readable. */
const OFFSET_Y = 36;

/** Briefly shows how much the player's power has increased or decreased. */
export class PowerNumChange {
  private _ui: PowerNumChangeUI | null = null;
  private _hideTimeout: ReturnType<typeof setTimeout> | null = null;

  private build(): PowerNumChangeUI | null {
    if (this._ui) return this._ui;
    PowerNumChangeBinder.bindAll();
    const ui = PowerNumChangeUI.createInstance();
    if (!ui) return null;
    ui.touchable = false;
    LayerManager.instance.get2dLayerByType('aboveNewbie').addChild(ui.displayObject);
    this._ui = ui;
    return ui;
  }

  show(previousPower: number, power: number): void {
    const ui = this.build();
    if (!ui) return;
    const { logicWidth, logicHeight } = LayerManager.instance;
    ui.setXY(Math.floor((logicWidth - ui.width) / 2), Math.floor(logicHeight / 2) + OFFSET_Y);
    ui.visible = true;
    this.layOut(ui, power - previousPower);
    ui.showAni.stop();
    if (this._hideTimeout !== null) clearTimeout(this._hideTimeout);
    ui.showAni.play(() => {
      this._hideTimeout = setTimeout(() => this.hide(), HIDE_DELAY_MS);
    });
  }
  private layOut(ui: PowerNumChangeUI, change: number): void {
    const panel = ui.powerNumPanel;
    const isIncrease = change > 0;
    for (const { isAddFight } of [ui, panel]) isAddFight.selectedState = isIncrease ? 'increase' : 'decrease';
    panel.fightNumLbl.text = ''; // The total power isn't shown.
    if (isIncrease) panel.addNumLbl.text = `+${change}`;
    else panel.downNumLbl.text = String(change);
    this.stopArrows(panel);
    const arrow: UIObject = isIncrease ? panel.arrowUp : panel.arrowDown;
    const [startY, endY] = isIncrease ? [ARROW_BOTTOM_Y, ARROW_TOP_Y] : [ARROW_TOP_Y, ARROW_BOTTOM_Y];
    arrow.y = startY;
    Tween.get(arrow, /* loop */ true).to({ y: endY }, BOUNCE_MS).to({ y: startY }, BOUNCE_MS);
  }
  private stopArrows(panel: PowerNumPanelUI): void {
    for (const arrow of [panel.arrowUp, panel.arrowDown]) Tween.removeTweens(arrow);
  }
  hide(): void {
    if (!this._ui) return;
    this._ui.visible = false;
    this.stopArrows(this._ui.powerNumPanel);
  }
  destroy(): void {
    this.hide();
    if (this._hideTimeout !== null) clearTimeout(this._hideTimeout);
    this._ui?.dispose();
    this._ui = null;
  }
}
