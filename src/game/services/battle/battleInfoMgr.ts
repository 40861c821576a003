import { LocalStorage } from '../../../framework/utils/localStorage';

/** Data that is needed to replay a battle. */
export interface BattleInfo {
  battleId: number;
  startParam: string;
  /** The `BattleReport` as JSON, including the player's inputs. Empty until the battle has ended. */
  ctrlInfo: string;
}
const MAX_IDS = 50;

/** Keeps the player's last battles. After a reload, only their IDs and the data of the newest one are left. */
export class BattleInfoMgr {
  private readonly _battleInfos = new Map<number, BattleInfo>();
  private _battleIds: number[];

  constructor(private readonly _owner: string) {
    this._battleIds = LocalStorage.getLocalObject<number[]>(this.getKey('battleIds')) ?? [];
    const latestBattle = LocalStorage.getLocalObject<BattleInfo>(this.getKey('battleInfo'));
    if (latestBattle) this._battleInfos.set(latestBattle.battleId, latestBattle);
  }
  private getKey(name: string): string {
    return `${name}Data_${this._owner}`;
  }

  /** IDs of the battles, newest first. */
  get battleIdList(): number[] {
    return [...this._battleIds].reverse();
  }
  addBattleId(id: number): void {
    if (this._battleIds.includes(id)) return;
    this._battleIds = [...this._battleIds, id].slice(-MAX_IDS);
    LocalStorage.setLocalObject(this.getKey('battleIds'), this._battleIds);
    for (const storedId of this._battleInfos.keys())
      if (!this._battleIds.includes(storedId)) this._battleInfos.delete(storedId);
  }
  getInfo(id: number): BattleInfo | undefined {
    return this._battleInfos.get(id);
  }
  setInfo(info: BattleInfo): void {
    this._battleInfos.set(info.battleId, info);
    LocalStorage.setLocalObject(this.getKey('battleInfo'), info);
  }
}
