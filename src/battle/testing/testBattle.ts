// Headless battles for tests, with only the roles that the test defines.

import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { randInfo } from '../../base/randomUtil';
import { ConfigParser } from '../../data/configParser';
import { ModeType } from '../../data/modeType';
import { Attr } from '../../data/props';
import { DataService } from '../../data/tables';
import { BaseLoadBattleCommand, BattleModeFactory } from '../core/scene/battleCommands';
import type { BattleEvents } from '../core/scene/battleDispatcher';
import type { BattleModelBase } from '../core/scene/battleModel';
import type { BattleScene } from '../core/scene/battleScene';
import type { BattlePluginBase, PluginClass } from '../core/scene/plugins';
import type { ScriptNode } from '../core/timeline/actionBase';
import type { BattleConfig } from '../define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../define/camps';
import type { RoleInfoRecord, SkillRecord } from '../define/info/roleRecord';
import { AIType, SkillType } from '../define/info/roleRecord';
import { SceneObjectType } from '../define/info/sceneObjectInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { TimelineLibrary } from '../define/timelineLibrary';
import type { BuffModel } from '../model/buffModel';
import type { ClockModel } from '../model/clockModel';
import type { ItemsModel } from '../model/itemsModel';
import type { RecordModel } from '../model/recordModel';
import type { RoleModel } from '../model/roleModel';
import type { SkillModel } from '../model/skillModel';
import {
  FixAssetPathCommand,
  GeneralRegisterPluginCommand,
  RegisterModelCommand,
} from '../rules/battleCommands';

const TEST_MODE = 90001;

/** Tests set `uiModel` to run a battle with a view. */
export const testView: { uiModel: BattleModelBase | null } = { uiModel: null };
class RegisterTestModelsCommand extends RegisterModelCommand {
  protected override viewModels(): BattleModelBase[] {
    return testView.uiModel ? [testView.uiModel] : [];
  }
}
class RegisterTestPluginsCommand extends GeneralRegisterPluginCommand {
  /** Tests tick the clock themselves. */
  protected override addClockDrivePlugin(): void {}
}
class EnterTestBattleCommand extends BaseLoadBattleCommand {
  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new RegisterTestModelsCommand());
  }
  protected override initPluginsCmd(): void {
    this.registerCommand(new RegisterTestPluginsCommand());
  }
}
BattleModeFactory.registerMode(TEST_MODE, EnterTestBattleCommand);

/** Loads the battle tables. Tables that aren't given are empty. */
export function installTestTables(tables: Record<string, object[]> = {}): void {
  const parser = new ConfigParser();
  const tableNames = [
    'attributeSetting',
    'battlePtSetting',
    'barrierConstantSetting',
    'chapterSetting',
    'rogueOptionSetting',
    'rogueSpecialRuleSetting',
    'skillBase',
    'skillBuff',
    'unitRepressionSetting',
  ];
  const emptyTables = Object.fromEntries(tableNames.map((name) => [name, []]));
  parser.addPatchCfg({ ...emptyTables, ...tables });
  DataService.instance.setupData(parser);
}

export interface RoleOptions {
  id: number;
  camp?: CampId;
  x?: number;
  y?: number;
  job?: number;
  ai?: number;
  speed?: number;
  bornTime?: number;
  /** Properties by ID, which override the default ones. */
  props?: Record<number, number>;
  skills?: (Partial<SkillRecord> & { skillId: number })[];
  define?: object;
  hero?: object;
}

export function createRoleRecord(options: RoleOptions): RoleInfoRecord {
  const {
    id,
    camp = PLAYER_CAMP,
    x = 100,
    y = 100,
    job = 1,
    ai = AIType.stationaryUninterruptible,
    speed = 100,
    bornTime = 0,
  } = options;
  const hp = options.props?.[Attr.hp] ?? 1000;
  return {
    baseInfo: { id, campId: camp, x, y, aiType: ai },
    defineData: {
      defineId: id,
      defineType: SceneObjectType.role,
      avatarType: 'spn',
      avatarPath: 'a/b.json',
      height: 40,
      quality: 1,
      roleJob: job,
      maxSpeed: speed,
      bornTime,
      ...options.define,
    },
    propInfo: {
      propValues: {
        [Attr.atk]: 100,
        [Attr.def]: 0,
        [Attr.hp]: hp,
        [Attr.maxHp]: hp,
        [Attr.addCritDamage]: 15000,
        [Attr.addDodgeOff]: 10000,
        [Attr.atkSpeed]: 100,
        [Attr.findRange]: 400,
        [Attr.atkRange]: 100,
        ...options.props,
      },
    },
    skillInfo: {
      skillInfoList: (options.skills ?? []).map((skill) => ({
        skillType: SkillType.basicAttack,
        skillCD: 1000,
        timelinePath: 'none/none.json',
        ...skill,
      })),
    },
    ...(options.hero && { heroInfo: options.hero as RoleInfoRecord['heroInfo'] }),
  };
}

export function createBattleConfig(roles: RoleOptions[], seed = 1234): BattleConfig {
  const camp = (campId: CampId) => ({
    campId,
    teamId: campId,
    userId: campId === PLAYER_CAMP ? 10001 : -1,
    roleInfoList: roles.filter((role) => (role.camp ?? PLAYER_CAMP) === campId).map(createRoleRecord),
  });
  return {
    modeType: ModeType.chapter,
    battleId: 1,
    randInfo: randInfo(seed),
    campInfo: { [PLAYER_CAMP]: camp(PLAYER_CAMP), [ENEMY_CAMP]: camp(ENEMY_CAMP) },
  };
}

/** Registers a script under a path. */
export function addScript(path: string, actionData: ScriptNode[]): void {
  TimelineLibrary.add({ [path]: { fileType: 'timelineConfig', data: { actionData } } });
}

export class TestBattle {
  readonly scene: BattleScene = BattleModeFactory.buildBattleScene(TEST_MODE);
  readonly clock: ClockModel;
  readonly roles: RoleModel;
  readonly buffs: BuffModel;
  readonly items: ItemsModel;
  readonly skills: SkillModel;
  readonly record: RecordModel;
  /** Events since `listen`, in their order. */
  readonly events: { type: string; data: any }[] = [];

  /** `seed` only applies to a list of roles. A configuration has its own random numbers. */
  constructor(setup: RoleOptions[] | BattleConfig, seed?: number) {
    const config = Array.isArray(setup) ? createBattleConfig(setup, seed) : setup;
    this.scene.enterBattle(config);
    const { battleModel: model } = this.scene;
    this.clock = model.getModel('clockModel');
    this.roles = model.getModel('roleModel');
    this.buffs = model.getModel('buffModel');
    this.items = model.getModel('itemModel');
    this.skills = model.getModel('skillModel');
    this.record = model.getModel('recordModel');
  }

  tick(times = 1): this {
    for (let i = 0; i < times; i++) this.clock.nextLogicTick();
    return this;
  }
  fire<K extends keyof BattleEvents, T extends BattleEvents[K]>(type: K, data: T): T {
    this.scene.dispatcher.dispatchEventWith(type, data);
    return data;
  }
  listen(...types: (keyof BattleEvents)[]): this {
    for (const type of types)
      this.scene.dispatcher.on(type, ({ data }: AppEvent) => void this.events.push({ type, data }));
    return this;
  }
  role(id: number): BattleSceneRole {
    return this.roles.getRoleByIdIgnoreAlive(id)!;
  }
  info(id: number) {
    return this.role(id).getInfo();
  }
  plugin<T extends BattlePluginBase>(cls: PluginClass<T>): T {
    return this.scene.getPluginMediator().getPlugin(cls)!;
  }
  /** Replaces the battle's random numbers. After the given values, they are 0.5. */
  mockRandom(...values: number[]): void {
    this.scene.battleModel.random = () => values.shift() ?? 0.5;
  }
}
