// Commands for startup and for entering a battle. A command may report success before its work is finished. Then its
// `hasSuccess` returns false until it is, and the next barrier waits for it.

import { AppEventDispatcher } from './events';
import { reportError } from './report';

/** Events of commands. */
export const ACE_SUCCEED = 'ACE_SUCCEED';
export const ACE_FAILED = 'ACE_FAILED';
/** Fired with the progress of a command, from 0 to 1. */
const COMMAND_PROGRESS = 'COMMAND_PROGRESS';

/** A step of the startup, or of entering a battle. Reports success or failure by events. */
export class AppSimpleCommand<C = unknown> extends AppEventDispatcher {
  declare readonly eventTypes: {
    ACE_SUCCEED: null;
    /** The message. */
    ACE_FAILED: string;
    COMMAND_PROGRESS: number;
    COMMAND_LOG: string;
  };
  content!: C;
  private _succeeded = false;
  private _failMsg = '';

  init(content: C): this {
    this.content = content;
    return this;
  }

  execute(): void {
    this.success();
  }

  success(): void {
    if (this.hasDisposed()) return;
    this._succeeded = true;
    this.fire(ACE_SUCCEED);
  }

  fail(message = ''): void {
    if (this.hasDisposed()) return;
    this._failMsg = message;
    this.fire(ACE_FAILED, message);
  }

  getFailMsg(): string {
    return this._failMsg;
  }

  /** Overridden by commands that continue working after they have reported success. */
  hasSuccess(): boolean {
    return this._succeeded;
  }

  /** Returns the name for logs and error reports. */
  getName(): string {
    return this.constructor.name;
  }

  /** Returns the command's part of the progress bar, relative to other commands. */
  getTotalWeight(): number {
    return 1;
  }

  /** Sends a log line to the group. */
  log(text: string): void {
    this.fire('COMMAND_LOG', text);
  }
}

const sumWeights = (commands: readonly AppSimpleCommand[]): number =>
  commands.reduce((sum, command) => sum + command.getTotalWeight(), 0);

/** Polling interval of barriers. */
const BARRIER_CHECK_MS = 16;

/** Runs commands sequentially. Fails with the first command that fails. */
export class AppCommandGroup<C = unknown> extends AppSimpleCommand<C> {
  protected _needBootLog = false;
  private readonly _steps: (AppSimpleCommand | 'barrier')[] = [];
  private readonly _finishedCommands = new Set<AppSimpleCommand>();
  private _currentIndex = 0;
  private _isPrepared = false;
  private _hasEnded = false;

  /** Hook that registers the commands, in the order in which they run. */
  initCommand(): void {}

  registerCommand(command: AppSimpleCommand): void {
    this._steps.push(command);
  }

  /** Pauses the group until `hasSuccess` is true for all earlier commands. Some report success before that. */
  addBarrier(): void {
    this._steps.push('barrier');
  }

  override init(content: C): this {
    super.init(content);
    this.prepare();
    return this;
  }

  override execute(): void {
    // A group may be executed without `init`.
    this.content ??= {} as C;
    this.prepare();
    this.runNext();
  }

  override getTotalWeight(): number {
    return sumWeights(this.commands());
  }

  /** Names of the started commands that haven't finished, to report what blocks the startup. */
  get unfinishedCommandNames(): string[] {
    return this._steps
      .slice(0, this._currentIndex + 1)
      .filter((step) => step !== 'barrier')
      .filter((step) => !this._finishedCommands.has(step) && !step.hasSuccess())
      .map((step) => step.getName());
  }

  getLeftCommandWeight(): number {
    return sumWeights(this.commands().filter((command) => !this._finishedCommands.has(command)));
  }

  /** Hook that shows the progress. `_weight` is the finished part of the command's weight. */
  onSubCommandWeightChange(_command: AppSimpleCommand, _weight: number): void {}

  /** Hook that prints log lines of commands. Only called if `_needBootLog` is set. */
  commandLog(_commandName: unknown, _line: string): void {}

  override dispose(): void {
    for (const command of this.commands()) command.dispose();
    super.dispose();
  }

  private commands(): AppSimpleCommand[] {
    return this._steps.filter((step) => step !== 'barrier');
  }

  private prepare(): void {
    if (this._isPrepared) return;
    this._isPrepared = true;
    this.initCommand();
  }

  private runNext(): void {
    if (this._hasEnded || this.hasDisposed()) return;
    const step = this._steps[this._currentIndex];
    // The end of the group works like a barrier.
    if (step === undefined || step === 'barrier') {
      this.waitForFinished(this._currentIndex);
      return;
    }
    // Only once, because a command may report success again later.
    step.once(ACE_SUCCEED, () => {
      this.markFinished(step);
      this._currentIndex++;
      this.runNext();
    });
    step.once(ACE_FAILED, () => {
      if (this._hasEnded) return;
      this._hasEnded = true;
      this.fail(step.getFailMsg());
    });
    step.on(COMMAND_PROGRESS, (event) =>
      this.onSubCommandWeightChange(step, event.data * step.getTotalWeight()),
    );
    if (this._needBootLog) step.on('COMMAND_LOG', (event) => this.commandLog(step.getName(), event.data));
    step.init(this.content);
    try {
      step.execute();
    } catch (error) {
      reportError(`command ${step.getName()}`, error);
      step.fail(`${step.getName()}: ${error instanceof Error ? error.message : error}`);
    }
  }

  private markFinished(command: AppSimpleCommand): void {
    if (!command.hasSuccess() || this._finishedCommands.has(command)) return;
    this._finishedCommands.add(command);
    this.onSubCommandWeightChange(command, command.getTotalWeight());
  }

  /** Continues when all commands before index `end` have finished. */
  private waitForFinished(end: number): void {
    if (this._hasEnded || this.hasDisposed()) return;
    const previousCommands = this._steps.slice(0, end).filter((step) => step !== 'barrier');
    for (const command of previousCommands) this.markFinished(command);
    if (!previousCommands.every((command) => this._finishedCommands.has(command))) {
      setTimeout(() => this.waitForFinished(end), BARRIER_CHECK_MS);
      return;
    }
    if (end >= this._steps.length) {
      this._hasEnded = true;
      this.success();
      return;
    }
    this._currentIndex = end + 1;
    this.runNext();
  }
}

// All below is unused so far, meant for commands that are restarted on reconnect.
export class AppSimpleCommandWithReconnect<C = unknown> extends AppSimpleCommand<C> {}
