// Battle mode for tests: two teams fight until a house is destroyed. Heroes spawn repeatedly, starting immediately.

import type { CampId } from '../../../src/base/ids';
import { randInfo } from '../../../src/base/randomUtil';
import { BaseLoadBattleCommand, BattleModeFactory } from '../../../src/battle/core/scene/battleCommands';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { type RoleInfoRecord, SpecialJob } from '../../../src/battle/define/info/roleRecord';
import { PveModeSceneRoleManagerPlugin } from '../../../src/battle/mode/pveModeSceneRoleManagerPlugin';
import { PveSummonerRefreshPlugin } from '../../../src/battle/mode/summonPlugins';
import { FIELD_HEIGHT } from '../../../src/battle/model/battleGeneralUtils';
import {
  FixAssetPathCommand,
  GeneralRegisterPluginCommand,
  RegisterModelCommand,
} from '../../../src/battle/rules/battleCommands';
import { BattlePluginModels } from '../../../src/battle/rules/battlePluginModels';
import { SceneRoleManagerPlugin } from '../../../src/battle/rules/role/sceneRoleManagerPlugin';
import { NO_WINNER } from '../../../src/data/levelData';
import { createFighterRole, createHouseRole, type Team } from '../teams';

export const DUEL = 90010;
const TIME_LIMIT_MS = 180_000;
const PLAYER_SPAWN_Y = 818;
const LANES_X = [293, 176, 410, 59, 527];

/** Spawns the heroes and detects the end, instead of the waves and victory rules of levels. */
class DuelPlugin extends BattlePluginModels {
  /** Time in ms until each hero spawns again. */
  private readonly _timeToSpawn = new Map<RoleInfoRecord, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  override onActive(): void {
    super.onActive();
    for (const { roleInfoList = [] } of this._infoModel.getAllCampInfo().values()) {
      for (const role of roleInfoList) {
        if (role.defineData.roleJob === SpecialJob.house) this._roleModel.notifyAddRole(role);
        else this._timeToSpawn.set(role, 0);
      }
    }
  }

  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    const elapsedMs = this._clockModel.getDeltTime();
    for (const [hero, timeToSpawn] of this._timeToSpawn) {
      let remainingMs = timeToSpawn - elapsedMs;
      if (remainingMs <= 0) {
        this.spawn(hero);
        remainingMs += hero.heroInfo!.dispatchTime;
      }
      this._timeToSpawn.set(hero, remainingMs);
    }
    this.checkEnd();
  }
  private spawn(hero: RoleInfoRecord): void {
    const role: RoleInfoRecord = structuredClone(hero);
    const { campId, id } = hero.baseInfo;
    role.baseInfo.x = LANES_X[(Math.abs(id) - 1) % LANES_X.length];
    role.baseInfo.y = campId === PLAYER_CAMP ? PLAYER_SPAWN_Y : FIELD_HEIGHT - PLAYER_SPAWN_Y;
    role.baseInfo.id = this._roleModel.buildEntityId(campId);
    this._roleModel.notifyAddRole(role);
  }
  private checkEnd(): void {
    const [playerHealth, enemyHealth] = [PLAYER_CAMP, ENEMY_CAMP].map((campId) => {
      const house = this._roleModel.getHouse(campId)?.getInfo();
      return house ? house.hp / house.maxHp : 0;
    });
    const time = this._clockModel.getLogicTime();
    if (playerHealth > 0 && enemyHealth > 0 && time < TIME_LIMIT_MS) return;
    let winner = NO_WINNER;
    if (playerHealth > enemyHealth) winner = PLAYER_CAMP;
    else if (playerHealth < enemyHealth) winner = ENEMY_CAMP;
    this._recordModel.setBattleEndInfo(this._clockModel.getFrameIndex(), time, winner);
  }
}

class RegisterDuelPluginsCommand extends GeneralRegisterPluginCommand {
  protected override addCustomPlugin(): void {
    this.replacePlugin(SceneRoleManagerPlugin, PveModeSceneRoleManagerPlugin);
    this.registerPlugin(PveSummonerRefreshPlugin);
    this.registerPlugin(DuelPlugin);
  }
  protected override addClockDrivePlugin(): void {}
}
class LoadDuelCommand extends BaseLoadBattleCommand {
  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new RegisterModelCommand());
  }
  protected override initPluginsCmd(): void {
    this.registerCommand(new RegisterDuelPluginsCommand());
  }
}
BattleModeFactory.registerMode(DUEL, LoadDuelCommand);

export function createDuelParam(teams: [Team, Team], seed: number): BattleConfig {
  const createCampInfo = (campId: CampId) => {
    const team = teams[campId - 1];
    const sign = campId === PLAYER_CAMP ? 1 : -1;
    return {
      campId,
      teamId: campId,
      userId: campId === PLAYER_CAMP ? 1 : -1,
      roleInfoList: [
        createHouseRole(team.level, campId, 100 * sign),
        ...team.heroes.map((id, i) => createFighterRole(id, team, campId, (i + 1) * sign)),
      ],
    };
  };
  return {
    modeType: DUEL,
    battleId: 1,
    randInfo: randInfo(seed),
    campInfo: { [PLAYER_CAMP]: createCampInfo(PLAYER_CAMP), [ENEMY_CAMP]: createCampInfo(ENEMY_CAMP) },
    timeLimit: TIME_LIMIT_MS,
  };
}
