// Messages of the system itself: a question, a word of success or failure, a busy sign. The application supplies
// their look.

import type { Node } from '../../engine/display/node';
import { LayerManager } from './layerManager';
import type { IPanel } from './panelManager';

export interface CommonPanel extends IPanel {
  setCloseFilter(filter: (() => boolean) | null): void;
  show(text: string): void;
  close(): void;
}
export interface LoadingPanel extends IPanel {
  /** `blocks`: nothing behind it can be pressed. */
  show(blocks: boolean): void;
  close(): void;
}
type Callback = (() => void) | null;

export interface SystemPanelProvider {
  getCommonPanel(
    kind: string,
    confirm: Callback,
    cancel: Callback,
    target: unknown,
    container: Node | null,
  ): CommonPanel;
  getLoadingPanel(): LoadingPanel;
}

/** A busy sign without an end of its own goes after this time. */
const LOADING_TIMEOUT_MS = 10_000;

let provider: SystemPanelProvider | null = null;
let sign: LoadingPanel | null = null;
/** How the sign is shown, if it is. */
let indicatorState: { blocks: boolean } | null = null;
const loadingKeys = new Map<string, { timer: ReturnType<typeof setTimeout> | undefined; blocks: boolean }>();

function refreshIndicator(): void {
  // Whoever closed all panels has closed the sign, too.
  if (sign?.hasDisposed?.()) sign = indicatorState = null;
  const blocks = [...loadingKeys.values()].some((key) => key.blocks);
  if (indicatorState && (loadingKeys.size === 0 || indicatorState.blocks !== blocks)) {
    sign!.close();
    indicatorState = null;
  }
  if (indicatorState || loadingKeys.size === 0) return;
  sign ??= provider?.getLoadingPanel() ?? null;
  sign?.show(blocks);
  indicatorState = sign && { blocks };
}

export const SystemPanels = {
  SUCCESS_PANEL: 'successpanel',
  FAIL_PANEL: 'failpanel',
  CONFIRM_PANEL: 'confirmpanel',

  registerSystemPanel(next: SystemPanelProvider): void {
    provider = next;
  },

  /** Null before a provider is there. */
  getCommonPanel(
    kind: string,
    confirm: Callback = null,
    cancel: Callback = null,
    target: unknown = null,
    container: Node | null = null,
  ): CommonPanel | null {
    return provider?.getCommonPanel(kind, confirm, cancel, target, container) ?? null;
  },
  showSuccessPanel(text: string, callback: Callback = null, target: unknown = null): CommonPanel | null {
    const panel = SystemPanels.getCommonPanel(SystemPanels.SUCCESS_PANEL, callback, null, target);
    panel?.show(text);
    return panel;
  },
  showConfirmPanel(
    text: string,
    confirm: Callback = null,
    target: unknown = null,
    cancel: Callback = null,
  ): CommonPanel | null {
    const panel = SystemPanels.getCommonPanel(SystemPanels.CONFIRM_PANEL, confirm, cancel, target);
    panel?.show(text);
    return panel;
  },

  /**
   * The busy sign is there as long as any key is held; `ms` -1: without a time limit. With `blocks` off the player can
   * still press something else meanwhile.
   */
  showLoading(key: string, ms = LOADING_TIMEOUT_MS, blocks = true): void {
    clearTimeout(loadingKeys.get(key)?.timer);
    const timer = ms > 0 ? setTimeout(() => SystemPanels.closeLoading(key), ms) : undefined;
    loadingKeys.set(key, { timer, blocks });
    refreshIndicator();
  },
  closeLoading(key: string): void {
    clearTimeout(loadingKeys.get(key)?.timer);
    if (loadingKeys.delete(key)) refreshIndicator();
  },
  _clearLoadings(): void {
    for (const key of [...loadingKeys.keys()]) SystemPanels.closeLoading(key);
  },
  get layer(): Node {
    return LayerManager.instance.get2dLayerByType('popupcustom');
  },

  // Unused so far: for applications that draw these panels from an atlas.
  LOADING_PANEL: 'loadingpanel',
  SYSTEM_UI_NAME: 'res/atlas/default/systempanels',
};
