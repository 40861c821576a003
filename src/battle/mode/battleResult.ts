import type { CampId } from '../../base/ids';
import { LevelData } from '../../data/levelData';
import type { BattleConfig } from '../define/battleConfig';
import { PLAYER_CAMP } from '../define/camps';
import type { BattleResult, RecordModel } from '../model/recordModel';
import type { RogueModel } from '../model/rogue/rogueModel';
import type { RoleModel } from '../model/roleModel';
import { StatisticKind } from '../rules/record/battleRecordPlugin';

interface Models {
  param: BattleConfig;
  record: RecordModel;
  rogue: RogueModel;
  roles: RoleModel;
}

/**
 * Returns the number of stars. It depends on the remaining hit points of the house, but a victory has at least one.
 */
function countStars(winCampId: CampId, levelId: number, houseHpPer: number): number {
  if (winCampId !== PLAYER_CAMP) return 0;
  // One row for each star, with the required hit points in percent.
  const rows = LevelData.getLevelStarReward(levelId);
  for (let stars = rows.length; stars > 1; stars--) {
    if (houseHpPer >= rows[stars - 1].condition) return stars;
  }
  return 1;
}

export function buildBattleResult(winCampId: CampId, { param, record, rogue, roles }: Models): BattleResult {
  const sumRecord = (kind: number): number => {
    let sum = 0;
    // The enemy's roles have negative IDs.
    for (const [id, values] of record.getRecord()) if (id >= 0) sum += values.get(kind) ?? 0;
    return sum;
  };
  return {
    star: countStars(winCampId, param.modeData?.chapterId ?? 0, record.getHouseHpPer()),
    fightWave: rogue.reachedWave,
    killBossCount: sumRecord(StatisticKind.killBoss),
    killMonsterCount: sumRecord(StatisticKind.killMonster),
    fightDuration: record.battleRecordTime,
    reviveTimes: 0,
    freeReviveTimes: 0,
    winCampId,
    mainCampHp: roles.getHouseIgnoreAlive(PLAYER_CAMP)?.getInfo().hp ?? 0,
    battleSkillInfoStr: record.getBattleSkillInfoStr(),
    bonus: record.getBonus().bonusWrapperToString(),
  };
}
