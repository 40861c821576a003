import type { CampId } from '../../../base/ids';
import { ObjectUtils } from '../../../base/objectUtils';
import type { RoleInfoRecord, SkillList, SkillRecord } from './roleRecord';
import { SceneRoleInfoSkillCntlr, SkillOwnerType } from './sceneRoleInfoSkillCntlr';

/** Highest quality on hero screens. */
const HERO_MAX_UI_QUALITY = 7;
/** Battle level from which heroes are awakened. For the ultimate skill, they also need stars. */
export const AWAKENED_MIN_BATTLE_LEVEL = 3;

/** A hero of a camp. Heroes aren't on the field, but regularly send soldiers there: copies of their role. */
export class SceneHeroInfo {
  readonly dataType = SkillOwnerType.hero;
  skillInfo: SkillList | undefined;
  skillInfoCntlr!: SceneRoleInfoSkillCntlr;
  private _record!: RoleInfoRecord;
  private _isAwake = false;
  private _slotId = -1;
  private _msSinceDispatch = 0;
  private _dispatchTimeFactor = 0;
  private _extraDispatchNum = 0;

  parse(record: RoleInfoRecord): void {
    this._record = record;
    this.skillInfo = record.skillInfo;
    this.skillInfoCntlr = new SceneRoleInfoSkillCntlr(this);
  }

  /** ID in the hero table, or -1. */
  get defineId(): number {
    return this._record.heroInfo?.defineId ?? -1;
  }
  /** ID of this hero in the battle. */
  get id(): number {
    return this._record.heroInfo?.id ?? this._record.baseInfo.id;
  }
  /** Like `defineId`, but 0 if there is none, as in `SceneRoleInfo`. */
  get heroId(): number {
    return this._record.heroInfo?.defineId ?? 0;
  }
  get quality(): number {
    return this._record.heroInfo?.quality ?? 0;
  }
  get level(): number {
    return this._record.heroInfo?.level ?? 0;
  }
  get star(): number {
    return this._record.heroInfo?.star ?? 0;
  }
  get job(): number {
    return this._record.defineData.roleJob;
  }
  get campId(): CampId {
    return this._record.baseInfo.campId;
  }
  get battleLevel(): number {
    return this._record.baseInfo.battleLevel ?? 1;
  }
  setBattleLevel(level: number): void {
    this._record.baseInfo.battleLevel = level;
  }
  /** Quality that determines the colours of the hero's card. */
  get cQuality(): number {
    return this.quality;
  }
  /**
   * Whether the hero's card is shown as awakened, which has nothing to do with `isAwake`. The ultimate skill also requires
   * stars.
   */
  get isAwaken(): boolean {
    return this.battleLevel >= AWAKENED_MIN_BATTLE_LEVEL;
  }

  /** Whether the hero is deployed, which means that it has a slot and sends soldiers to the field. */
  get isAwake(): boolean {
    return this._isAwake;
  }
  awake(): void {
    this._isAwake = true;
  }
  /** Index of the hero's slot, or -1. */
  get soltId(): number {
    return this._slotId;
  }
  setSoltId(id: number): void {
    this._slotId = id;
  }

  /** Interval between two dispatches in ms. */
  get dispatchTime(): number {
    const base = this._record.heroInfo?.dispatchTime ?? 0;
    const time = Math.floor(base * (1 + this._dispatchTimeFactor));
    // At least 1 ms, however much cards shorten the interval.
    return base > 0 ? Math.max(time, 1) : 0;
  }
  /** Number of soldiers per dispatch. */
  get dispatchNum(): number {
    return (this._record.heroInfo?.dispatchNum ?? 0) + this._extraDispatchNum;
  }
  /** `delta` is in basis points. */
  changeDispatchTime(delta: number): void {
    this._dispatchTimeFactor += delta / 10000;
  }
  changeDispatchNum(delta: number): void {
    this._extraDispatchNum += delta;
  }
  /** Elapsed fraction of the dispatch interval. */
  get cd(): number {
    const time = this.dispatchTime;
    return time > 0 ? Math.min(this._msSinceDispatch / time, 1) : 0;
  }

  /** Returns true when soldiers are due. Heroes without an interval never send any. */
  tick(dt: number): boolean {
    const interval = this.dispatchTime;
    if (interval <= 0) return false;
    const time = this._msSinceDispatch + dt;
    this._msSinceDispatch = time % interval;
    return time >= interval;
  }

  copyRoleInfoData(): RoleInfoRecord {
    return ObjectUtils.deepCopy(this._record);
  }

  dispose(): void {}

  // All below is unused so far, meant for screens that highlight heroes of high quality, or show the time since the
  // last dispatch. `addShareSkill` does nothing.
  get isCQualityMax(): boolean {
    return this.cQuality >= HERO_MAX_UI_QUALITY - 2;
  }
  get curTime(): number {
    return this._msSinceDispatch;
  }
  addShareSkill(_skill: SkillRecord): void {}
}
