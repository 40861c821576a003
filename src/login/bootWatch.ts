// Whatever stops the start is named in the log, and the player can try again. Steps that fail are logged by
// `LoginEntry` and `MainEntry`.

import { ACE_FAILED, ACE_SUCCEED, type AppCommandGroup } from '../base/commands';
import { reportError } from '../base/report';
import { countLoadedFiles } from '../framework/assets/readAsset';
import { NetManager } from '../framework/net/netManager';
import { getIdleMs } from '../page/fetchFile';
import { type HostButton, type HostPanel, RELOAD, showReloadPanel } from './environment/hostPanel';

const CHECK_MS = 1000;
const STEP_TIMEOUT_MS = 20_000;
const CONNECT_TIMEOUT_MS = 8000;
/** On a slow line everything takes long: a second in which something comes counts only so much. */
const LOADING_TIME_FACTOR = 1 / 6;
/** With a connection these steps only wait for the platform, however long that takes. */
const UNTIMED_STEPS = ['loginGetUserInfo', 'loginPlatformLogin'];

const RESTORE_TIMEOUT_MS = 3000;

const RETRY = { text: '重试', value: true, main: true };

const CHECK_NETWORK = '请检查网络后重试。';
const UPDATE_SYSTEM = '重试无效时，请更新系统，\n或换一个浏览器打开。';

const showRetryPanel = (steps: string, advice: string, ...others: HostButton[]): HostPanel =>
  showReloadPanel('启动遇到问题', `游戏没能启动。\n${advice}\n(${steps})`, [...others, RETRY]);
/** Closes by itself when the connection is back. Until then a new page wouldn't find the server either. */
const showConnectionLost = (): HostPanel =>
  showReloadPanel('连接不上服务器', '正在重新连接…\n请检查网络。', [{ ...RELOAD, main: false }]);

export function showBootFailure(step: string, error: unknown): void {
  reportError(`start failed at ${step}`, error);
  if (document.createElement('canvas').getContext('webgl')) showRetryPanel(step, UPDATE_SYSTEM);
  else
    showReloadPanel(
      '无法显示画面',
      '浏览器没有开启图形加速。\n请在它的设置里开启硬件加速，\n或换一个浏览器打开。',
      [],
    );
}

/** The game stands still while the browser keeps the graphics for itself. Mostly they are back in a moment. */
export function watchContextLoss(canvas: HTMLCanvasElement): void {
  canvas.addEventListener('webglcontextlost', () => {
    let panel: HostPanel | undefined;
    const timer = setTimeout(() => {
      // Browsers put the sign of a broken picture there.
      canvas.style.visibility = 'hidden';
      panel = showReloadPanel('画面中断', '浏览器收回了图形资源。\n请重新加载游戏。', [RELOAD]);
    }, RESTORE_TIMEOUT_MS);
    const end = (): void => {
      clearTimeout(timer);
      canvas.style.visibility = '';
      panel?.close();
    };
    canvas.addEventListener('webglcontextrestored', end, { once: true });
  });
}

/** Another window of the page tells or asks something already. */
const isPanelOpen = (): boolean => document.querySelector('.host-panel') !== null;

/**
 * `detail` names what the present step is busy with. `excused`: the start may stand still, since the player chooses
 * something, or is told of a lost connection by others.
 */
export function watchBootProgress(
  boot: AppCommandGroup,
  detail: () => string | null = () => null,
  excused: () => boolean = () => false,
): void {
  /** On a bad line the same steps are done again and again: only what was never reached before is progress. */
  const reached = new Set<string>();
  let msWithoutProgress = 0;
  let msWithoutConnection = 0;
  let told: 'lost' | 'still' | null = null;
  let panel: HostPanel | null = null;
  const now = (): string => [...boot.unfinished, detail() ?? []].flat().join(', ');

  /** What there is to tell. */
  const findFault = (): typeof told => {
    const { connected } = NetManager.instance;
    const steps = now();
    const state = `${countLoadedFiles()} ${steps}`;
    if (!reached.has(state)) msWithoutProgress = 0;
    reached.add(state);
    const ms = getIdleMs() < CHECK_MS ? CHECK_MS * LOADING_TIME_FACTOR : CHECK_MS;
    msWithoutConnection = connected ? 0 : msWithoutConnection + ms;
    const isEndless = connected && UNTIMED_STEPS.some((step) => steps.includes(step));
    // A page in the background gets little time.
    if (excused() || document.hidden || isEndless || (!panel && isPanelOpen())) return null;
    if (connected) msWithoutProgress += ms;
    if (msWithoutConnection >= CONNECT_TIMEOUT_MS) return 'lost';
    return msWithoutProgress >= STEP_TIMEOUT_MS ? 'still' : null;
  };
  const look = (): void => {
    const fault = findFault();
    if (fault === told) return;
    panel?.close();
    panel = null;
    told = fault;
    if (!fault) return;
    const steps = fault === 'lost' ? `connection, ${now()}` : now();
    reportError(`start stands still at ${steps}`);
    panel =
      fault === 'lost'
        ? showConnectionLost()
        : showRetryPanel(steps, CHECK_NETWORK, { text: '继续等待', value: false });
    void panel.choice.then(() => {
      msWithoutProgress = 0;
    });
  };
  const timer = setInterval(look, CHECK_MS);
  const end = (): void => {
    clearInterval(timer);
    panel?.close();
  };
  boot.on(ACE_SUCCEED, end);
  boot.on(ACE_FAILED, () => {
    end();
    showRetryPanel(now(), CHECK_NETWORK);
  });
}
