import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

const FRAMES_PER_CHAR = 5;
/** Maximum characters per update. Slow devices show several to keep up. */
const MAX_CHARS_PER_STEP = 4;

/** Label that supports HTML. */
interface PrintedLabel {
  htmlText: string | null;
  readonly isDisposed: boolean;
}

/** Adds the characters of a text to a label one by one. */
class Printer implements IFrameListener {
  /**
   * Remaining characters, together with their tags, because an incomplete tag would be displayed as text:
   * "<b>Hi</b>" is split into "<b>H" and "i</b>".
   */
  private readonly _remainingChars: string[];
  private _printedText = '';

  constructor(
    private readonly _label: PrintedLabel,
    private readonly _text: string,
    private readonly _onDone: () => void,
  ) {
    // Tags belong to the next character, and those at the end of the text to the last one.
    this._remainingChars = _text.match(/(?:<[^>]*>)*[\s\S](?:(?:<[^>]*>)+$)?/gu) ?? [];
    _label.htmlText = '';
  }
  start(): void {
    EnterFrameDispatcher.instance.on(this, FRAMES_PER_CHAR);
  }
  stop(): void {
    EnterFrameDispatcher.instance.off(this);
  }
  get hasRemainingChars(): boolean {
    return this._remainingChars.length > 0;
  }
  showAll(): void {
    if (!this._label.isDisposed) this._label.htmlText = this._text;
  }
  onEnterFrame(_elapsed: number, frames: number): void {
    const count = Math.min(MAX_CHARS_PER_STEP, Math.max(1, Math.round(frames / FRAMES_PER_CHAR)));
    const characters = this._label.isDisposed ? [] : this._remainingChars.splice(0, count);
    if (characters.length === 0) {
      this._onDone();
      return;
    }
    this._printedText += characters.join('');
    this._label.htmlText = this._printedText;
  }
}

const printers = new Map<string, Printer>();
let lastId = 0;

/** Typewriter effect for texts. */
export const PrinterUtil = {
  /**
   * Creates a printer for a text and returns its ID. If `start` is false, the label stays empty until
   * `donePrinter`.
   */
  addPrinter(label: PrintedLabel | null | undefined, text: string, start = true): string | null {
    if (!label || !text) return null;
    const id = `printer_${++lastId}`;
    const printer = new Printer(label, text, () => PrinterUtil.donePrinter(id));
    printers.set(id, printer);
    if (start) printer.start();
    return id;
  },
  /** Shows the whole text immediately. Returns true if a part of it was missing. */
  donePrinter(id: string | null): boolean {
    const printer = printers.get(id ?? '');
    if (!printer) return false;
    printer.showAll();
    PrinterUtil.deletPrinter(id);
    return printer.hasRemainingChars;
  },
  /** Stops a printer without showing the rest of its text. */
  deletPrinter(id: string | null): void {
    printers.get(id ?? '')?.stop();
    printers.delete(id ?? '');
  },
};
