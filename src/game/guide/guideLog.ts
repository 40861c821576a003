// For whoever writes the guide's tables: what it does, and what a step waits for.

let last = '';

/** The same words are told once in a row. */
export function note(...parts: unknown[]): void {
  const line = `【引导日志】 --->>>  ${parts.join(',')}`;
  if (line !== last) console.log(line);
  last = line;
}
