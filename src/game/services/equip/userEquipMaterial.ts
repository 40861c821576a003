import { IN_INVENTORY } from '../../../data/equipData';
import type { EquipBonusRow, EquipItemRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { serviceOf } from '../../registry/serviceMgr';
import { canAfford } from '../featureService';
import { type ItemMaterial, PREVIEW_ID } from '../material/uniqueItemService';
import type { EquipService } from './equipService';
import type { UserGemMaterial } from './userGemMaterial';

export type EquipMaterial = ItemMaterial<EquipItemRow, EquipBonusRow>;
interface EquipProp {
  propType: number;
  propValue: number;
}

/** An equipment item. Its level is that of its slot. */
export class UserEquipMaterial extends UserUniqueMaterial<EquipMaterial> {
  /** `IN_INVENTORY` or `EQUIPPED`. */
  wearState: number = IN_INVENTORY;
  /** Level of an item that another player wears. */
  otherPlayersLevel: number | undefined;
  private _gems: UserGemMaterial[] | null = null;

  override fromData({ wearState }: { wearState?: number }): void {
    this.wearState = wearState ?? IN_INVENTORY;
  }
  /** Does nothing, because `fromData` updates the item. */
  override updateMaterial(): void {}
  private get equipService(): EquipService {
    return serviceOf('EquipService');
  }
  get type(): number {
    return this.material.defineData.type;
  }
  get quality(): number {
    return this.material.defineData.quality;
  }
  get level(): number {
    return this.otherPlayersLevel ?? this.equipService.getPosInfo(this.type).equipmentLevel;
  }
  /** Same as `level`. */
  get intensifyLv(): number {
    return this.level;
  }
  get isEquipped(): boolean {
    return this.wearState !== IN_INVENTORY;
  }
  get otherPlayerOwn(): boolean {
    return this.gId < PREVIEW_ID;
  }

  /** Returns the item's attributes at a level. They are proportional to the level. */
  getEquipProps(level: number): EquipProp[] {
    return splitList(this.material.basicCfg?.base).map((pair) => {
      const [propType, value] = pair.split(':').map(Number);
      return { propType, propValue: value * level };
    });
  }
  /** Attributes at level 1. */
  get baseAttrs(): EquipProp[] {
    return this.getEquipProps(/* level */ 1);
  }
  /** Attributes at the level of the item's slot. */
  get intensifyAttrs(): EquipProp[] {
    return this.getEquipProps(this.intensifyLv);
  }
  /** True if the item is equipped, and the player can pay for the next level of its slot. */
  get canUpgrade(): boolean {
    if (this.gId < 0 || !this.isEquipped) return false;
    // Row with the cost of the slot's next level.
    const upgradeRow = this.equipService.getEquipPosInfo(this.type).basicCfg;
    return upgradeRow !== undefined && !upgradeRow.isMax && canAfford(upgradeRow.cost);
  }

  get gems(): UserGemMaterial[] {
    if (this._gems) return this._gems;
    if (this.gId < 0 || !this.isEquipped) return [];
    return serviceOf('GemService').getBodyGems(this.type);
  }
  /** Sets the gems of an item that is created for display. */
  set gems(gems: UserGemMaterial[]) {
    this._gems = gems;
  }
}
