import { LocalStorage } from '../../../framework/utils/localStorage';

/** All that is needed to repeat a battle. */
export interface BattleInfo {
  battleId: number;
  startParam: string;
  /** The result of the battle, which also holds what the player did. */
  ctrlInfo: string;
}
const MAX_IDS = 50;

/** The player's last battles. Their ids are stored on the device, and so is the last battle itself. */
export class BattleInfoMgr {
  private readonly _infos = new Map<number, BattleInfo>();
  private _ids: number[];

  constructor(private readonly _owner: string) {
    this._ids = LocalStorage.getLocalObject<number[]>(this.key('battleIds')) ?? [];
    const last = LocalStorage.getLocalObject<BattleInfo>(this.key('battleInfo'));
    if (last) this._infos.set(last.battleId, last);
  }
  private key(name: string): string {
    return `${name}Data_${this._owner}`;
  }

  /** Ids of the battles, the newest first. */
  get battleIdList(): number[] {
    return [...this._ids].reverse();
  }
  addBattleId(id: number): void {
    if (this._ids.includes(id)) return;
    this._ids = [...this._ids, id].slice(-MAX_IDS);
    LocalStorage.setLocalObject(this.key('battleIds'), this._ids);
    for (const known of this._infos.keys()) if (!this._ids.includes(known)) this._infos.delete(known);
  }
  getInfo(id: number): BattleInfo | undefined {
    return this._infos.get(id);
  }
  setInfo(info: BattleInfo): void {
    this._infos.set(info.battleId, info);
    LocalStorage.setLocalObject(this.key('battleInfo'), info);
  }
}
