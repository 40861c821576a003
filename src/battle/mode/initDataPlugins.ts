import { ChallengeAbyssData, ChapterData } from '../../data/levelData';
import { BattlePluginModels } from '../rules/battlePluginModels';

/** Sets how long monsters come (the screen shows this time as 100 %), and when the battle is broken off. */
abstract class PveInitDataPlugin extends BattlePluginModels {
  /** ms of battle time. */
  protected abstract getRoleRefreshTime(): number;
  protected abstract getPalyGameAllTime(): number;

  override onActive(): void {
    super.onActive();
    this._roleModel.setRoleRefreshTime(this.getRoleRefreshTime());
    this._clockModel.updateLimitTime(this.getPalyGameAllTime());
  }
}

export class PveNormalInitDataPlugin extends PveInitDataPlugin {
  protected getRoleRefreshTime(): number {
    return this._rogueModel.gamePlayAllTime;
  }
  protected getPalyGameAllTime(): number {
    return ChapterData.barrierConstantCfg.maxTime;
  }
}

export class PveAbyssmInitDataPlugin extends PveInitDataPlugin {
  protected getRoleRefreshTime(): number {
    return ChallengeAbyssData.constantCfg.monsterTime;
  }
  protected getPalyGameAllTime(): number {
    return ChallengeAbyssData.constantCfg.maxTime;
  }
}

/** The place among the rules for what a team does for its members. It does nothing yet. */
export class PveTeamAddEffectPlugin extends BattlePluginModels {}
