// Unused so far: for modes in which heroes come back to life. These two only keep the places among
// the rules: they do nothing.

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
