import { BonusWrapper } from '../../base/bonus';
import type { CampId } from '../../base/ids';
import { ObjectUtils } from '../../base/objectUtils';
import type { UserCtlData } from '../core/record/recordModelBase';
import { RecordModelBase } from '../core/record/recordModelBase';
import { otherCamp, PLAYER } from '../define/camps';
import { RoleJob } from '../define/info/roleRecord';
import { RecordTimeLineData } from './recordTimeLineData';

let clientVersion: () => string = () => '0.0.0';
/** The record names the game's version: another one may fight the same battle differently. */
export function setClientVersion(read: () => string): void {
  clientVersion = read;
}

export interface BattleResult {
  star: number;
  /** The wave that was reached. */
  fightWave: number;
  killBossCount: number;
  killMonsterCount: number;
  /** ms */
  fightDuration: number;
  reviveTimes: number;
  freeReviveTimes: number;
  winCampId: CampId;
  mainCampHp: number;
  battleSkillInfoStr: string;
  bonus: string;
}

/** What the server is told of a battle. */
export interface BattleEnd {
  battleId: number;
  /** What the heroes did: numbers by the hero's id, then by what they count. */
  record: Record<string, Record<string, number>>;
  /** ms that were fought, without pauses. */
  endTime: number;
  endFrame: number;
  endRecordTime: number;
  winCampId: number;
  clientVersion: string;
  userCtlData: UserCtlData;
  /** What is left of the player's house. */
  houseHpPer: number;
  rogueJobSkillCards?: Record<number, number[]>;
  battleExtraInfo: BattleResult;
}

/** By this two runs of a battle are compared. */
export interface BattleTest<Frame = object> {
  /** What the rules have noted, by kind of note. */
  recordInfos: Record<string, string[]>;
  frames: Frame[];
}

export class RecordModel extends RecordModelBase {
  /** Battle time as the record counts it, in ms: it stands while cards are chosen. */
  battleRecordTime = 0;
  battleRecordTimePaused = false;
  readonly timeLineData = new RecordTimeLineData(() =>
    this.battleModel.getModel('clockModel').getFrameIndex(),
  );
  readonly frames: object[] = [];
  private readonly _leaderSkills = new Map<number, number>();
  private readonly _bonus = new BonusWrapper();
  private _overWinCamp: number | null = null;

  addRecordValue(key: number, kind: number, value: number): void {
    this.addRecord(key, kind, value);
  }
  addFrame(frame: object): void {
    this.frames.push(frame);
  }

  addLeaderSkillCount(skillId: number, count: number): void {
    this._leaderSkills.set(skillId, (this._leaderSkills.get(skillId) ?? 0) + count);
  }
  /** How often each of the leader's skills was used, by their ids: "1001:2;1003:1;". */
  getBattleSkillInfoStr(): string {
    return [...this._leaderSkills].map(([id, count]) => `${id}:${count};`).join('');
  }
  getBonus(): BonusWrapper {
    return this._bonus;
  }

  /** All monsters are dead and no more will come. Only the first call counts. */
  setBattleOverInfo(winCampId: CampId): void {
    if (this._overWinCamp !== null) return;
    this._overWinCamp = winCampId;
    const loseCampId = otherCamp(winCampId);
    const roles = this.battleModel.getModel('roleModel');
    this.dispatcher.fire('BG_gamePlayOver', {
      isWin: winCampId === PLAYER,
      winCampId,
      winHouseRole: roles.getHouse(winCampId),
      loseCampId,
      loseHouseRole: roles.getHouse(loseCampId),
    });
  }

  getClientVersion(): string {
    return clientVersion();
  }
  /** Hit points that are left to the player's house, in whole percent. */
  getHouseHpPer(): number {
    let percent = 0;
    for (const role of this.battleModel.getModel('roleModel').getCampRoles(PLAYER, [], false)) {
      const info = role.getInfo();
      if (info.roleJob === RoleJob.house) percent = Math.floor((info.hp / info.maxHp) * 100) || 0;
    }
    return percent;
  }

  /** What the server is told of the battle. It shares nothing with the model. */
  getBattleEndParam(): BattleEnd {
    const record = Object.fromEntries(
      [...this.getRecord()].map(([key, kinds]) => [key, Object.fromEntries(kinds)]),
    );
    return JSON.parse(
      JSON.stringify({
        battleId: this.battleModel.battleScene.battleId,
        record,
        endTime: this._endTime,
        endFrame: this._endFrame,
        endRecordTime: this.battleRecordTime,
        winCampId: this.winCampId,
        clientVersion: this.getClientVersion(),
        userCtlData: this.getUserCtlRecord(),
        houseHpPer: this.getHouseHpPer(),
        rogueJobSkillCards: this.battleModel.getModel('cardModel').rogueJobSkillCards,
        battleExtraInfo: this.getBattleEncExtraInfo(),
      }),
    );
  }
  getBattleTestParam(): BattleTest {
    return ObjectUtils.deepCopy({ recordInfos: this.timeLineData.recordInfos, frames: this.frames });
  }

  // Unused so far: for modes that end in slow motion, or in which something is won while the
  // battle goes on.
  leaderRoleId = -1;
  readonly frameInfos: object[] = [];
  private _endEffectEnd = false;
  getRecordValue(key: number, kind: number): number {
    return this.getRecord().get(key)?.get(kind) ?? 0;
  }
  addFrameInfo(info: object): void {
    this.frameInfos.push(info);
  }
  markEndEffectEnd(): void {
    this._endEffectEnd = true;
  }
  get battleEndEffectEnd(): boolean {
    return this._endEffectEnd;
  }
  addBonus(bonus: BonusWrapper): void {
    this._bonus.addBonus(bonus);
  }
  get hasBattleOver(): boolean {
    return this._overWinCamp !== null;
  }
  get overWinCampId(): number | undefined {
    return this._overWinCamp ?? undefined;
  }
}
