import { reportError } from '../../base/report';
import type { SkillScript } from '../core/timeline/timelinePlayer';

/** Scripts by path. */
const files = new Map<string, SkillScript>();
/** Paths whose errors were already reported. */
const reportedPaths = new Set<string>();

/**
 * Scripts of all skills by path. They are loaded before a battle starts, because a script that arrives later would
 * start at another time in a replay.
 */
export const TimelineLibrary = {
  add(scripts: Record<string, SkillScript>): void {
    for (const [path, script] of Object.entries(scripts)) files.set(path, script);
    reportedPaths.clear();
  },
  /** Returns null for missing and invalid scripts. */
  find(path: string): SkillScript | null {
    if (reportedPaths.has(path)) return null;
    const script = files.get(path);
    if (script?.fileType === 'timelineConfig') return script;
    TimelineLibrary.reject(path, script ? `file type not timeline!${script.fileType}` : 'no such script');
    return null;
  },
  /** Reports an error once per path. After that, `find` returns null for this path. */
  reject(path: string, message: string, error?: unknown): void {
    if (reportedPaths.has(path)) return;
    reportedPaths.add(path);
    reportError(`${path} ${message}`, error);
  },
  has: (path: string): boolean => files.has(path),
  clear(): void {
    files.clear();
    reportedPaths.clear();
  },
};
