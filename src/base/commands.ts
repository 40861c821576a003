// Steps of start-up and of entering a battle. A command may report success at once and finish its work later:
// then `hasSuccess` tells the truth, and the barriers of its group wait for it.

import { AppEventDispatcher } from './events';
import { reportError } from './report';

export const ACE_SUCCEED = 'ACE_SUCCEED';
export const ACE_FAILED = 'ACE_FAILED';
/** A command reports progress: data is the share (0 to 1) of its work that is done. */
const ACE_PROGRESS = 'ACE_PROGRESS';

export class AppSimpleCommand<C = any> extends AppEventDispatcher {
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

  /** To be overridden by commands that go on working after they reported success. */
  hasSuccess(): boolean {
    return this._succeeded;
  }

  getName(): string {
    return this.constructor.name;
  }

  getTotalWeight(): number {
    return 1;
  }

  /** A line of progress; the group passes it to its log. */
  log(text: string): void {
    this.fire('ACE_LOG', text);
  }
}

/** How often a barrier looks whether the commands before it have finished. */
const BARRIER_MS = 16;

/** Runs its commands one after another, each after the success of the one before; the first failure ends it. */
export class AppCommandGroup<C = any> extends AppSimpleCommand<C> {
  protected _needBootLog = false;
  private readonly _steps: (AppSimpleCommand | 'barrier')[] = [];
  private readonly _done = new Set<AppSimpleCommand>();
  private _at = 0;
  private _prepared = false;
  private _ended = false;

  /** Registers the commands, in the order in which they run. */
  initCommand(): void {}

  registerCommand(command: AppSimpleCommand): void {
    this._steps.push(command);
  }

  /** What is registered after it starts only when every earlier command has really finished. */
  addBarrier(): void {
    this._steps.push('barrier');
  }

  override init(content: C): this {
    super.init(content);
    this.prepare();
    return this;
  }

  override execute(): void {
    this.content ??= {} as C;
    this.prepare();
    this.next();
  }

  override getTotalWeight(): number {
    return this.commands().reduce((sum, command) => sum + command.getTotalWeight(), 0);
  }

  /** Names of the commands that have begun and not ended: what a start that stands still waits for. */
  get unfinished(): string[] {
    return this._steps
      .slice(0, this._at + 1)
      .filter((step) => step !== 'barrier')
      .filter((step) => !this._done.has(step) && !step.hasSuccess())
      .map((step) => step.getName());
  }

  getLeftCommandWeight(): number {
    return this.commands().reduce(
      (sum, command) => sum + (this._done.has(command) ? 0 : command.getTotalWeight()),
      0,
    );
  }

  onSubCommandWeightChange(_command: AppSimpleCommand, _weight: number): void {}

  commandLog(_first: unknown, _line: string): void {}

  override dispose(): void {
    for (const command of this.commands()) command.dispose();
    super.dispose();
  }

  private commands(): AppSimpleCommand[] {
    return this._steps.filter((step) => step !== 'barrier');
  }

  private prepare(): void {
    if (this._prepared) return;
    this._prepared = true;
    this.initCommand();
  }

  private next(): void {
    if (this._ended || this.hasDisposed()) return;
    const step = this._steps[this._at];
    if (step === undefined || step === 'barrier') {
      this.waitForAll(this._at);
      return;
    }
    let answered = false;
    step.once(ACE_SUCCEED, () => {
      // A command may report success a second time later; only the first one starts its successor.
      if (answered) return;
      answered = true;
      this.finished(step);
      this._at++;
      this.next();
    });
    step.once(ACE_FAILED, () => {
      if (this._ended) return;
      this._ended = true;
      this.fail(step.getFailMsg());
    });
    step.on(ACE_PROGRESS, (event) => this.onSubCommandWeightChange(step, event.data * step.getTotalWeight()));
    if (this._needBootLog) step.on('ACE_LOG', (event) => this.commandLog(step.getName(), event.data));
    step.init(this.content);
    try {
      step.execute();
    } catch (error) {
      reportError(`command ${step.getName()}`, error);
      step.fail(`${step.getName()}: ${error instanceof Error ? error.message : error}`);
    }
  }

  private finished(command: AppSimpleCommand): void {
    if (!command.hasSuccess() || this._done.has(command)) return;
    this._done.add(command);
    this.onSubCommandWeightChange(command, command.getTotalWeight());
  }

  /** Goes on when all commands before `end` are finished. */
  private waitForAll(end: number): void {
    if (this._ended || this.hasDisposed()) return;
    const earlier = this._steps.slice(0, end).filter((step) => step !== 'barrier');
    for (const command of earlier) this.finished(command);
    if (!earlier.every((command) => this._done.has(command))) {
      setTimeout(() => this.waitForAll(end), BARRIER_MS);
    } else if (end >= this._steps.length) {
      this._ended = true;
      this.success();
    } else {
      this._at = end + 1;
      this.next();
    }
  }
}

// Unused so far: for steps that a lost connection begins anew.
export class AppSimpleCommandWithReconnect<C = any> extends AppSimpleCommand<C> {}
