import type { CampId } from '../../base/ids';
import { reportError } from '../../base/report';
import { UserInfo } from '../../protocol/records/userInfo';
import { BattleModelBase } from '../core/scene/battleModel';
import type { BattleConfig, CampInfo } from '../define/battleConfig';
import { BattleGeneralUtils, type SceneSizeInfo } from './battleGeneralUtils';

/** Storage of the player's settings. Battles on the server have none. */
interface BattleSettings {
  getOrDefault(key: number, fallback: number): number;
  updateSetting(key: number, value: number): void;
}
let getSettings: () => BattleSettings | null = () => null;
export function setBattleSettings(getter: () => BattleSettings | null): void {
  getSettings = getter;
}
/** Key of the battle speed in the settings. */
const SPEED_SETTING_KEY = 4;

/** Camps, size and speed of the battle. */
export class InfoModel extends BattleModelBase {
  private _size!: SceneSizeInfo;
  private readonly _camps = new Map<number, CampInfo>();
  private _campIds: CampId[] = [];
  private readonly _campIdByUser = new Map<number, CampId>();
  private _selfCamp: CampInfo | null = null;
  private _speedRate = 1;

  constructor() {
    super('infoModel');
  }

  override init(param: BattleConfig): void {
    this._size = BattleGeneralUtils.buildBattleSceneSize(param);
    for (const key of Object.keys(param.campInfo)) {
      const camp = param.campInfo[key];
      const campId = Number(key) as CampId;
      this._campIds.push(campId);
      this._camps.set(campId, camp);
      this._campIdByUser.set(camp.userId, campId);
      if (camp.userId === UserInfo.userUID) this._selfCamp = camp;
    }
    this._campIds.sort((a, b) => a - b);
    const settings = getSettings();
    if (settings) this._speedRate = settings.getOrDefault(SPEED_SETTING_KEY, /* fallback */ 1);
  }

  getSceneSizeInfo(): SceneSizeInfo {
    return this._size;
  }
  getAllCampInfo(): ReadonlyMap<number, CampInfo> {
    return this._camps;
  }
  getCampTypeList(): readonly CampId[] {
    return this._campIds;
  }
  getCampInfo(campId: CampId): CampInfo | undefined {
    return this._camps.get(campId);
  }
  /** Returns the speed of the battle that the player has chosen, as a factor. */
  getSpeedUpState(): number {
    return this._speedRate;
  }
  setSpeedUpState(rate: number): void {
    this._speedRate = rate;
    getSettings()?.updateSetting(SPEED_SETTING_KEY, rate);
  }

  override dispose(): void {
    this._camps.clear();
    this._campIdByUser.clear();
    this._campIds = [];
    this._selfCamp = null;
    super.dispose();
  }

  // All below is unused so far, meant for battles that camps join or leave, and for automatic tactics.
  canAutoSkill = false;
  /** True after the last monsters have spawned ("refresh"). */
  private _hasSpawningEnded = false;
  /** Whether the leader uses its skills automatically. Read as `isLeaderAutoUseSkill`, set as `leaderAutoUseSkill`. */
  private _isLeaderAutomatic = false;
  /** Whether all other roles use their skills automatically. */
  private _areRolesAutomatic = false;
  getUserCampId(userId: number): CampId | undefined {
    return this._campIdByUser.get(userId);
  }
  getSelfCampInfo(): CampInfo | null {
    return this._selfCamp;
  }

  addCampInfo(campId: CampId, camp: CampInfo): boolean {
    if (this._camps.has(campId)) {
      reportError(`campId repeat!${campId}`);
      return false;
    }
    if (campId !== camp.campId) {
      reportError(`campId not match!${campId},${camp.campId}`);
      return false;
    }
    this._camps.set(campId, camp);
    this._campIds.push(campId);
    this._campIdByUser.set(camp.userId, campId);
    return true;
  }
  removeCampInfo(campId: CampId): void {
    this._camps.delete(campId);
    this._campIds = this._campIds.filter((id) => id !== campId);
    for (const [userId, id] of this._campIdByUser) if (id === campId) this._campIdByUser.delete(userId);
  }

  get hasRefreshEnd(): boolean {
    return this._hasSpawningEnded;
  }
  markRefreshEnd(): void {
    this._hasSpawningEnded = true;
  }
  get isLeaderAutoUseSkill(): boolean {
    return this._isLeaderAutomatic;
  }
  set leaderAutoUseSkill(isOn: boolean) {
    this._isLeaderAutomatic = isOn;
  }
  getAutoSkillState(): boolean {
    return this._areRolesAutomatic;
  }
  setAutoState(isOn: boolean): void {
    this._areRolesAutomatic = isOn;
  }
}
