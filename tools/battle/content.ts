// Tables and scripts straight from their source, so that a changed number shows at the next run.

import path from 'node:path';
import { TimelineLibrary } from '../../src/game/battle/define/timelineLibrary';
import { DataService } from '../../src/game/data/tables';
import { ConfigParser } from '../../src/projectCore/config/configParser';
import { loadModules } from '../content/modules';
import { filesIn } from '../content/trace';
import { CONTENT } from '../content/paths';

/** Tables that every battle reads; empty where nobody has written them yet. */
const NEEDED = [
  'battlePtSetting',
  'barrierConstantSetting',
  'chapterSetting',
  'chapterDungeonSetting',
].concat(['monsterBornTypeSetting', 'dungeonStarRewardSetting']);

/** Tests put tables of their own over those of the content. */
export async function useContent(own: Record<string, object[]> = {}): Promise<void> {
  const scripts = path.join(CONTENT, 'battle/files.ts');
  const modules = await loadModules([...filesIn(path.join(CONTENT, 'tables'), /\.ts$/), scripts]);
  const tables: Record<string, any[]> = Object.fromEntries(NEEDED.map((name) => [name, []]));
  for (const module of modules.values())
    for (const [name, rows] of Object.entries(module)) if (Array.isArray(rows)) tables[name] = rows;
  const parser = new ConfigParser();
  parser.addPatchCfg({ ...tables, ...own });
  DataService.instance.setupData(parser);
  TimelineLibrary.clear();
  TimelineLibrary.add(modules.get(scripts)!.files);
}
