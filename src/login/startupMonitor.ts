// Detects a startup that makes no progress: logs the current step, and offers a retry. `LoginEntry` and `MainEntry` log
// steps that fail.

import { ACE_FAILED, ACE_SUCCEED, type AppCommandGroup } from '../base/commands';
import { reportError } from '../base/report';
import { countLoadedFiles } from '../framework/assets/readAsset';
import { NetManager } from '../framework/net/netManager';
import { getMsSinceDataReceived } from '../page/fetchFile';
import {
  type DialogButton,
  openPageDialog,
  type PageDialog,
  RELOAD_BUTTON,
  showReloadDialog,
} from './environment/pageDialog';

const CHECK_INTERVAL_MS = 1000;
const STEP_TIMEOUT_MS = 20_000;
const CONNECT_TIMEOUT_MS = 8000;
/** Seconds in which data arrives count less, because every step takes longer on a slow connection. */
const LOADING_TIME_FACTOR = 1 / 6;
/** Steps that wait for the platform, without a time limit while the client is connected. */
const UNTIMED_STEPS = ['loginGetUserInfo', 'loginPlatformLogin'];

const RESTORE_TIMEOUT_MS = 3000;

const RETRY_BUTTON = { text: '重试', isConfirmation: true, isPrimary: true };

const PROBLEM_TITLE = '启动遇到问题';

const showRetryDialog = (steps: string, ...extraButtons: DialogButton[]): PageDialog =>
  showReloadDialog(PROBLEM_TITLE, `游戏没能启动。\n请检查网络后重试。\n(${steps})`, [
    ...extraButtons,
    RETRY_BUTTON,
  ]);
/** Closes automatically on reconnect. A reload would fail until then, too. */
const showConnectionLost = (): PageDialog =>
  showReloadDialog('连接不上服务器', '正在重新连接…\n请检查网络。', [{ ...RELOAD_BUTTON, isPrimary: false }]);

type Problem = 'disconnected' | 'stalled';

function showProblem(problem: Problem, steps: string): PageDialog {
  if (problem === 'disconnected') {
    reportError(`startup timed out at connection, ${steps}`);
    return showConnectionLost();
  }
  reportError(`startup timed out at ${steps}`);
  return showRetryDialog(steps, { text: '继续等待', isConfirmation: false });
}

/** Tells the player why the game can't start. Without WebGL, a retry would be useless. */
export function showStartupFailure(step: string, error: unknown): void {
  reportError(`start failed at ${step}`, error);
  if (document.createElement('canvas').getContext('webgl')) {
    const text = `游戏没能启动。\n重试无效时，请更新系统，\n或换一个浏览器打开。\n(${step})`;
    const { choice } = openPageDialog(PROBLEM_TITLE, text, [RETRY_BUTTON]);
    // The code in the browser cache may be corrupt.
    void choice.then(() => reloadPage('intact'));
  } else
    openPageDialog(
      '无法显示画面',
      '浏览器没有开启图形加速。\n请在它的设置里开启硬件加速，\n或换一个浏览器打开。',
      [],
    );
}

/** Offers a reload if the browser doesn't restore the lost graphics context in time. The game is frozen until then. */
export function watchContextLoss(canvas: HTMLCanvasElement): void {
  canvas.addEventListener('webglcontextlost', () => {
    let dialog: PageDialog | undefined;
    const timer = setTimeout(() => {
      // Hides the icon for a broken image that browsers show there.
      canvas.style.visibility = 'hidden';
      dialog = showReloadDialog('画面中断', '浏览器收回了图形资源。\n请重新加载游戏。', [RELOAD_BUTTON]);
    }, RESTORE_TIMEOUT_MS);
    const onRestored = (): void => {
      clearTimeout(timer);
      canvas.style.visibility = '';
      dialog?.close();
    };
    canvas.addEventListener('webglcontextrestored', onRestored, { once: true });
  });
}

/** Whether another dialog is open, or a message has replaced the game. */
const isMessageOpen = (): boolean => document.querySelector('.page-dialog, .has-message') !== null;

interface MonitorOptions {
  /** Describes the current step further. */
  getDetail?: () => string | null;
  /**
   * Returns true while no progress is expected: while the player chooses something, or another message reports a lost
   * connection.
   */
  isPaused?: () => boolean;
}

/** Watches a startup until it succeeds or fails. */
class StartupMonitor {
  /** A bad connection makes the same steps repeat, so only new states count as progress. */
  private readonly _seenStates = new Set<string>();
  private _msWithoutProgress = 0;
  private _msWithoutConnection = 0;
  private _shownProblem: Problem | null = null;
  private _dialog: PageDialog | null = null;

  constructor(
    private readonly _startup: AppCommandGroup,
    private readonly _options: MonitorOptions,
  ) {
    const timer = setInterval(() => this.check(), CHECK_INTERVAL_MS);
    const stopWatching = (): void => {
      clearInterval(timer);
      this._dialog?.close();
    };
    _startup.on(ACE_SUCCEED, stopWatching);
    _startup.on(ACE_FAILED, () => {
      stopWatching();
      showRetryDialog(this.describeSteps());
    });
  }

  private check(): void {
    const problem = this.findProblem();
    if (problem === this._shownProblem) return;
    this._shownProblem = problem;
    this._dialog?.close();
    this._dialog = problem && showProblem(problem, this.describeSteps());
    void this._dialog?.choice.then(() => {
      this._msWithoutProgress = 0;
    });
  }

  private describeSteps(): string {
    const steps = [...this._startup.unfinishedCommandNames, this._options.getDetail?.() ?? null];
    return steps.filter((step) => step !== null).join(', ');
  }
  private isPaused(): boolean {
    return this._options.isPaused?.() ?? false;
  }

  /** Advances the timers by `CHECK_INTERVAL_MS`, and returns the current problem, or null. */
  private findProblem(): Problem | null {
    const { connected } = NetManager.instance;
    if (this.hasProgressed()) this._msWithoutProgress = 0;
    if (connected || this.isPaused()) this._msWithoutConnection = 0;
    if (this.isPaused() || !this.isTimed(connected)) return null;

    const isLoading = getMsSinceDataReceived() < CHECK_INTERVAL_MS;
    const ms = isLoading ? CHECK_INTERVAL_MS * LOADING_TIME_FACTOR : CHECK_INTERVAL_MS;
    if (connected) this._msWithoutProgress += ms;
    else this._msWithoutConnection += ms;
    if (this._msWithoutConnection >= CONNECT_TIMEOUT_MS) return 'disconnected';
    return this._msWithoutProgress >= STEP_TIMEOUT_MS ? 'stalled' : null;
  }

  private hasProgressed(): boolean {
    const steps = this.describeSteps();
    // While the dialog is open, files don't count, because they include the fonts of its text.
    const state = this._dialog ? steps : `${countLoadedFiles()} ${steps}`;
    const isNew = !this._seenStates.has(state);
    // Adds the steps alone, too, so that they aren't new when the dialog opens.
    this._seenStates.add(state).add(steps);
    return isNew;
  }

  /** Returns whether the current step has a time limit. */
  private isTimed(connected: boolean): boolean {
    // Background pages get little processing time.
    if (document.hidden) return false;
    if (!this._dialog && isMessageOpen()) return false;
    const { unfinishedCommandNames } = this._startup;
    return !connected || !UNTIMED_STEPS.some((step) => unfinishedCommandNames.includes(step));
  }
}

export function monitorStartup(startup: AppCommandGroup, options: MonitorOptions = {}): void {
  new StartupMonitor(startup, options);
}
