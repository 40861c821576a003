import type { UIObject } from '../../../engine/ui/uiObject';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Tween } from '../../../framework/utils/tween';
import { PowerNumChangeBinder, PowerNumChangeUI, type PowerNumPanelUI } from '../../ui/PowerNumChange';

const HIGH = 4;
const LOW = 14;
const BOUNCE_MS = 300;
const SHOW_MS = 500;

/** Shows for a moment how much stronger or weaker the player has become. */
export class PowerNumChange {
  private _ui: PowerNumChangeUI | null = null;
  private _hiding: ReturnType<typeof setTimeout> | null = null;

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

  show(before: number, now: number): void {
    const ui = this.build();
    if (!ui) return;
    const { logicWidth, logicHeight } = LayerManager.instance;
    ui.setXY(Math.floor((logicWidth - ui.width) / 2), Math.floor((logicHeight - ui.height) / 2));
    ui.visible = true;
    FloatTipsManager.instance.reserveSpace(ui.height);
    this.layOut(ui, now - before);
    ui.showAni.stop();
    if (this._hiding !== null) clearTimeout(this._hiding);
    ui.showAni.play(() => {
      this._hiding = setTimeout(() => this.hide(), SHOW_MS);
    });
  }
  private layOut(ui: PowerNumChangeUI, change: number): void {
    const panel = ui.powerNumPanel as PowerNumPanelUI;
    const more = change > 0;
    for (const { isAddFight } of [ui, panel]) isAddFight.selectedIndex = more ? 0 : 1;
    panel.fightNumLbl.text = '';
    if (more) panel.addNumLbl.text = `+${change}`;
    else panel.downNumLbl.text = String(change);
    this.stopArrows(panel);
    const arrow: UIObject = more ? panel.arrowUp : panel.arrowDown;
    const [from, to] = more ? [LOW, HIGH] : [HIGH, LOW];
    arrow.y = from;
    Tween.get(arrow, true).to({ y: to }, BOUNCE_MS).to({ y: from }, BOUNCE_MS);
  }
  private stopArrows(panel: PowerNumPanelUI): void {
    for (const arrow of [panel.arrowUp, panel.arrowDown]) Tween.removeTweens(arrow);
  }
  hide(): void {
    if (!this._ui) return;
    this._ui.visible = false;
    FloatTipsManager.instance.reserveSpace(0);
    this.stopArrows(this._ui.powerNumPanel as PowerNumPanelUI);
  }
  destroy(): void {
    this.hide();
    if (this._hiding !== null) clearTimeout(this._hiding);
    this._ui?.dispose();
    this._ui = null;
  }
}
