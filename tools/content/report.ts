import path from 'node:path';
import { ROOT_DIR } from './paths';

/** Mistake in the content, unlike bugs of the build. Its message contains a line for each problem. */
export class ContentError extends Error {}

/** Prints a content error without its stack trace, which only matters for bugs. */
export const printError = (error: unknown): void =>
  console.error(error instanceof ContentError ? error.message : error);

export function exitWithError(error: unknown): never {
  printError(error);
  process.exit(1);
}

/** Adds the location to an error message: "content/tables/items.ts:12: …". */
export function formatProblem(message: string, source: { fileName: string; lineNumber: number }): string {
  const file = path.relative(ROOT_DIR, path.resolve(ROOT_DIR, source.fileName)).replaceAll('\\', '/');
  return `${file}:${source.lineNumber}: ${message}`;
}

/** Collects content errors with file and line, so that the build can report all of them at once. */
export class ContentErrors {
  private readonly _lines: string[] = [];

  add(message: string, source?: { fileName: string; lineNumber: number }): void {
    const line = source ? formatProblem(message, source) : message;
    if (!this._lines.includes(line)) this._lines.push(line);
  }

  get count(): number {
    return this._lines.length;
  }

  throwIfAny(): void {
    if (this._lines.length > 0) throw new ContentError(this._lines.join('\n'));
  }
}
