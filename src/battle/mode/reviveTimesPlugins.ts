// For modes in which heroes come back to life: their places among the rules. They do nothing yet.

import { BattlePluginModels } from '../rules/battlePluginModels';

export class PveNormalChapterReviveTimesInitPlugin extends BattlePluginModels {
  protected get isAdvanced(): boolean {
    return false;
  }
}
export class PveAdvancedChapterReviveTimesInitPlugin extends PveNormalChapterReviveTimesInitPlugin {
  protected override get isAdvanced(): boolean {
    return true;
  }
}
