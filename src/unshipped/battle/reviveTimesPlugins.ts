// For modes in which heroes revive. These placeholders do nothing.

import { BattlePluginModels } from '../../battle/rules/battlePluginModels';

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
