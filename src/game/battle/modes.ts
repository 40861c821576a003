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
import { installAvatarBackend } from './avatar/roleAvatar';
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

/** Replacements for plugins that require input from the player. */
const REPLAY_PLUGINS = new Map<PluginClass, PluginClass>([
  [PveRoguePanelPlugin, PveReplayRoguePanelPlugin],
  [PveDicePanelPlugin, PveReplayDicePanelPlugin],
  [PveLeaderSkillPanelPlugin, PveReplayLeaderSkillPanelPlugin],
  [BattleRoleCardListViewPlugin, BattleReplayRoleCardListViewPlugin],
]);

interface ModePlugins {
  modePlugins: readonly PluginClass[];
  viewPlugins: readonly PluginClass[];
  endPlugin: PluginClass;
}

/** Creates the command class that loads battles of a mode. */
function createLoadCommand({
  modePlugins,
  viewPlugins,
  endPlugin,
}: ModePlugins): new () => BaseLoadBattleCommand {
  class RegisterPlugins extends PveRegisterPluginCommand {
    protected override readonly modePlugins = modePlugins;
    protected override readonly endPlugin = endPlugin;
    protected override addGeneralUIPlugin(): void {
      for (const plugin of [...FIELD_VIEW_PLUGINS, ...viewPlugins]) this.registerPlugin(plugin);
    }
  }
  return class LoadBattleCommand extends BaseLoadBattleCommand {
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
      this.registerCommand(new RegisterPlugins());
    }
  };
}

/** Returns the plugins for replays, which need no input and send nothing to the server. */
const toReplayPlugins = ({ modePlugins, viewPlugins }: ModePlugins): ModePlugins => ({
  modePlugins,
  viewPlugins: viewPlugins
    .filter((plugin) => plugin !== PveModePartVerifyPlugin)
    .map((plugin) => REPLAY_PLUGINS.get(plugin) ?? plugin),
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

let isRegistered = false;
/** Registers the game modes. Must be called before the first battle. Further calls do nothing. */
export function registerModeFactory(): void {
  if (isRegistered) return;
  isRegistered = true;
  registerActionsAndModes();
  installAvatarBackend();
  const registerMode = (mode: number, plugins: ModePlugins): void =>
    BattleModeFactory.registerMode(mode, createLoadCommand(plugins));
  registerMode(ModeType.chapter, CHAPTER);
  registerMode(ModeType.tower, TOWER);
  registerMode(ModeType.chapterReplay, toReplayPlugins(CHAPTER));
  registerMode(ModeType.towerReplay, toReplayPlugins(TOWER));
}
