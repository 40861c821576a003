// Files that name the process that holds something. A killed one leaves its file behind, and its number may belong to
// another process by now: the time of the start tells them apart, where the system knows it.

import fs from 'node:fs';

function markOf(pid: number): string | null {
  try {
    process.kill(pid, 0);
  } catch (error) {
    // Of another user, but alive.
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return null;
  }
  const stat = `/proc/${pid}/stat`;
  const started = fs.existsSync(stat) ? fs.readFileSync(stat, 'utf8').split(') ').pop()!.split(' ')[19] : '';
  return `${pid} ${started}`;
}

export const ownMark = (): string => markOf(process.pid)!;

/** The living process that the file names, or 0. */
export function holderOf(file: string): number {
  const mark = fs.existsSync(file) ? fs.readFileSync(file, 'utf8') : '';
  const pid = Number.parseInt(mark, 10);
  return pid > 0 && markOf(pid) === mark ? pid : 0;
}
