// Plugins of displayed battles, both played and replayed. The rules and their order are the same as on the server.
// View plugins are registered before the rules of the mode.

import { waitForAll } from '../../base/waitForAll';
import {
  BaseLoadBattleCommand,
  BattleCommandBase,
  BattleModeFactory,
} from '../../battle/core/scene/battleCommands';
import type { BattleModelBase } from '../../battle/core/scene/battleModel';
import type { PluginClass } from '../../battle/core/scene/plugins';
import { CHAPTER_PLUGINS, PveRegisterPluginCommand, TOWER_PLUGINS } from '../../battle/mode/pveCommands';
import { registerActionsAndModes } from '../../battle/mode/runBattle';
import { FixAssetPathCommand, RegisterModelCommand } from '../../battle/rules/battleCommands';
import { ModeType } from '../../data/modeType';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AssetManager } from '../../framework/assets/assetManager';
import { installAvatarBackend } from '../avatar/roleAvatar';
import {
  BattleEffectViewPlugin,
  SceneAvatarTweenAnimPlugin,
  SceneEffectViewPlugin,
  TimelineNewAvatarDrivePlugin,
} from './field/avatarPlugins';
import { BattleBuffTagViewEffectPlugin, BattleBuffViewPlugin } from './field/buffViews';
import { BattlefieldShakePlugin } from './field/fieldShakePlugin';
import { BattleFieldSoundPlugin } from './field/fieldSoundPlugin';
import { PveModeEnemyAttackedLightEffectPlugin } from './field/hitFlashPlugin';
import { BattleHitImpactPlugin } from './field/hitImpactPlugin';
import { BattleHouseHitPlugin } from './field/houseHitPlugin';
import { BattleLeaderPlugin } from './field/leaderPlugin';
import { BattleLevelUpEffectPlugin } from './field/levelUpEffectPlugin';
import { BattleRushPlugin } from './field/rushPlugin';
import { SceneItemViewPlugin } from './field/sceneItemViewPlugin';
import {
  BattleBgmPlugin,
  BattleRolePlaySkillSpeedPlugin,
  BattleSkillSoundEffectPlugin,
  BattleViewShakePlugin,
  SceneShowBgPlugin,
} from './field/scenePlugins';
import { bindBattleComponents } from './hud/binder';
import { SceneRoleDamageNumberPlugin } from './hud/damageNumbers';
import { BattleRoleBloodViewPlugin } from './hud/roleBars';
import { BattleEndAnimationPlugin } from './mode/endAnimationPlugin';
import {
  BattleReplayRoleCardListViewPlugin,
  BattleRoleCardListViewPlugin,
  PveLeaderSkillPanelPlugin,
  PveReplayLeaderSkillPanelPlugin,
} from './mode/heroPlugins';
import {
  BattleAbyssmUIMonReminderPlugin,
  BattleBubbleTipsPlugin,
  BattleNormalUIMonReminderPlugin,
  PveModeBossAppearEffectPlugin,
} from './mode/noticePlugins';
import {
  PveDicePanelPlugin,
  PveReplayDicePanelPlugin,
  PveReplayRoguePanelPlugin,
  PveRoguePanelPlugin,
} from './mode/offerPlugins';
import { BattleOfflinePausePlugin } from './mode/offlinePausePlugin';
import {
  BattleAbyssmHelperPlugin,
  BattleAbyssmPausePlugin,
  BattleNormalHelperPlugin,
  BattleNormalPausePlugin,
} from './mode/panelPlugins';
import { PveModeBattleEnd, PveModePartVerifyPlugin, PveModeReplayBattleEnd } from './mode/playEndPlugins';
import { RoleBornPlugin } from './mode/roleBornPlugin';
import {
  BattleAbyssmUITextPlugin,
  BattleNormalUITextPlugin,
  BattleUIBtnControlBasePlugin,
  BattleUIInitPlugin,
} from './mode/screenPlugins';
import { UIModel } from './uiModel';

const PACKAGES = ['BattleCore', 'BattleUI'];

/** Loads all textures before the battle begins. Missing files don't prevent it. */
export class BattleResourceCommand extends BattleCommandBase {
  override execute(): void {
    bindBattleComponents();
    const { bgPath, pathHandler } = this.content.enterParam;
    const packages = PACKAGES.map((name) => UIPackage.getByName(name)).filter((found) => found !== null);
    // All packages, and the background.
    const onLoaded = waitForAll(packages.length + 1, () => this.success());
    for (const uiPackage of packages) uiPackage.loadAtlases(onLoaded);
    if (bgPath) AssetManager.instance.loadAsset(pathHandler ? pathHandler(bgPath) : bgPath, onLoaded);
    else onLoaded();
  }
}

export class RegisterViewModelCommand extends RegisterModelCommand {
  protected override viewModels(): BattleModelBase[] {
    return [new UIModel()];
  }
}

/** Plugins that draw the battlefield. */
export const FIELD_VIEW_PLUGINS: readonly PluginClass[] = [
  SceneShowBgPlugin,
  SceneEffectViewPlugin,
  SceneItemViewPlugin,
  BattleRolePlaySkillSpeedPlugin,
  BattleViewShakePlugin, // The whole screen.
  SceneRoleDamageNumberPlugin,
  BattleRoleBloodViewPlugin,
  TimelineNewAvatarDrivePlugin,
  BattleBuffViewPlugin,
  BattleEffectViewPlugin,
  BattleBuffTagViewEffectPlugin,
  BattleSkillSoundEffectPlugin,
  BattleBgmPlugin,
  SceneAvatarTweenAnimPlugin,
  BattleHitImpactPlugin,
  BattlefieldShakePlugin, // Only the battlefield.
  BattleHouseHitPlugin,
  BattleRushPlugin,
  BattleLevelUpEffectPlugin,
  BattleLeaderPlugin,
  BattleFieldSoundPlugin,
  RoleBornPlugin,
  BattleOfflinePausePlugin,
  BattleEndAnimationPlugin,
];

const CHAPTER_VIEW_PLUGINS: readonly PluginClass[] = [
  BattleUIInitPlugin,
  BattleNormalUITextPlugin,
  PveRoguePanelPlugin,
  PveDicePanelPlugin,
  PveLeaderSkillPanelPlugin,
  BattleUIBtnControlBasePlugin,
  BattleNormalPausePlugin,
  BattleNormalHelperPlugin,
  BattleNormalUIMonReminderPlugin,
  BattleRoleCardListViewPlugin,
  PveModeBossAppearEffectPlugin,
  BattleBubbleTipsPlugin,
  PveModePartVerifyPlugin, // Sends the inputs to the server.
  PveModeEnemyAttackedLightEffectPlugin,
];
/** "Abyssm" in the names stands for the tower. */
const TOWER_VIEW_PLUGINS: readonly PluginClass[] = [
  BattleUIInitPlugin,
  BattleAbyssmUITextPlugin,
  BattleAbyssmUIMonReminderPlugin,
  PveRoguePanelPlugin,
  PveDicePanelPlugin,
  PveLeaderSkillPanelPlugin,
  BattleUIBtnControlBasePlugin,
  BattleAbyssmPausePlugin,
  BattleAbyssmHelperPlugin,
  BattleRoleCardListViewPlugin,
  PveModeBossAppearEffectPlugin,
  PveModePartVerifyPlugin,
  PveModeEnemyAttackedLightEffectPlugin,
];

/** Replacements in replays, which need no input from the player. An empty list leaves out the plugin. */
const REPLAY_PLUGINS = new Map<PluginClass, PluginClass | []>([
  [PveRoguePanelPlugin, PveReplayRoguePanelPlugin],
  [PveDicePanelPlugin, PveReplayDicePanelPlugin],
  [PveLeaderSkillPanelPlugin, PveReplayLeaderSkillPanelPlugin],
  [BattleRoleCardListViewPlugin, BattleReplayRoleCardListViewPlugin],
  [PveModePartVerifyPlugin, []],
]);

interface ModePlugins {
  modePlugins: readonly PluginClass[];
  viewPlugins: readonly PluginClass[];
  endPlugin: PluginClass;
}

class RegisterPluginsCommand extends PveRegisterPluginCommand {
  constructor(private readonly _plugins: ModePlugins) {
    super();
  }
  protected override get modePlugins(): readonly PluginClass[] {
    return this._plugins.modePlugins;
  }
  protected override get endPlugin(): PluginClass {
    return this._plugins.endPlugin;
  }
  protected override addGeneralUIPlugin(): void {
    for (const plugin of [...FIELD_VIEW_PLUGINS, ...this._plugins.viewPlugins]) this.registerPlugin(plugin);
  }
}
/** Loads a displayed battle. */
abstract class LoadBattleCommand extends BaseLoadBattleCommand {
  protected abstract readonly plugins: ModePlugins;

  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initCollectResCmd(): void {
    this.registerCommand(new BattleResourceCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new RegisterViewModelCommand());
  }
  protected override initPluginsCmd(): void {
    this.registerCommand(new RegisterPluginsCommand(this.plugins));
  }
}

const toReplayPlugins = ({ modePlugins, viewPlugins }: ModePlugins): ModePlugins => ({
  modePlugins,
  viewPlugins: viewPlugins.flatMap((plugin) => REPLAY_PLUGINS.get(plugin) ?? plugin),
  endPlugin: PveModeReplayBattleEnd,
});

const CHAPTER: ModePlugins = {
  modePlugins: CHAPTER_PLUGINS,
  viewPlugins: CHAPTER_VIEW_PLUGINS,
  endPlugin: PveModeBattleEnd,
};
const TOWER: ModePlugins = {
  modePlugins: TOWER_PLUGINS,
  viewPlugins: TOWER_VIEW_PLUGINS,
  endPlugin: PveModeBattleEnd,
};
class LoadChapterCommand extends LoadBattleCommand {
  protected override readonly plugins = CHAPTER;
}
class LoadTowerCommand extends LoadBattleCommand {
  protected override readonly plugins = TOWER;
}
class LoadChapterReplayCommand extends LoadBattleCommand {
  protected override readonly plugins = toReplayPlugins(CHAPTER);
}
class LoadTowerReplayCommand extends LoadBattleCommand {
  protected override readonly plugins = toReplayPlugins(TOWER);
}

let isRegistered = false;
/** Registers the game modes. Must be called before the first battle. Further calls do nothing. */
export function registerModeFactory(): void {
  if (isRegistered) return;
  isRegistered = true;
  registerActionsAndModes();
  installAvatarBackend();
  BattleModeFactory.registerMode(ModeType.chapter, LoadChapterCommand);
  BattleModeFactory.registerMode(ModeType.tower, LoadTowerCommand);
  BattleModeFactory.registerMode(ModeType.chapterReplay, LoadChapterReplayCommand);
  BattleModeFactory.registerMode(ModeType.towerReplay, LoadTowerReplayCommand);
}
