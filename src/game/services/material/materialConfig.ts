// Shared code of the services for materials, which differ mainly in their table, stored values and icons.

import type { FeatureId, StoredValueType } from '../../../base/ids';
import type { AbstractClass } from '../../../base/mixins';
import type { TableName, TableRow } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { GenGameMaterialBase, type ItemRow } from '../../../projectCore/services/materials';
import type { GenGameMaterialServiceBase } from './genMaterialServices';

/** Tables with the columns of `ItemRow`. */
type ItemTableName = {
  [Name in TableName]: TableRow<Name> extends ItemRow ? Name : never;
}[TableName];
/** Settings in which the services for items, gems and other materials differ. */
export interface MaterialConfig {
  moduleId: FeatureId;
  materialType: number;
  /** Type of the stored values with the player's materials. */
  dataType: StoredValueType;
  table: ItemTableName;
  /** Folder with the icons. */
  folder: string;
}

/** Creates all materials of a table. `createMaterial` is for materials with more data than this table has. */
export function defineMaterials(
  config: Pick<MaterialConfig, 'materialType' | 'table'>,
  materials: Map<number, GenGameMaterialBase>,
  createMaterial?: (row: ItemRow) => GenGameMaterialBase,
): void {
  for (const row of rowsOf(config.table)) {
    const material = createMaterial
      ? createMaterial(row)
      : new GenGameMaterialBase(config.materialType, row.id);
    material.defineData = row;
    material.name = row.name;
    material.desc = row.des;
    materials.set(row.id, material);
  }
}

/** Methods that `withMaterialConfig` adds. */
interface ConfigMethods {
  getGenDataType(): StoredValueType;
  getBigViewPath(id: number): string;
}

/**
 * Extends a service class by the methods that only return settings. Its type is declared, because the inferred one would
 * replace the type parameters of `Base` by their defaults.
 */
export function withMaterialConfig<B extends AbstractClass<GenGameMaterialServiceBase>>(
  Base: B,
  config: MaterialConfig,
): B & AbstractClass<ConfigMethods> {
  abstract class ConfiguredService extends Base {
    override getModuleId(): FeatureId {
      return config.moduleId;
    }
    override getMaterialType(): number {
      return config.materialType;
    }
    override getGenDataType(): StoredValueType {
      return config.dataType;
    }
    override getQuality(id: number): number {
      return this.getMaterialById(id)?.defineData.quality ?? 1;
    }
    // Paths of the icon in three sizes.
    override getSmallViewPath(id: number): string {
      return this.getImagePath('small', id);
    }
    override getMiddleViewPath(id: number): string {
      return this.getImagePath('middle', id);
    }
    getBigViewPath(id: number): string {
      return this.getImagePath('big', id);
    }
    private getImagePath(size: string, id: number): string {
      const icon = this.getMaterialById(id)?.defineData.icon ?? id;
      return `res/img/material/${config.folder}/${size}/${icon}.png`;
    }
  }
  return ConfiguredService;
}
