// Which panels are open, in which layer, and the dark mask below those that want one.

import { AppEventDispatcher } from '../../base/events';
import { reportError } from '../../base/report';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { ShapeNode } from '../../engine/display/shapeNode';
import { LayerManager } from './layerManager';

export const AUE_PANEL_ADDED = 'AUE_PANEL_ADDED';
export const AUE_PANEL_REMOVED = 'AUE_PANEL_REMOVED';

export interface IPanel {
  layerType?: string;
  getContent(): Node | null;
  active?(): void;
  deactive?(): void;
  dispose(): void;
  /** Absent for screens that outlive their closing. */
  hasDisposed?(): boolean;
  /** How dark it is below the panel. */
  maskAlpha?: number;
  /** A sign that comes and goes by itself: presses belong to the window below it. */
  isIndicator?: boolean;
  /**
   * A number from `nextOpenOrder`, taken when the panel was asked for. Panels lie above those that were asked for earlier,
   * whichever is loaded first. Questions have no number, and lie above all.
   */
  openOrder?: number;
  /** The panel tells something that can't be read anywhere else: only the player closes it. */
  isAnnouncement?: boolean;
  /** What "back" does, where that isn't the same as a press beside the panel. */
  back?(): void;
  /** Asked after a press beside the panel: is it to be closed? */
  _externCheckNeedClose?(event: unknown): boolean;
}

interface OpenPanel {
  panel: IPanel;
  container: Node;
  mask: Node | null;
}

const MASK_COLOR = '#180e38';
const MASK_ALPHA = 0.72;
/** Behind news, which have no background of their own, the mask is this dark. */
const ANNOUNCEMENT_ALPHA = 0.9;

function isAbove(a: OpenPanel, b: OpenPanel): boolean {
  const [one, other] = [a, b].map(({ container, panel }) => ({
    layer: container.parent?.getChildIndex(container) ?? 0,
    turn: panel.openOrder ?? Number.POSITIVE_INFINITY,
  }));
  return one.layer === other.layer ? one.turn > other.turn : one.layer > other.layer;
}
function isVisibleIn(node: Node | null, window: Node): boolean {
  let at = node;
  while (at?.visible && at !== window) at = at.parent;
  return at === window;
}

export class PanelManager extends AppEventDispatcher {
  static readonly instance = new PanelManager();
  /** Panels that are still loading what they need and open by themselves. */
  readonly loadingPanels = new Set<IPanel>();
  private _open: OpenPanel[] = [];
  private _lastOpenOrder = 0;
  private readonly _covers = new Map<Node, () => void>();

  /** Open panels, from below. */
  get panels(): readonly { panel: IPanel; container: Node }[] {
    return this._open;
  }
  /** Another window lies over the one with this content. */
  isCovered(content: Node | null): boolean {
    const at = this._open.findIndex(({ panel }) => panel.getContent() === content);
    return at >= 0 && this._open.slice(at + 1).some(({ panel }) => !panel.isIndicator);
  }
  nextOpenOrder(): number {
    return ++this._lastOpenOrder;
  }
  getPanel<T extends IPanel>(cls: new (...args: any[]) => T): T | null {
    return (this._open.find(({ panel }) => panel instanceof cls)?.panel as T) ?? null;
  }

  /** Container: a layer or any other node; absent: the panel's own layer. */
  addPanel(panel: IPanel, container: Node | null = null, mask = false): void {
    const content = panel.getContent();
    if (!content || this._open.some((each) => each.panel === panel)) return;
    const layer = container ?? LayerManager.instance.get2dLayerByType(panel.layerType ?? 'popup');
    const open: OpenPanel = { panel, container: layer, mask: mask ? this.createMask(panel) : null };
    const index = this._open.findIndex((each) => isAbove(each, open));
    const at = index < 0 ? this._open.length : index;
    const above = this._open[at]?.container === layer ? this._open[at] : null;
    const lowest = above && (above.mask ?? above.panel.getContent());
    for (const node of [open.mask, content])
      if (node) layer.addChildAt(node, lowest ? layer.getChildIndex(lowest) : layer.numChildren);
    this._open.splice(at, 0, open);
    panel.active?.();
    this.fire(AUE_PANEL_ADDED);
  }

  /** A screen that lives on without being shown closes by its own `dispose`; one that may not close stays. */
  removePanel(panel: IPanel, dispose = false): void {
    if (dispose && !panel.hasDisposed) {
      panel.dispose();
      return;
    }
    const at = this._open.findIndex((each) => each.panel === panel);
    if (at >= 0) {
      const [{ mask }] = this._open.splice(at, 1);
      mask?.destroy();
      panel.getContent()?.removeFromParent();
      panel.deactive?.();
    }
    if (dispose && !panel.hasDisposed?.()) panel.dispose();
    if (at >= 0) this.fire(AUE_PANEL_REMOVED);
  }

  /** For a part that covers its window: a press on the cover and "back" call `close`. */
  addOverlay(cover: Node, close: () => void): void {
    this._covers.set(cover, close);
    cover.on(PointerType.CLICK, close);
    cover.bindDisposable({ dispose: () => this._covers.delete(cover) });
  }

  /**
   * "Back" of the phone presses beside the topmost window, which may stay. A sign that one is on its way counts:
   * without it whoever is impatient would leave the game. False: only the lobby is there.
   */
  back(): boolean {
    const lobby = LayerManager.instance.get2dLayerByType('lobby');
    const panel = this._open.findLast(({ container }) => container !== lobby)?.panel;
    const window = panel?.getContent() ?? LayerManager.instance.stage;
    for (const [cover, close] of this._covers)
      if (isVisibleIn(cover, window)) {
        close();
        return true;
      }
    if (panel?.back) panel.back();
    else if (panel?._externCheckNeedClose?.(null)) this.removePanel(panel, true);
    return panel !== undefined;
  }

  /** Closes and disposes every panel that is open or about to be, except for news. */
  removeAll(_kind = 0): void {
    for (const panel of [...this._open.map((open) => open.panel), ...this.loadingPanels].reverse()) {
      try {
        if (!panel.isAnnouncement) this.removePanel(panel, true);
      } catch (error) {
        reportError("panel can't be closed", error);
      }
    }
  }

  private createMask(panel: IPanel): Node {
    const mask = new ShapeNode();
    const { stage } = LayerManager.instance;
    const cover = (): void => {
      // Layers may stand lower than the stage: the mask reaches beyond it on all sides.
      const { logicWidth, logicHeight } = LayerManager.instance;
      mask.clear().drawRect(-100, -400, logicWidth + 200, logicHeight + 800, { color: MASK_COLOR });
      mask.alpha = panel.maskAlpha ?? (panel.isAnnouncement ? ANNOUNCEMENT_ALPHA : MASK_ALPHA);
    };
    cover();
    stage.on('resize', cover);
    mask.bindDisposable({ dispose: () => stage.off('resize', cover) });
    mask.touchEnabled = true;
    mask.on(PointerType.CLICK, (event) => {
      event.data?.stop?.();
      if (panel._externCheckNeedClose?.(event)) this.removePanel(panel, true);
    });
    return mask;
  }
}
