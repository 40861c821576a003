import type { MaterialInfo } from '../../base/bonus';
import { OutMessage } from '../net/outMessage';
import { ServiceBase, ServiceType } from './serviceBase';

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
    /** Changed materials, and the ID of the first one for listeners that wait for a single material. */
    ME_MATERIAL_UPDATE: OwnedMaterial[] & { id: number };
  };
  protected readonly _materials = new Map<number, D>();
  protected readonly _ownedItems = new Map<number, O>();

  getMaterialType(): number {
    return 0;
  }
  override getModuleType(): number {
    return ServiceType.MATERIAL;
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
  updateMyMaterial(material: O): void {
    const { id } = material;
    const wasOwned = this._ownedItems.has(id);
    this._ownedItems.set(id, material);
    if (wasOwned) this.onUpdateMaterial(material);
    else this.onAddObject(material);
    this.fire('ME_MATERIAL_UPDATE', Object.assign([material], { id }));
  }
  /** Fires no event, because screens only follow materials with a count, which are never removed. */
  removeMyMaterial(material: O): void {
    if (this._ownedItems.delete(material.id)) this.onRemoveObject(material);
  }

  // Hooks for services that keep their own lists of the player's materials.
  protected onAddObject(_material: O): void {}
  protected onUpdateMaterial(_material: O): void {}
  protected onRemoveObject(_material: O): void {}

  getOutMsg(id: string): OutMessage {
    return OutMessage.fromPool().formatForLogicMessage(id);
  }
}
