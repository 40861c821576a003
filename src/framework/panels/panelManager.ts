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
  /** Called when the panel was added to its layer. */
  active?(): void;
  /** Called when the panel was removed from its layer. */
  deactive?(): void;
  dispose(): void;
  /** Missing for screens that stay alive after they were closed. */
  hasDisposed?(): boolean;
  /** Opacity of the dark backdrop behind the panel. */
  backdropAlpha?: number;
  /**
   * True for indicators that disappear automatically. Clicks outside them belong to the panel below, unless they have a
   * backdrop.
   */
  isIndicator?: boolean;
  /**
   * Number from `nextOpenOrder`, taken when the panel was requested. Higher numbers are in front, whichever panel loads
   * first. Dialogs without a number are in front of all others.
   */
  openOrder?: number;
  /** True for information that is shown nowhere else. Only the player can close the panel. */
  isAnnouncement?: boolean;
  /** Handles the back button, if it differs from a click outside the panel. */
  onBackButton?(): void;
  /** Called after a click outside the panel. Returns true to close it. */
  _externCheckNeedClose?(event: unknown): boolean;
}

interface OpenPanel {
  panel: IPanel;
  container: Node;
  backdrop: Node | null;
  /** True for an opaque panel whose opening animation has ended. */
  coversOthers: boolean;
}

const BACKDROP_COLOR = '#180e38';
const BACKDROP_ALPHA = 0.72;
/** Opacity of the backdrop behind announcements, which have no background. */
const ANNOUNCEMENT_ALPHA = 0.9;

const getLayerIndex = ({ container }: OpenPanel): number => container.parent?.getChildIndex(container) ?? 0;
const getOpenOrder = ({ panel }: OpenPanel): number => panel.openOrder ?? Number.POSITIVE_INFINITY;

/** Whether panel A must be in front of panel B: by layer, then by the order in which they were requested. */
function isAbove(panelA: OpenPanel, panelB: OpenPanel): boolean {
  const layerA = getLayerIndex(panelA);
  const layerB = getLayerIndex(panelB);
  return layerA === layerB ? getOpenOrder(panelA) > getOpenOrder(panelB) : layerA > layerB;
}
/** Whether `container` contains the node, and neither the node nor a parent in between is hidden. */
function isVisibleIn(node: Node | null, container: Node): boolean {
  let ancestor = node;
  while (ancestor?.visible && ancestor !== container) ancestor = ancestor.parent;
  return ancestor === container;
}

/** Second argument of `removePanel` that also disposes of the panel. */
export const DISPOSE = true;

/** Manages open panels, their layers, and the dark backdrops behind them. */
export class PanelManager extends AppEventDispatcher {
  declare readonly eventTypes: { AUE_PANEL_ADDED: null; AUE_PANEL_REMOVED: null };
  static readonly instance = new PanelManager();
  /** Panels that are still loading, and open automatically afterwards. */
  readonly loadingPanels = new Set<IPanel>();
  private _openPanels: OpenPanel[] = [];
  private _lastOpenOrder = 0;
  private readonly _overlays = new Map<Node, () => void>();

  /** Open panels, from back to front. */
  get panels(): readonly OpenPanel[] {
    return this._openPanels;
  }
  /** Returns whether another panel is in front of the one with this content. Indicators don't count. */
  isCovered(content: Node | null): boolean {
    const index = this._openPanels.findIndex(({ panel }) => panel.getContent() === content);
    return index >= 0 && this._openPanels.slice(index + 1).some(({ panel }) => !panel.isIndicator);
  }
  nextOpenOrder(): number {
    return ++this._lastOpenOrder;
  }
  getPanel<T extends IPanel>(cls: new (...args: never[]) => T): T | null {
    return (this._openPanels.find(({ panel }) => panel instanceof cls)?.panel as T) ?? null;
  }

  /** Adds a panel to `container`, by default to the panel's own layer. */
  addPanel(panel: IPanel, container: Node | null = null, hasBackdrop = false): void {
    const content = panel.getContent();
    if (!content || this._openPanels.some((other) => other.panel === panel)) return;
    const layer = container ?? LayerManager.instance.get2dLayerByType(panel.layerType ?? 'popup');
    const newPanel: OpenPanel = {
      panel,
      container: layer,
      backdrop: hasBackdrop ? this.createBackdrop(panel) : null,
      coversOthers: false,
    };
    const nextIndex = this._openPanels.findIndex((other) => isAbove(other, newPanel));
    const nextPanel = nextIndex < 0 ? null : this._openPanels[nextIndex];
    // Panels of other layers don't share a parent with the new one.
    const isInSameLayer = nextPanel?.container === layer;
    const nextNode = isInSameLayer ? (nextPanel.backdrop ?? nextPanel.panel.getContent()) : null;
    const addToLayer = (node: Node): void => {
      layer.addChildAt(node, nextNode ? layer.getChildIndex(nextNode) : layer.numChildren);
    };
    if (newPanel.backdrop) addToLayer(newPanel.backdrop);
    addToLayer(content);
    this._openPanels.splice(nextPanel ? nextIndex : this._openPanels.length, 0, newPanel);
    this.hideCoveredPanels();
    panel.active?.();
    this.fire(AUE_PANEL_ADDED);
  }

  /**
   * Closes a panel. Screens have no `hasDisposed`. Their `dispose` only asks their module to close them, which calls this
   * again without `dispose`.
   */
  removePanel(panel: IPanel, dispose = false): void {
    if (dispose && !panel.hasDisposed) {
      panel.dispose();
      return;
    }
    const index = this._openPanels.findIndex((other) => other.panel === panel);
    if (index >= 0) {
      const [{ backdrop }] = this._openPanels.splice(index, 1);
      backdrop?.destroy();
      panel.getContent()?.removeFromParent();
      this.hideCoveredPanels();
      panel.deactive?.();
    }
    if (dispose && !panel.hasDisposed?.()) panel.dispose();
    if (index >= 0) this.fire(AUE_PANEL_REMOVED);
  }

  /** Called when an opaque panel has opened. Hides all panels behind it until it closes. */
  coverOthers(panel: IPanel): void {
    const openPanel = this._openPanels.find((other) => other.panel === panel);
    if (!openPanel) return;
    openPanel.coversOthers = true;
    this.hideCoveredPanels();
  }
  /** Drawing panels that the player can't see would waste the battery. */
  private hideCoveredPanels(): void {
    const coverIndex = this._openPanels.findLastIndex(({ coversOthers }) => coversOthers);
    for (const [index, { panel, backdrop }] of this._openPanels.entries())
      for (const node of [panel.getContent(), backdrop]) if (node) node.visible = index >= coverIndex;
  }

  /** Registers a node that covers its panel. A click on it and the back button call `close`. */
  addOverlay(overlay: Node, close: () => void): void {
    this._overlays.set(overlay, close);
    overlay.on(PointerType.CLICK, close);
    overlay.bindDisposable({ dispose: () => this._overlays.delete(overlay) });
  }

  /**
   * Handles the back button like a click outside the front panel, which may stay open. The loading indicator counts as
   * a panel, so that impatient players don't leave the game. Returns false if only the lobby is open.
   */
  handleBackButton(): boolean {
    const lobby = LayerManager.instance.get2dLayerByType('lobby');
    const panel = this._openPanels.findLast(({ container }) => container !== lobby)?.panel;
    const frontContent = panel?.getContent() ?? LayerManager.instance.stage;
    for (const [overlay, close] of this._overlays) {
      if (!isVisibleIn(overlay, frontContent)) continue;
      close();
      return true;
    }
    if (panel?.onBackButton) panel.onBackButton();
    else if (panel?._externCheckNeedClose?.(null)) this.removePanel(panel, DISPOSE);
    return panel !== undefined;
  }

  /** Closes and disposes all open and loading panels, except announcements. */
  removeAll(_kind = 0): void {
    const openPanels = this._openPanels.map(({ panel }) => panel);
    for (const panel of [...openPanels, ...this.loadingPanels].reverse()) {
      try {
        if (!panel.isAnnouncement) this.removePanel(panel, DISPOSE);
      } catch (error) {
        reportError("panel can't be closed", error);
      }
    }
  }

  private createBackdrop(panel: IPanel): Node {
    const backdrop = new ShapeNode();
    const { stage } = LayerManager.instance;
    const drawBackdrop = (): void => {
      LayerManager.instance.drawBackdrop(backdrop, BACKDROP_COLOR);
      backdrop.alpha = panel.backdropAlpha ?? (panel.isAnnouncement ? ANNOUNCEMENT_ALPHA : BACKDROP_ALPHA);
    };
    drawBackdrop();
    stage.on('resize', drawBackdrop);
    backdrop.bindDisposable({ dispose: () => stage.off('resize', drawBackdrop) });
    backdrop.touchEnabled = true;
    backdrop.on(PointerType.CLICK, (event) => {
      // Otherwise, panels below an indicator would treat this as a click outside them, and close.
      if (panel.isIndicator) event.data.stopPropagation();
      if (panel._externCheckNeedClose?.(event)) this.removePanel(panel, DISPOSE);
    });
    return backdrop;
  }
}
