// Models of all battles, and their rules in the order in which they run. Modes add rules or replace some.

import { reportError } from '../../base/report';
import { UserCtlReplayPlugin } from '../core/record/replay';
import {
  BattleCommandBase,
  RegisterModelCommandBase,
  RegisterPluginCommand,
} from '../core/scene/battleCommands';
import type { BattleModelBase } from '../core/scene/battleModel';
import type { PluginClass } from '../core/scene/plugins';
import type { BattleUIModel } from '../define/avatar/battleUIModel';
import type { BattleConfig } from '../define/battleConfig';
import { formatErrors, sanitizeBattleConfig } from '../define/battleConfigCheck';
import { BattleGeneralUtils } from '../model/battleGeneralUtils';
import { BuffModel } from '../model/buffModel';
import { ClockModel } from '../model/clockModel';
import { type BattleCustomModelBase, MapModel, type RoundModel } from '../model/emptyModels';
import { HeroModel } from '../model/heroModel';
import { InfoModel } from '../model/infoModel';
import { ItemsModel } from '../model/itemsModel';
import { RecordModel } from '../model/recordModel';
import { RogueModel } from '../model/rogue/rogueModel';
import { RoleModel } from '../model/roleModel';
import { SkillModel } from '../model/skillModel';
import { SceneRoleAIManagerPlugin } from './ai/sceneRoleAIManagerPlugin';
import { BattlePluginModels } from './battlePluginModels';
import { BattleBuffDispelPlugin } from './buff/battleBuffDispelPlugin';
import { BattleBuffManagerPlugin } from './buff/battleBuffManagerPlugin';
import { BattleRoleBuffTagBurstPlugin } from './buff/battleRoleBuffTagBurstPlugin';
import { SceneBulletManagerPlugin } from './bullet/sceneBulletManagerPlugin';
import { RoleDamageManagerPlugin } from './damage/roleDamageManagerPlugin';
import { BattleRoleMovePlugin } from './move/battleRoleMovePlugin';
import { BattleRolePosLimitInScenePlugin } from './move/battleRolePosLimitInScenePlugin';
import { BattleRoleStrikeFlyPlugin } from './move/battleRoleStrikeFlyPlugin';
import { BattleRecordPlugin } from './record/battleRecordPlugin';
import { FrameDataPlugin } from './record/frameDataPlugin';
import { SceneRoleManagerPlugin } from './role/sceneRoleManagerPlugin';
import { BattleRoleSkillManagerPlugin } from './skill/battleRoleSkillManagerPlugin';
import { SceneSnareManagerPlugin } from './snare/sceneSnareManagerPlugin';
import { SceneRoleTargetChangePlugin } from './target/sceneRoleTargetChangePlugin';

/** Repairs the configuration of the battle, and completes file names in it. Throws if it has no camps or no random seed. */
export class FixAssetPathCommand extends BattleCommandBase {
  override execute(): void {
    const config: BattleConfig = this.content.enterParam;
    const errors = sanitizeBattleConfig(config);
    if (errors.length > 0) reportError(`configuration of battle ${config.battleId}: ${formatErrors(errors)}`);
    BattleGeneralUtils.fixCampInfoHash(config.campInfo);
    this.success();
  }
}

/** Separate from `BattleModels`, where the client declares its own class for `uiModel`. */
interface ViewModels {
  /** The view. Undefined in headless battles. */
  uiModel?: BattleUIModel;
}
declare module '../core/scene/battleModel' {
  interface BattleModels extends ViewModels {
    /** Camps, and the size of the field. */
    infoModel: InfoModel;
    clockModel: ClockModel;
    /** Cards that are offered and picked. */
    cardModel: RogueModel;
    /** Heroes of both camps, whether they are deployed, and their levels in this battle. */
    heroModel: HeroModel;
    /** Roles on the field: soldiers, monsters, houses and leaders. */
    roleModel: RoleModel;
    /** Bullets and snares. */
    itemModel: ItemsModel;
    skillModel: SkillModel;
    buffModel: BuffModel;
    recordModel: RecordModel;
    mapModel: MapModel;
    roundModel?: RoundModel;
    customModeModel?: BattleCustomModelBase;
  }
}

/** Registers the models of the battle. */
export class RegisterModelCommand extends RegisterModelCommandBase {
  protected override models(): BattleModelBase[] {
    return [
      new InfoModel(),
      new ClockModel(),
      new RogueModel(),
      new HeroModel(),
      new RoleModel(),
      new ItemsModel(),
      new SkillModel(),
      new BuffModel(),
      new RecordModel(),
      new MapModel(),
      ...this.viewModels(),
    ];
  }
  /** Headless battles have no view models. */
  protected viewModels(): BattleModelBase[] {
    return [];
  }
}

/** Starts the clock. */
export class BattleLogicDrivePlugin extends BattlePluginModels {
  override onActive(): void {
    this._clockModel.startBattle();
  }
}

const COMMON_PLUGINS: readonly PluginClass[] = [
  FrameDataPlugin,
  UserCtlReplayPlugin,
  BattleRecordPlugin,
  SceneBulletManagerPlugin,
  SceneSnareManagerPlugin,
  RoleDamageManagerPlugin,
  BattleBuffManagerPlugin,
  BattleRoleBuffTagBurstPlugin,
  BattleBuffDispelPlugin,
  BattleRoleStrikeFlyPlugin,
  BattleRoleMovePlugin,
  SceneRoleAIManagerPlugin,
  BattleRoleSkillManagerPlugin,
  SceneRoleManagerPlugin,
  SceneRoleTargetChangePlugin,
  BattleRolePosLimitInScenePlugin,
];

/** Registers the common rules, then those of the game mode. */
export class GeneralRegisterPluginCommand extends RegisterPluginCommand {
  protected override initPlugins(): void {
    for (const cls of COMMON_PLUGINS) this.registerPlugin(cls);
    this.initRogueEffectPlugins();
    this.addGeneralUIPlugin();
    this.addCustomPlugin();
    this.addClockDrivePlugin();
  }
  // Hooks that register the plugins of a battle mode.
  protected initRogueEffectPlugins(): void {}
  protected addGeneralUIPlugin(): void {}
  protected addCustomPlugin(): void {}
  /** The clock starts last, so that all other plugins are already listening. */
  protected addClockDrivePlugin(): void {
    this.registerPlugin(BattleLogicDrivePlugin);
  }
}
