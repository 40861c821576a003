import type { CampId } from '../../base/ids';
import { LevelData } from '../../data/levelData';
import { PLAYER } from '../define/camps';
import type { BattleEnterParam } from '../define/enterParam';
import type { BattleResult, RecordModel } from '../model/recordModel';
import type { RogueModel } from '../model/rogue/rogueModel';
import type { RoleModel } from '../model/roleModel';
import { RecordKind } from '../rules/record/battleRecordPlugin';

interface Models {
  param: BattleEnterParam;
  record: RecordModel;
  rogue: RogueModel;
  roles: RoleModel;
}

/** The best row whose share of the house's hit points is left; a victory is always worth one star. */
function starsOf(winCampId: CampId, levelId: number, houseHpPer: number): number {
  if (winCampId !== PLAYER) return 0;
  const rows = LevelData.getLevelStarReward(levelId);
  for (let stars = rows.length; stars > 1; stars--) if (houseHpPer >= rows[stars - 1].condition) return stars;
  return 1;
}

export function buildBattleResult(winCampId: CampId, { param, record, rogue, roles }: Models): BattleResult {
  const total = (kind: number): number => {
    let sum = 0;
    for (const [key, kinds] of record.getRecord()) if (key >= 0) sum += kinds.get(kind) ?? 0;
    return sum;
  };
  return {
    star: starsOf(winCampId, param.modeData?.chapterId ?? 0, record.getHouseHpPer()),
    fightWave: rogue.reachedWave,
    killBossCount: total(RecordKind.killBoss),
    killMonsterCount: total(RecordKind.killMonster),
    fightDuration: record.battleRecordTime,
    reviveTimes: 0,
    freeReviveTimes: 0,
    winCampId,
    mainCampHp: roles.getHouse(PLAYER, false)?.getInfo().hp ?? 0,
    battleSkillInfoStr: record.getBattleSkillInfoStr(),
    bonus: record.getBonus().bonusWrapperToString(),
  };
}
