// What the page and the device say: the host object with values and callbacks, and the few settings of the whole
// client.

type HostVars = Record<string, any>;

export const HostEnvironment = {
  js_var_name: 'game_js_vars',

  /** Null when the host or the variable is missing. */
  getVar<T = any>(name: string): T | null {
    return host()?.[name] ?? null;
  },
  /** Null when the host does not offer the callback, or when it fails. */
  callFunc<T = any>(name: string, ...values: unknown[]): T | null {
    const callback = host()?.[name];
    if (callback === null || callback === undefined) return null;
    try {
      return callback(...values) ?? null;
    } catch (error) {
      console.error(`host callback ${name}`, error);
      return null;
    }
  },
  updateVar(name: string, value: unknown): void {
    const vars = host();
    if (vars) vars[name] = value;
  },
};

function host(): HostVars | undefined {
  return (globalThis as HostVars)[HostEnvironment.js_var_name];
}

let osName = '';

export const AppEnvironment = {
  platformType: null as string | null,
  STAGE_DESIGN_WIDTH: 640,
  STAGE_DESIGN_HEIGHT: 1136,
  FRAME_RATE: 30,
  // How files are loaded and let go: see `AssetRules`.
  reloadWhenFail: true,
  enableResAutoRelease: true,
  fastRelease: false,

  getOsName(): string {
    if (!osName) {
      const agent = navigator.userAgent;
      osName = /iOS|iPhone|iPad/.test(agent) ? 'ios' : /Android/.test(agent) ? 'android' : 'pc';
    }
    return osName;
  },
  getGameVersion(): string {
    return HostEnvironment.getVar('gameVersion') || '0.0.0';
  },
  getGameName(): string {
    return HostEnvironment.getVar('gameName') || '游戏名称';
  },
  isCurrentWechat(): boolean {
    return /MicroMessenger/i.test(navigator.userAgent) || 'wx' in globalThis;
  },
};

/** A hook that the page may define; one that fails ends the start. */
export function callPageHook(name: 'beforeAppStart' | 'beforeInitEngine' | 'afterInitEngine'): void {
  const hook = (globalThis as HostVars)[name];
  if (typeof hook === 'function') hook();
}
