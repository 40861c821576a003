import type { MaterialInfo } from '../../base/bonus';
import { OutMessage } from '../net/outMessage';
import { ServiceBase } from './serviceBase';

interface MaterialDefinition extends MaterialInfo {
  id: number;
}
interface OwnedMaterial {
  id: number;
  materialType: number;
  materialId: number;
}

/** Base of services for one type of material: its definitions, and what the player owns. */
export class MaterialServiceBase<
  D extends MaterialDefinition = MaterialDefinition,
  O extends OwnedMaterial = OwnedMaterial,
> extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & {
    /** Changed entries, and the ID of the first one for listeners that wait for a single material. */
    ME_MATERIAL_UPDATE: OwnedMaterial[] & { id: number };
  };
  protected readonly _materials = new Map<number, D>();
  protected readonly _ownedItems = new Map<number, O>();

  getMaterialType(): number {
    return 0;
  }
  override getModuleType(): number {
    return 1; // Materials.
  }
  override getModuleChildType(): number {
    return this.getMaterialType();
  }

  getMaterialsMap(): Map<number, D> {
    return this._materials;
  }
  getMaterialById(id: number): D | null {
    return this._materials.get(id) ?? null;
  }
  getMyMaterials(): O[] {
    return [...this._ownedItems.values()];
  }
  getMyMaterialById(id: number): O | null {
    return this._ownedItems.get(id) ?? null;
  }

  /** Adds or replaces an owned material, and fires `ME_MATERIAL_UPDATE`. */
  updateMyMaterial(record: O): void {
    const isOwned = this._ownedItems.has(record.id);
    this._ownedItems.set(record.id, record);
    if (isOwned) this.onUpdateMaterial(record);
    else this.onAddObject(record);
    this.fire('ME_MATERIAL_UPDATE', Object.assign([record], { id: record.id }));
  }
  /** Fires no event, because screens only follow materials with a count, which are never removed. */
  removeMyMaterial(record: O): void {
    if (this._ownedItems.delete(record.id)) this.onRemoveObject(record);
  }

  // Hooks for services that keep their own lists of the player's materials.
  protected onAddObject(_record: O): void {}
  protected onUpdateMaterial(_record: O): void {}
  protected onRemoveObject(_record: O): void {}

  getOutMsg(id: string): OutMessage {
    return OutMessage.fromPool().formatForLogicMessage(id);
  }
}
