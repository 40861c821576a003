// Installs tables and scripts in the game's global data. Works in Node.js and in browsers.

import { TimelineLibrary } from '../../src/battle/define/timelineLibrary';
import { ConfigParser } from '../../src/data/configParser';
import { DataService } from '../../src/data/tables';
import type { BattleContent } from './content';

export function installContent({ tables, scripts }: BattleContent): void {
  const parser = new ConfigParser();
  parser.addPatchCfg(tables);
  DataService.instance.setupData(parser);
  TimelineLibrary.clear();
  TimelineLibrary.add(scripts);
}
