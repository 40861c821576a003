// Base classes for items that the player owns individually, such as tactics. The services call the definition of an
// item its material. "Gen" in names stands for the generic player data, in which the owned items are stored.

import type { FeatureId, StoredValueType } from '../../../base/ids';
import {
  GenGameMaterialBase,
  type ItemRow,
  type UserUniqueMaterial,
} from '../../../projectCore/services/materials';
import { onDataChange } from '../featureService';
import { GenGameUserUniqueMaterialService } from './genMaterialServices';
import { defineMaterials, type MaterialConfig } from './materialConfig';

/** `gId` of items that are created for display. Own items have positive IDs, and items of other players have -2. */
export const PREVIEW_ID = -1;

/** Definition of an item, from two tables: `defineData` has the name and icon, `basicCfg` the effects. */
export class ItemMaterial<Row extends ItemRow = ItemRow, Config = unknown> extends GenGameMaterialBase<Row> {
  basicCfg: Config | undefined;
}

/** Settings in which the subclasses differ. */
export interface ItemConfig extends Omit<MaterialConfig, 'folder'> {
  /** Returns the path of an icon. */
  icon: (icon: string) => string;
}

/** Base class for a kind of item. `Definition` is the definition of an item, `Owned` an item that the player owns. */
export abstract class UniqueItemService<
  Definition extends ItemMaterial,
  Owned extends UserUniqueMaterial<Definition>,
> extends GenGameUserUniqueMaterialService<Definition, Owned> {
  protected abstract readonly config: ItemConfig;
  /** Finds the row with the item's effects. */
  protected abstract findBasicCfg(row: Definition['defineData']): Definition['basicCfg'];
  /** Creates an owned item. `gId` is the ID of its stored value. */
  abstract override buildUserUniqueMaterial(material: Definition, gId: number): Owned;
  /** Called after any change of the player data. */
  protected abstract onUserDataChange(type: number, id: number): void;

  override getModuleId(): FeatureId {
    return this.config.moduleId;
  }
  override getMaterialType(): number {
    return this.config.materialType;
  }
  override getGenDataType(): StoredValueType {
    return this.config.dataType;
  }
  override childInit(): void {
    defineMaterials(this.config, this._materials, (row) => {
      // `Definition` only narrows the types of the fields.
      const material = new ItemMaterial(this.config.materialType, row.id) as Definition;
      material.basicCfg = this.findBasicCfg(row);
      return material;
    });
    this.syncSevData(); // Reads the owned items from the player data.
    this.notifyInited();
    onDataChange((type, id) => this.onUserDataChange(type, id));
  }
  override getQuality(id: number): number {
    return this.getMaterialById(id)?.defineData.quality ?? 1;
  }
  /** Returns the path of an item's icon. */
  override getMiddleViewPath(id: number): string {
    const icon = this.getMaterialById(id)?.defineData.icon;
    return icon === undefined ? '' : this.config.icon(icon);
  }
  /** Returns the same icon, because these items have only one size. */
  override getSmallViewPath(id: number): string {
    return this.getMiddleViewPath(id);
  }
}
