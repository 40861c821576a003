// The models of every battle, and its rules in the order in which they act. Modes add rules, or replace some.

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
import type { BattleEnterParam } from '../define/enterParam';
import { describeFaults, sanitizeEnterParam } from '../define/enterParamCheck';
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

/** Puts the start parameter right, and completes file names in it. Throws when it has no camps or no seed. */
export class FixAssetPathCommand extends BattleCommandBase {
  override execute(): void {
    const param: BattleEnterParam = this.content.enterParam;
    const faults = sanitizeEnterParam(param);
    if (faults.length > 0)
      reportError(`enter parameter of battle ${param.battleId}: ${describeFaults(faults)}`);
    BattleGeneralUtils.fixCampInfoHash(param.campInfo);
    this.success();
  }
}

interface ViewModels {
  /** The screen; none in a battle that nobody watches. */
  uiModel?: BattleUIModel;
}
declare module '../core/scene/battleModel' {
  interface BattleModels extends ViewModels {
    /** The camps, and how large the field is. */
    infoModel: InfoModel;
    clockModel: ClockModel;
    /** The cards that are offered and taken. */
    cardModel: RogueModel;
    /** The heroes of both camps: awake or not, and their levels in this battle. */
    heroModel: HeroModel;
    /** Whoever stands on the field: soldiers, monsters, houses, leaders. */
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
  /** None in a battle that nobody watches. */
  protected viewModels(): BattleModelBase[] {
    return [];
  }
}

export class BattleLogicDrivePlugin extends BattlePluginModels {
  override onActive(): void {
    this._clockModel.startBattle();
  }
}

const RULES: readonly PluginClass[] = [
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

export class GeneralRegisterPluginCommand extends RegisterPluginCommand {
  protected override initPlugins(): void {
    for (const cls of RULES) this.registerPlugin(cls);
    this.initRogueEffectPlugins();
    this.addGeneralUIPlugin();
    this.addCustomPlugin();
    this.addClockDrivePlugin();
  }
  protected initRogueEffectPlugins(): void {}
  protected addGeneralUIPlugin(): void {}
  protected addCustomPlugin(): void {}
  /** Starts the clock. It is the last plugin: by now all others listen. */
  protected addClockDrivePlugin(): void {
    this.registerPlugin(BattleLogicDrivePlugin);
  }
}
