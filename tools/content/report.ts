import path from 'node:path';
import { ROOT_DIR } from './paths';

/** Collects content errors with file and line, so that the build can report all of them at once. */
export class ContentErrors {
  private readonly _lines: string[] = [];

  add(message: string, source?: { fileName: string; lineNumber: number }): void {
    const file = source && path.relative(ROOT_DIR, path.resolve(ROOT_DIR, source.fileName));
    const line = file ? `${file.replaceAll('\\', '/')}:${source.lineNumber}: ${message}` : message;
    if (!this._lines.includes(line)) this._lines.push(line);
  }

  get count(): number {
    return this._lines.length;
  }

  throwIfAny(): void {
    if (this._lines.length > 0) throw new ContentError(this._lines.join('\n'));
  }
}

export class ContentError extends Error {}
