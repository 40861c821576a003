// Text that writes itself, one character after another.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

const FRAMES_PER_CHAR = 5;
/** On a slow device more characters come at once, at most so many. */
const MAX_CHARS_PER_STEP = 4;

/** A label that shows marked-up text. */
interface PrintedLabel {
  htmlText: string | null;
  readonly isDisposed: boolean;
}

class Printer implements IFrameListener {
  /**
   * The characters that are still to come. A tag comes together with the character behind it: half a tag would be read
   * as text.
   */
  private readonly _left: string[];
  private _printed = '';

  constructor(
    private readonly _label: PrintedLabel,
    private readonly _text: string,
    private readonly _done: () => void,
  ) {
    this._left = _text.match(/(?:<[^>]*>)*[\s\S]/gu) ?? [];
    _label.htmlText = '';
  }
  start(): void {
    EnterFrameDispatcher.instance.on(this, FRAMES_PER_CHAR);
  }
  stop(): void {
    EnterFrameDispatcher.instance.off(this);
  }
  get isWriting(): boolean {
    return this._left.length > 0;
  }
  showAll(): void {
    if (!this._label.isDisposed) this._label.htmlText = this._text;
  }
  onEnterFrame(_elapsed: number, frames: number): void {
    const count = Math.min(MAX_CHARS_PER_STEP, Math.max(1, Math.round(frames / FRAMES_PER_CHAR)));
    const next = this._label.isDisposed ? [] : this._left.splice(0, count);
    if (next.length === 0) this._done();
    else this._label.htmlText = this._printed += next.join('');
  }
}

const printers = new Map<string, Printer>();
let last = 0;

export const PrinterUtil = {
  /** Begins to write a text, and gives the id of its printer. With `start` false it waits for `donePrinter`. */
  addPrinter(label: PrintedLabel | null | undefined, text: string, start = true): string | null {
    if (!label || !text) return null;
    const id = `printer_${++last}`;
    const printer = new Printer(label, text, () => PrinterUtil.donePrinter(id));
    printers.set(id, printer);
    if (start) printer.start();
    return id;
  },
  /** Writes the rest of a text at once. Answers whether any of it was missing. */
  donePrinter(id: string | null): boolean {
    const printer = printers.get(id ?? '');
    printer?.showAll();
    PrinterUtil.deletPrinter(id);
    return printer?.isWriting ?? false;
  },
  deletPrinter(id: string | null): void {
    printers.get(id ?? '')?.stop();
    printers.delete(id ?? '');
  },
};
