import { EQUIP_IN_BAG } from '../../../data/equipData';
import type { EquipItemsRow, EquipSettingRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { serviceOf } from '../../framework/serviceMgr';
import { canAfford } from '../featureService';
import type { ItemMaterial } from '../uniqueItemService';
import type { EquipService } from './equipService';
import type { UserGemMaterial } from './userGemMaterial';

export type EquipMaterial = ItemMaterial<EquipItemsRow, EquipSettingRow>;
interface EquipProp {
  propType: number;
  propValue: number;
}

/** A piece of equipment. Its level is that of the place where it is worn. */
export class UserEquipMaterial extends UserUniqueMaterial<EquipMaterial> {
  wearState: number = EQUIP_IN_BAG;
  /** The level of a piece that another player wears. */
  othersLevel: number | undefined;
  private _gems: UserGemMaterial[] | null = null;

  override fromData({ wearState }: { wearState?: number }): void {
    this.wearState = wearState ?? EQUIP_IN_BAG;
  }
  override updateMaterial(): void {}
  private get equips(): EquipService {
    return serviceOf('EquipService');
  }
  get type(): number {
    return this.material.defineData.type;
  }
  get quality(): number {
    return this.material.defineData.quality;
  }
  get level(): number {
    return this.othersLevel ?? this.equips.getPosInfo(this.type).equipmentLevel;
  }
  /** The same as `level`, by the name that cards and tips of equipment use. */
  get intensifyLv(): number {
    return this.level;
  }
  get isWorn(): boolean {
    return this.wearState !== EQUIP_IN_BAG;
  }
  /** Whether another player owns the piece. Its number is below -1 then; pieces that are only shown have -1. */
  get otherPlayerOwn(): boolean {
    return this.gId < -1;
  }

  /** The piece's attributes. Each level of its place adds them once more, so `times` is a level. */
  getEquipProps(times: number): EquipProp[] {
    return splitList(this.material.basicCfg?.base).map((pair) => {
      const [propType, value] = pair.split(':').map(Number);
      return { propType, propValue: value * times };
    });
  }
  get baseAttrs(): EquipProp[] {
    return this.getEquipProps(1);
  }
  get intensifyAttrs(): EquipProp[] {
    return this.getEquipProps(this.intensifyLv);
  }
  get canUpgrade(): boolean {
    const next = this.gId >= 0 && this.isWorn ? this.equips.getEquipPosInfo(this.type).basicCfg : undefined;
    return next !== undefined && !next.isMax && canAfford(next.cost);
  }

  get gems(): UserGemMaterial[] {
    if (this._gems) return this._gems;
    if (this.gId < 0 || !this.isWorn) return [];
    return serviceOf('GemService').getBodyGems(this.type);
  }
  /** Sets the gems of a piece that is only shown. */
  set gems(gems: UserGemMaterial[]) {
    this._gems = gems;
  }
}
