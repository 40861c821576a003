// Two teams against each other. Both send their heroes' copies from the first moment until a house falls.

import type { CampId } from '../../../src/base/ids';
import { randInfo } from '../../../src/base/randomUtil';
import { BaseLoadBattleCommand, BattleModeFactory } from '../../../src/battle/core/scene/battleCommands';
import { CAMPS, ENEMY, PLAYER } from '../../../src/battle/define/camps';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { type RoleInfoRecord, RoleJob } from '../../../src/battle/define/info/roleRecord';
import { PveModeSceneRoleManagerPlugin } from '../../../src/battle/mode/pveModeSceneRoleManagerPlugin';
import { PveSummonerRefreshPlugin } from '../../../src/battle/mode/summonPlugins';
import {
  FixAssetPathCommand,
  GeneralRegisterPluginCommand,
  RegisterModelCommand,
} from '../../../src/battle/rules/battleCommands';
import { BattlePluginModels } from '../../../src/battle/rules/battlePluginModels';
import { SceneRoleManagerPlugin } from '../../../src/battle/rules/role/sceneRoleManagerPlugin';
import { NO_WINNER } from '../../../src/data/levelData';
import { fighterRole, houseRole, type Team } from '../teams';

export const DUEL = 90010;
const TIME_LIMIT = 180_000;
const HEIGHT = 918;
const LANES = [293, 176, 410, 59, 527];

/** Sends the fighters and ends the duel, in place of a level's waves and its end. */
class DuelPlugin extends BattlePluginModels {
  private readonly _waiting = new Map<RoleInfoRecord, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  override onActive(): void {
    super.onActive();
    for (const { roleInfoList = [] } of this._infoModel.getAllCampInfo().values()) {
      for (const role of roleInfoList) {
        if (role.defineData.roleJob === RoleJob.house) this._roleModel.notifyAddRole(role);
        else this._waiting.set(role, 0);
      }
    }
  }

  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    const dt = this._clockModel.getDeltTime();
    for (const [hero, left] of this._waiting) {
      if (left > dt) this._waiting.set(hero, left - dt);
      else {
        this._waiting.set(hero, left - dt + hero.heroInfo!.dispatchTime);
        this.send(hero);
      }
    }
    this.checkEnd();
  }
  private send(hero: RoleInfoRecord): void {
    const role: RoleInfoRecord = structuredClone(hero);
    const { campId, id } = hero.baseInfo;
    const y = 818;
    role.baseInfo.x = LANES[(Math.abs(id) - 1) % LANES.length];
    role.baseInfo.y = campId === PLAYER ? y : HEIGHT - y;
    role.baseInfo.id = this._roleModel.buildEntityId(campId);
    this._roleModel.notifyAddRole(role);
  }
  private checkEnd(): void {
    const left = CAMPS.map((camp) => {
      const house = this._roleModel.getHouse(camp)?.getInfo();
      return house ? house.hp / house.maxHp : 0;
    });
    const time = this._clockModel.getLogicTime();
    if (left[0] > 0 && left[1] > 0 && time < TIME_LIMIT) return;
    const winner = left[0] === left[1] ? NO_WINNER : left[0] > left[1] ? PLAYER : ENEMY;
    this._recordModel.setBattleEndInfo(this._clockModel.getFrameIndex(), time, winner);
  }
}

class Plugins extends GeneralRegisterPluginCommand {
  protected override addCustomPlugin(): void {
    this.replacePlugin(SceneRoleManagerPlugin, PveModeSceneRoleManagerPlugin);
    this.registerPlugin(PveSummonerRefreshPlugin);
    this.registerPlugin(DuelPlugin);
  }
  protected override addClockDrivePlugin(): void {}
}
class Enter extends BaseLoadBattleCommand {
  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new RegisterModelCommand());
  }
  protected override initPluginsCmd(): void {
    this.registerCommand(new Plugins());
  }
}
BattleModeFactory.registerMode(DUEL, Enter);

export function duelParam(teams: [Team, Team], seed: number): BattleEnterParam {
  const camp = (campId: CampId) => {
    const team = teams[campId - 1];
    const sign = campId === PLAYER ? 1 : -1;
    return {
      campId,
      teamId: campId,
      userId: campId === PLAYER ? 1 : -1,
      roleInfoList: [
        houseRole(team.level, campId, 100 * sign),
        ...team.heroes.map((id, i) => fighterRole(id, team, campId, (i + 1) * sign)),
      ],
    };
  };
  return {
    modeType: DUEL,
    battleId: 1,
    randInfo: randInfo(seed),
    campInfo: { [PLAYER]: camp(PLAYER), [ENEMY]: camp(ENEMY) },
    timeLimit: TIME_LIMIT,
  };
}
