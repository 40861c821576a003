// Gives the game its tables and scripts, in Node and in a browser alike.

import { TimelineLibrary } from '../../src/game/battle/define/timelineLibrary';
import { DataService } from '../../src/game/data/tables';
import { ConfigParser } from '../../src/projectCore/config/configParser';
import type { FightingContent } from './content';

export function install({ tables, scripts }: FightingContent): void {
  const parser = new ConfigParser();
  parser.addPatchCfg(tables);
  DataService.instance.setupData(parser);
  TimelineLibrary.clear();
  TimelineLibrary.add(scripts);
}
