import type { TimelineConfig } from '../../../btcore/timeline/timelinePlayer';
import { reportError } from '../../../framework/base/report';

const files = new Map<string, TimelineConfig>();
const missing = new Set<string>();

/**
 * The scripts of all skills, by path. They are in memory before a battle begins: one that came later would start at
 * another moment in a replay.
 */
export const TimelineLibrary = {
  add(configs: Record<string, TimelineConfig>): void {
    for (const [path, config] of Object.entries(configs)) files.set(path, config);
    missing.clear();
  },
  find(path: string): TimelineConfig | null {
    const config = files.get(path);
    if (config?.fileType === 'timelineConfig') return config;
    if (!missing.has(path)) {
      missing.add(path);
      reportError(config ? `${path} file type not timeline! ${config.fileType}` : `no script ${path}`);
    }
    return null;
  },
  has: (path: string): boolean => files.has(path),
  clear(): void {
    files.clear();
    missing.clear();
  },
};
