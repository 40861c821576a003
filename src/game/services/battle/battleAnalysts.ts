// Two runs of one battle must be the same to the last bit. Where they aren't, these classes find the first difference.

import type { BattleTest } from '../../../battle/model/recordModel';
import type { FrameSnapshot } from '../../../battle/rules/record/frameDataPlugin';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { StringUtils } from '../../utils/stringUtils';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** The first value that differs, written "roles.12.pos.x: 3 / 4"; empty when all are the same. */
function findDifference(first: unknown, second: unknown, path: string[] = []): string {
  if (isRecord(first) && isRecord(second)) {
    for (const key of new Set([...Object.keys(first), ...Object.keys(second)])) {
      const found = findDifference(first[key], second[key], [...path, key]);
      if (found) return found;
    }
    return '';
  }
  if (Object.is(first, second)) return '';
  return `${path.join('.')}: ${JSON.stringify(first)} / ${JSON.stringify(second)}`;
}

const COMPARED_FIELDS = [
  'clientVersion',
  'winCampId',
  'record',
  'userCtlData',
  'endFrame',
  'endTime',
  'endRecordTime',
];
const pickCompared = (end: Record<string, unknown>) =>
  Object.fromEntries(COMPARED_FIELDS.map((field) => [field, end[field]]));

export class BattleFrameAnalyst {
  /** The first frame in which the two runs differ, and its first difference. */
  checkFrames(played: FrameSnapshot[], checked: FrameSnapshot[]): string {
    for (const [i, frame] of played.entries()) {
      const found = findDifference(frame, checked[i]);
      if (found) return `第${frame.frameIndex}帧 ${found}`;
    }
    return '';
  }
}

/** The lists in which a battle notes what happens, and how each is called here. */
const NOTES = {
  randoms: '【随机数】',
  addHero: '【添加英雄】',
  servantRefresh: '【添加仆从刷新】',
  monsterRefresh: '【添加怪物刷新】',
  addBullets: '【添加弹道】',
  addSnares: '【添加陷阱】',
  dieRoles: '【角色死亡】',
  dieBullets: '【弹道销毁】',
  dieSnares: '【陷阱销毁】',
  buildCards: '【获取卡片】',
  useCard: '【使用卡片】',
};
type Notes = BattleTest['recordInfos'];
/** How many notes are listed before and after the first that differs. */
const CONTEXT_LINES = 10;

export class BattleVerifyAnalyst {
  /** For each list that differs, the place where the notes of the two runs begin to do so. */
  checkRecordInfos(played: Notes, checked: Notes): string[] {
    return Object.entries(NOTES).flatMap(([name, label]) => {
      const [first, second] = [played[name] ?? [], checked[name] ?? []];
      const length = Math.max(first.length, second.length);
      let at = 0;
      while (at < length && first[at] === second[at]) at++;
      if (first.length === 0 || at === length) return [];
      const lines = [`${label} ${at}`];
      for (let i = Math.max(0, at - CONTEXT_LINES); i < Math.min(length, at + CONTEXT_LINES + 1); i++)
        lines.push(`${first[i] ?? '无'} / ${second[i] ?? '无'}`);
      return lines.join('\n');
    });
  }
  /** Compares the results of two runs, unless `frame` names a difference. The player is told of any difference. */
  checkEndParam(battleId: number, played: object, checked: object, frame = ''): boolean {
    const found = frame || findDifference(pickCompared({ ...played }), pickCompared({ ...checked }));
    if (!found) {
      console.log('###############【verify success】###############');
      return true;
    }
    console.error(`###############【verify failed】############### ${found}`);
    SystemPanels.showConfirmPanel(
      `校验不通过,已自动复制当前战斗id，请退出当前账号,并发送@Quorrin  battleId:${battleId}\n${found}`,
      () => StringUtils.copy(String(battleId)),
    );
    return false;
  }
}
