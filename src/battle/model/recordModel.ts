import { BonusWrapper } from '../../base/bonus';
import type { CampId } from '../../base/ids';
import { ObjectUtils } from '../../base/objectUtils';
import type { UserCtlData } from '../core/record/recordModelBase';
import { RecordModelBase } from '../core/record/recordModelBase';
import type { BattleReport, BattleTrace } from '../core/scene/battleScene';
import { otherCamp, PLAYER_CAMP } from '../define/camps';
import type { FrameSnapshot } from './frameSnapshot';
import { RecordTimeLineData } from './recordTimeLineData';

let clientVersion: () => string = () => '0.0.0';
/** Sets the version for records, because other versions may replay a battle differently. */
export function setClientVersion(getter: () => string): void {
  clientVersion = getter;
}

export interface BattleResult {
  star: number;
  /** Highest wave that was reached. */
  fightWave: number;
  killBossCount: number;
  killMonsterCount: number;
  /** Duration in ms. */
  fightDuration: number;
  reviveTimes: number;
  freeReviveTimes: number;
  winCampId: CampId;
  mainCampHp: number;
  /** Uses of each leader skill: see `getBattleSkillInfoStr`. */
  battleSkillInfoStr: string;
  bonus: string;
}

export type { BattleReport, BattleTrace };

declare module '../core/scene/battleScene' {
  interface BattleReport {
    battleId: number;
    /** Statistics of the heroes: values by hero ID and kind. */
    record: Record<string, Record<string, number>>;
    /** Duration in ms, without pauses. */
    endTime: number;
    endFrame: number;
    endRecordTime: number;
    clientVersion: string;
    /** Missing if there were no inputs. */
    userCtlData?: UserCtlData;
    /** Remaining hit points of the player's house in percent. */
    houseHpPer: number;
    /** IDs of the picked cards by career. */
    rogueJobSkillCards?: Record<number, number[]>;
    battleExtraInfo: BattleResult;
  }
  interface BattleTrace {
    frames: FrameSnapshot[];
  }
}

/** Statistics, inputs and result of a battle. */
export class RecordModel extends RecordModelBase {
  /** Elapsed time in ms, on which waves and card offers depend. */
  battleRecordTime = 0;
  /** Stops `battleRecordTime`. Unused so far: for modes that pause the waves. */
  battleRecordTimePaused = false;
  readonly timeLineData = new RecordTimeLineData(() =>
    this.battleModel.getModel('clockModel').getFrameIndex(),
  );
  readonly frames: FrameSnapshot[] = [];
  private readonly _leaderSkills = new Map<number, number>();
  private readonly _bonus = new BonusWrapper();
  private _winnerCampId: number | null = null;

  addRecordValue(heroId: number, kind: number, value: number): void {
    this.addRecord(heroId, kind, value);
  }
  addFrame(frame: FrameSnapshot): void {
    this.frames.push(frame);
  }

  addLeaderSkillCount(skillId: number, count: number): void {
    this._leaderSkills.set(skillId, (this._leaderSkills.get(skillId) ?? 0) + count);
  }
  /** Returns the uses of each leader skill by ID: "1001:2;1003:1;". */
  getBattleSkillInfoStr(): string {
    return [...this._leaderSkills].map(([id, count]) => `${id}:${count};`).join('');
  }
  getBonus(): BonusWrapper {
    return this._bonus;
  }

  /** Sets the winner, so far only after the last monster has died. Ignores further calls. */
  setBattleOverInfo(winCampId: CampId): void {
    if (this._winnerCampId !== null) return;
    this._winnerCampId = winCampId;
    const loseCampId = otherCamp(winCampId);
    const roles = this.battleModel.getModel('roleModel');
    this.dispatcher.fire('BG_gamePlayOver', {
      isWin: winCampId === PLAYER_CAMP,
      winCampId,
      winHouseRole: roles.getHouse(winCampId),
      loseCampId,
      loseHouseRole: roles.getHouse(loseCampId),
    });
  }

  getClientVersion(): string {
    return clientVersion();
  }
  /** Returns the remaining hit points of the player's house as an integer percentage. */
  getHouseHpPer(): number {
    const house = this.battleModel.getModel('roleModel').getHouseIgnoreAlive(PLAYER_CAMP)?.getInfo();
    if (!house) return 0;
    // 0 instead of NaN if the house has no maximum.
    return Math.floor((house.hp / house.maxHp) * 100) || 0;
  }

  /** Returns the result for the server. It shares no objects with the model. */
  getBattleEndParam(): BattleReport {
    const record = Object.fromEntries(
      [...this.getRecord()].map(([key, values]) => [key, Object.fromEntries(values)]),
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
  getBattleTestParam(): BattleTrace {
    return ObjectUtils.deepCopy({ recordInfos: this.timeLineData.recordInfos, frames: this.frames });
  }

  // All below is unused so far, meant for modes that end in slow motion, or give rewards during the battle.
  leaderRoleId = -1;
  readonly frameInfos: object[] = [];
  private _hasEndEffectEnded = false;
  getRecordValue(key: number, kind: number): number {
    return this.getRecord().get(key)?.get(kind) ?? 0;
  }
  addFrameInfo(info: object): void {
    this.frameInfos.push(info);
  }
  markEndEffectEnd(): void {
    this._hasEndEffectEnded = true;
  }
  get battleEndEffectEnd(): boolean {
    return this._hasEndEffectEnded;
  }
  addBonus(bonus: BonusWrapper): void {
    this._bonus.addBonus(bonus);
  }
  get hasBattleOver(): boolean {
    return this._winnerCampId !== null;
  }
  get overWinCampId(): number | undefined {
    return this._winnerCampId ?? undefined;
  }
}
