// Rules of the two PvE modes, main levels ("normal") and tower ("abyssm"), in the order in which they run. Replays and
// verification keep this order, so that they repeat a battle exactly.

import { ModeType } from '../../data/modeType';
import { BattleVerifyDrivePlugin } from '../core/record/replay';
import { BaseLoadBattleCommand, BattleModeFactory } from '../core/scene/battleCommands';
import type { PluginClass } from '../core/scene/plugins';
import {
  FixAssetPathCommand,
  GeneralRegisterPluginCommand,
  RegisterModelCommand,
} from '../rules/battleCommands';
import { SceneRoleManagerPlugin } from '../rules/role/sceneRoleManagerPlugin';
import {
  BattleLimitTimeLogicPlugin,
  PveGamePlayOverPlugin,
  PveModeUserExitBattleLogicPlugin,
  PveModeVerifyBattleEnd,
} from './battleEndPlugins';
import { PveRoleCardListPlugin, PveServantRefreshPlugin, PveShareHeroSkillPlugin } from './heroPlugins';
import { PveHouseRolePlugin, PveLeaderRolePlugin } from './housePlugins';
import { PveAbyssmInitDataPlugin, PveNormalInitDataPlugin, PveTeamAddEffectPlugin } from './initDataPlugins';
import { PveAbyssmMonsterRefreshPlugin, PveNormalMonsterRefreshPlugin } from './monsterRefreshPlugins';
import {
  PveAbyssmRogueRefreshPlugin,
  PveNormalRogueRefreshPlugin,
  PveRogueBossDiePlugin,
  PveRogueCardRefreshPlugin,
} from './offerPlugins';
import { PveLeaderUseSkillPlugin } from './pveLeaderUseSkillPlugin';
import { PveModeSceneRoleManagerPlugin } from './pveModeSceneRoleManagerPlugin';
import {
  PveRougeAddSkillPlugin,
  PveRougeAwakeHeroPlugin,
  PveRougeChangeSkillParmPlugin,
  PveRougeDispatchNumPlugin,
  PveRougeDispatchTimePlugin,
  PveRougeHeroLvUpPlugin,
  PveRougeReplaceAtkPlugin,
  PveRougeSkillLvUpPlugin,
} from './rogueEffects';
import { PveBossBornPlugin, PveSummonerRefreshPlugin } from './summonPlugins';

export const CARD_EFFECTS: readonly PluginClass[] = [
  PveRougeAddSkillPlugin,
  PveRougeAwakeHeroPlugin,
  PveRougeChangeSkillParmPlugin,
  PveRougeDispatchNumPlugin,
  PveRougeDispatchTimePlugin,
  PveRougeHeroLvUpPlugin,
  PveRougeReplaceAtkPlugin,
  PveRougeSkillLvUpPlugin,
];

/** Rules of the campaign, which some names call "normal". `endPlugin` is added to them, and ends the battle. */
export const CHAPTER_PLUGINS: readonly PluginClass[] = [
  PveNormalInitDataPlugin,
  PveShareHeroSkillPlugin,
  PveRoleCardListPlugin,
  PveTeamAddEffectPlugin,
  PveNormalMonsterRefreshPlugin,
  PveHouseRolePlugin,
  PveLeaderRolePlugin,
  PveLeaderUseSkillPlugin,
  PveServantRefreshPlugin,
  PveSummonerRefreshPlugin,
  PveRogueCardRefreshPlugin,
  PveNormalRogueRefreshPlugin,
  PveBossBornPlugin,
  PveRogueBossDiePlugin,
  PveGamePlayOverPlugin,
  PveModeUserExitBattleLogicPlugin,
  BattleLimitTimeLogicPlugin,
];
/** Rules of the tower, which some names call "Abyssm". */
export const TOWER_PLUGINS: readonly PluginClass[] = [
  PveAbyssmInitDataPlugin,
  PveShareHeroSkillPlugin,
  PveRoleCardListPlugin,
  PveTeamAddEffectPlugin,
  PveAbyssmRogueRefreshPlugin,
  PveAbyssmMonsterRefreshPlugin,
  PveHouseRolePlugin,
  PveLeaderRolePlugin,
  PveLeaderUseSkillPlugin,
  PveServantRefreshPlugin,
  PveSummonerRefreshPlugin,
  PveBossBornPlugin,
  PveGamePlayOverPlugin,
  PveModeUserExitBattleLogicPlugin,
  BattleLimitTimeLogicPlugin,
];

export abstract class PveRegisterPluginCommand extends GeneralRegisterPluginCommand {
  protected abstract readonly modePlugins: readonly PluginClass[];
  protected abstract readonly endPlugin: PluginClass;

  protected override initRogueEffectPlugins(): void {
    for (const cls of CARD_EFFECTS) this.registerPlugin(cls);
  }
  protected override addCustomPlugin(): void {
    this.replacePlugin(SceneRoleManagerPlugin, PveModeSceneRoleManagerPlugin);
    for (const cls of this.modePlugins) this.registerPlugin(cls);
    this.registerPlugin(this.endPlugin);
  }
}

/** Rules for headless battles, which verify the results that players report. The caller ticks the clock. */
abstract class PveVerifyRegisterPluginCommand extends PveRegisterPluginCommand {
  protected override readonly endPlugin = PveModeVerifyBattleEnd;
  protected override addClockDrivePlugin(): void {
    this.registerPlugin(BattleVerifyDrivePlugin);
  }
}
class PveNormalVerifyRegisterPluginCommand extends PveVerifyRegisterPluginCommand {
  protected override readonly modePlugins = CHAPTER_PLUGINS;
}
class PveAbyssmVerifyRegisterPluginCommand extends PveVerifyRegisterPluginCommand {
  protected override readonly modePlugins = TOWER_PLUGINS;
}

abstract class LoadVerifyBattleCommand extends BaseLoadBattleCommand {
  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new RegisterModelCommand());
  }
}
class PveNormalVerifyEnterBattleCommand extends LoadVerifyBattleCommand {
  protected override initPluginsCmd(): void {
    this.registerCommand(new PveNormalVerifyRegisterPluginCommand());
  }
}
class PveAbyssmVerifyEnterBattleCommand extends LoadVerifyBattleCommand {
  protected override initPluginsCmd(): void {
    this.registerCommand(new PveAbyssmVerifyRegisterPluginCommand());
  }
}

/** Registers the headless modes, and links the campaign and the tower to their modes for replays and verification. */
export function registerVerifyModes(): void {
  BattleModeFactory.registerMode(ModeType.chapterVerify, PveNormalVerifyEnterBattleCommand);
  BattleModeFactory.registerMode(ModeType.towerVerify, PveAbyssmVerifyEnterBattleCommand);
  BattleModeFactory.registerModeCfg({
    modeType: ModeType.chapter,
    replayModeType: ModeType.chapterReplay,
    verifyModeType: ModeType.chapterVerify,
  });
  BattleModeFactory.registerModeCfg({
    modeType: ModeType.tower,
    replayModeType: ModeType.towerReplay,
    verifyModeType: ModeType.towerVerify,
  });
}
