import { reportError } from '../../base/report';
import type { TimelineConfig } from '../core/timeline/timelinePlayer';

const files = new Map<string, TimelineConfig>();
/** Paths that were reported already. */
const reportedPaths = new Set<string>();

/**
 * The scripts of all skills, by path. They are in memory before a battle begins: one that came later would start at
 * another moment in a replay.
 */
export const TimelineLibrary = {
  add(configs: Record<string, TimelineConfig>): void {
    for (const [path, config] of Object.entries(configs)) files.set(path, config);
    reportedPaths.clear();
  },
  find(path: string): TimelineConfig | null {
    if (reportedPaths.has(path)) return null;
    const config = files.get(path);
    if (config?.fileType === 'timelineConfig') return config;
    TimelineLibrary.reject(path, config ? `file type not timeline!${config.fileType}` : 'no such script');
    return null;
  },
  /** Says once what is wrong; nobody gets the script any more. */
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
