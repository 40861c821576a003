import { ChallengeAbyssData, ChapterData } from '../../data/levelData';
import { BattlePluginModels } from '../rules/battlePluginModels';

/** Sets how long monsters appear, which is 100 % of the displayed progress, and the time limit of the battle. */
abstract class PveInitDataPlugin extends BattlePluginModels {
  /** Returns the time until which more monsters arrive, in ms of battle record time. */
  protected abstract getRoleRefreshTime(): number;
  /** Returns the maximum duration of the battle in ms. */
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

/** For the tower ("abyss"). */
export class PveAbyssmInitDataPlugin extends PveInitDataPlugin {
  protected getRoleRefreshTime(): number {
    return ChallengeAbyssData.constantCfg.monsterTime;
  }
  protected getPalyGameAllTime(): number {
    return ChallengeAbyssData.constantCfg.maxTime;
  }
}

/** Placeholder for effects of a team on its members. Does nothing yet. */
export class PveTeamAddEffectPlugin extends BattlePluginModels {}
