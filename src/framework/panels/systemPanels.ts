import type { Node } from '../../engine/display/node';
import { LayerManager } from './layerManager';
import type { IPanel } from './panelManager';

/** Dialog with a message, and buttons to confirm or cancel. `getCommonPanel` creates it. */
export interface MessageDialog extends IPanel {
  setCloseFilter(filter: (() => boolean) | null): void;
  show(text: string): void;
  close(): void;
}
export interface LoadingPanel extends IPanel {
  /** `blocksClicks` prevents clicks on everything behind the indicator. */
  show(blocksClicks: boolean): void;
  close(): void;
}
type Callback = (() => void) | null;

export interface SystemPanelProvider {
  getCommonPanel(
    kind: string,
    confirm: Callback,
    cancel: Callback,
    thisArg: unknown,
    container: Node | null,
  ): MessageDialog;
  getLoadingPanel(): LoadingPanel;
}

/** Default timeout of the loading indicator. */
const LOADING_TIMEOUT_MS = 10_000;

let provider: SystemPanelProvider | null = null;
let indicator: LoadingPanel | null = null;
/** 'blocking' if the visible indicator also prevents clicks on everything behind it. */
type IndicatorState = 'hidden' | 'visible' | 'blocking';
let indicatorState: IndicatorState = 'hidden';
const loadingKeys = new Map<
  string,
  { timer: ReturnType<typeof setTimeout> | undefined; blocksClicks: boolean }
>();

function getNeededState(): IndicatorState {
  if (loadingKeys.size === 0) return 'hidden';
  return [...loadingKeys.values()].some(({ blocksClicks }) => blocksClicks) ? 'blocking' : 'visible';
}

function refreshIndicator(): void {
  // `PanelManager.removeAll` also disposes the indicator.
  if (indicator?.hasDisposed?.()) {
    indicator = null;
    indicatorState = 'hidden';
  }
  const newState = getNeededState();
  if (newState === indicatorState) return;
  if (indicatorState !== 'hidden') {
    indicator!.close();
    indicatorState = 'hidden';
  }
  if (newState === 'hidden') return;
  indicator ??= provider?.getLoadingPanel() ?? null;
  if (!indicator) return;
  indicator.show(newState === 'blocking');
  indicatorState = newState;
}

/** System dialogs (confirmation, success, failure) and the loading indicator. The application provides their design. */
export const SystemPanels = {
  SUCCESS_PANEL: 'successpanel',
  FAIL_PANEL: 'failpanel',
  CONFIRM_PANEL: 'confirmpanel',

  registerSystemPanel(newProvider: SystemPanelProvider): void {
    provider = newProvider;
  },

  /** Returns null if no provider is registered. */
  getCommonPanel(
    kind: string,
    confirm: Callback = null,
    cancel: Callback = null,
    thisArg: unknown = null,
    container: Node | null = null,
  ): MessageDialog | null {
    return provider?.getCommonPanel(kind, confirm, cancel, thisArg, container) ?? null;
  },
  showSuccessPanel(text: string, callback: Callback = null, thisArg: unknown = null): MessageDialog | null {
    const panel = SystemPanels.getCommonPanel(
      SystemPanels.SUCCESS_PANEL,
      callback,
      /* cancel */ null,
      thisArg,
    );
    panel?.show(text);
    return panel;
  },
  showConfirmPanel(
    text: string,
    confirm: Callback = null,
    thisArg: unknown = null,
    cancel: Callback = null,
  ): MessageDialog | null {
    const panel = SystemPanels.getCommonPanel(SystemPanels.CONFIRM_PANEL, confirm, cancel, thisArg);
    panel?.show(text);
    return panel;
  },

  /** Keeps the loading indicator until `closeLoading` is called. */
  NO_TIMEOUT: -1,
  /**
   * Shows the loading indicator until all keys are closed. If `blocksClicks` is false, the player can still click what is
   * behind it.
   */
  showLoading(key: string, timeoutMs = LOADING_TIMEOUT_MS, blocksClicks = true): void {
    clearTimeout(loadingKeys.get(key)?.timer);
    const timer = timeoutMs > 0 ? setTimeout(() => SystemPanels.closeLoading(key), timeoutMs) : undefined;
    loadingKeys.set(key, { timer, blocksClicks });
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

  // All below is unused so far, meant for applications that draw these dialogs from an atlas.
  LOADING_PANEL: 'loadingpanel',
  SYSTEM_UI_NAME: 'res/atlas/default/systempanels',
};
