// Two runs of one battle must be the same to the last bit. Where they are not, these tell where they part.

import { ObjectUtils } from '../../../base/objectUtils';
import { BattleLog } from '../../../battle/define/battleLog';
import type { FrameSnapshot } from '../../../battle/rules/record/frameDataPlugin';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { StringUtils } from '../../utils/stringUtils';

type Dict = Record<string, any>;
const same = (a: unknown, b: unknown): boolean => ObjectUtils.checkObjectValueEqual(a, b, 0);
const differing = (a: Dict = {}, b: Dict = {}): string[] =>
  [...new Set([...Object.keys(a), ...Object.keys(b)])].filter((key) => !same(a[key], b[key]));

const COMPARED = [
  'clientVersion',
  'winCampId',
  'record',
  'userCtlData',
  'endFrame',
  'endTime',
  'endRecordTime',
];
const LISTS: Record<string, string> = {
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
const AROUND = 10;

export class BattleVerifyAnalyst {
  /** Compares two end parameters; a difference is shown to the player. */
  checkEndParam(battleId: number, played: Dict, checked: Dict): boolean {
    const faults = COMPARED.filter((field) => !same(played[field], checked[field]));
    if (faults.length === 0) {
      console.log('###############【verify success】###############');
      return true;
    }
    console.error('###############【verify failed】###############');
    for (const field of faults)
      BattleLog.d(`${field}: ${JSON.stringify(played[field])} / ${JSON.stringify(checked[field])}`);
    SystemPanels.showConfirmPanel(
      `校验不通过,已自动复制当前战斗id，请退出当前账号,并发送@Quorrin  battleId:${battleId}`,
      () => StringUtils.copy(String(battleId)),
    );
    return false;
  }
  /** What happened in both runs around the first difference of each list. */
  checkRecordInfos(played: Record<string, string[]>, checked: Record<string, string[]>): void {
    for (const [name, title] of Object.entries(LISTS)) {
      const first = played[name] ?? [];
      if (first.length === 0) continue;
      const second = checked[name] ?? [];
      const length = Math.max(first.length, second.length);
      const at = Array.from({ length }, (_, i) => i).find((i) => first[i] !== second[i]);
      if (at === undefined) continue;
      for (let i = Math.max(0, at - AROUND); i <= at + AROUND; i++)
        BattleLog.d(`${title}${i}: ${first[i] ?? '无'} / ${second[i] ?? 'noData'}`);
    }
  }
}

export class BattleFrameAnalyst {
  /** The first frame in which the runs differ, or -1. */
  checkFrames(played: FrameSnapshot[], checked: FrameSnapshot[]): number {
    const at = played.findIndex((frame, i) => !same(frame, checked[i]));
    for (let i = Math.max(0, at - 1); at >= 0 && i <= at + 1; i++) this.logFrame(played[i], checked[i]);
    return at < 0 ? -1 : played[at].frameIndex;
  }
  private logFrame(played: FrameSnapshot | undefined, checked: FrameSnapshot | undefined): void {
    for (const id of differing(played?.roles, checked?.roles)) {
      const [before, after] = [played?.roles[Number(id)], checked?.roles[Number(id)]];
      BattleLog.d(`${played?.frameIndex} role ${id} differs in ${differing(before, after).join()}`);
    }
  }
}
