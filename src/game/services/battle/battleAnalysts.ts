// Finds differences between two runs of a battle. Battles must be deterministic, because the server runs them again to
// verify the results.

import type { FrameSnapshot } from '../../../battle/model/frameSnapshot';
import type { BattleTrace } from '../../../battle/model/recordModel';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { StringUtils } from '../../utils/stringUtils';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** Returns the first difference, such as "roles.12.pos.x: 3 / 4", or an empty string. */
function findDifference(playedValue: unknown, replayedValue: unknown, path: string[] = []): string {
  if (isRecord(playedValue) && isRecord(replayedValue)) {
    for (const key of new Set([...Object.keys(playedValue), ...Object.keys(replayedValue)])) {
      const difference = findDifference(playedValue[key], replayedValue[key], [...path, key]);
      if (difference) return difference;
    }
    return '';
  }
  if (Object.is(playedValue, replayedValue)) return '';
  return `${path.join('.')}: ${JSON.stringify(playedValue)} / ${JSON.stringify(replayedValue)}`;
}

/** Fields of the report that must be identical. */
const COMPARED_FIELDS = [
  'clientVersion',
  'winCampId',
  'record',
  'userCtlData',
  'endFrame',
  'endTime',
  'endRecordTime',
];
const pickComparedFields = (report: Record<string, unknown>) =>
  Object.fromEntries(COMPARED_FIELDS.map((field) => [field, report[field]]));

/** Compares the states after each tick. The played run is the player's, the replayed one headless. */
export class BattleFrameAnalyst {
  /** Returns the first frame in which the two runs differ, and its first difference. */
  checkFrames(playedFrames: FrameSnapshot[], replayedFrames: FrameSnapshot[]): string {
    for (const [i, frame] of playedFrames.entries()) {
      const difference = findDifference(frame, replayedFrames[i]);
      if (difference) return `第${frame.frameIndex}帧 ${difference}`;
    }
    return '';
  }
}

/** Lists in which a battle records its events, and their labels. */
const EVENT_LABELS = {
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
type EventLists = BattleTrace['recordInfos'];
/** Number of entries listed before and after the first difference. */
const CONTEXT_LINES = 10;

/** Compares the events and reports of two runs of a battle. */
export class BattleVerifyAnalyst {
  /** Returns the entries around the first difference of each list that differs. */
  checkRecordInfos(playedEvents: EventLists, replayedEvents: EventLists): string[] {
    const differences: string[] = [];
    for (const [name, label] of Object.entries(EVENT_LABELS)) {
      const playedEntries = playedEvents[name] ?? [];
      const replayedEntries = replayedEvents[name] ?? [];
      // The played battle didn't record this list, so there is nothing to compare.
      if (playedEntries.length === 0) continue;
      const pairs = Array.from(
        { length: Math.max(playedEntries.length, replayedEntries.length) },
        (_, i) => [playedEntries[i], replayedEntries[i]] as const,
      );
      const index = pairs.findIndex(([played, replayed]) => played !== replayed);
      if (index < 0) continue;
      const lines = pairs
        .slice(Math.max(0, index - CONTEXT_LINES), index + CONTEXT_LINES + 1)
        .map(([played, replayed]) => `${played ?? '无'} / ${replayed ?? '无'}`);
      differences.push([`${label} ${index}`, ...lines].join('\n'));
    }
    return differences;
  }
  /**
   * Compares the reports of two runs, unless `frameDifference` is already set. A difference opens a dialog for testers.
   * Its text says that the battle ID was copied, but browsers allow that only after a tap on the button.
   */
  checkEndParam(
    battleId: number,
    playedReport: object,
    replayedReport: object,
    frameDifference = '',
  ): boolean {
    const difference =
      frameDifference ||
      findDifference(pickComparedFields({ ...playedReport }), pickComparedFields({ ...replayedReport }));
    if (!difference) {
      console.log('###############【verify success】###############');
      return true;
    }
    console.error(`###############【verify failed】############### ${difference}`);
    SystemPanels.showConfirmPanel(
      `校验不通过,已自动复制当前战斗id，请退出当前账号,并发送@Quorrin  battleId:${battleId}\n${difference}`,
      () => StringUtils.copy(String(battleId)),
    );
    return false;
  }
}
