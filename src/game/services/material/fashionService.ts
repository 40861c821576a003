import { fashionSums } from '../../../data/bonuses';
import { Fashions } from '../../../data/cells';
import { FashionData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { FashionBasicSettingRow } from '../../../data/rows';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import type { DataChange } from '../userDataService';
import { GenGameMaterialBase, GenGameUserUniqueMaterialService } from './genMaterialServices';
import { define, type ItemRow, type MaterialKind, withMaterialKind } from './materialKind';

export class FashionMaterial extends GenGameMaterialBase<ItemRow> {
  basicCfg: FashionBasicSettingRow | undefined;
}
export class UserFashionMaterial extends UserUniqueMaterial<FashionMaterial> {
  override updateMaterial(): void {}
}

const FASHION: MaterialKind = {
  moduleId: ModuleId.Fashion,
  materialType: MaterialType.FASHION,
  dataType: Fashions.type,
  table: 'fashionSetting',
  folder: 'fashionicon',
};
export class FashionService extends withMaterialKind(
  GenGameUserUniqueMaterialService<FashionMaterial, UserFashionMaterial>,
  FASHION,
) {
  declare readonly fires: MaterialServiceBase['fires'] & {
    // No listeners so far: for screens that follow outfits alone.
    Fashion_UPDATA_INFO: number;
  };
  override childInit(): void {
    define(FASHION, this._materials, (row) => {
      const material = new FashionMaterial(FASHION.materialType, row.id);
      material.basicCfg = FashionData.getFashionBasicSetting(row.id);
      return material;
    });
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onDataChange, this);
    this.syncSevData();
    this.notifyInited();
  }
  private onDataChange(event: { data: DataChange }): void {
    const { type, id } = event.data;
    if (type !== this.getGenDataType() || id === serviceOf('UserDataService').useFashionId) return;
    this.fire('Fashion_UPDATA_INFO', id);
    PopupModuleMgr.me.showAnnouncement(ModuleId.FashionSucc, id);
  }

  /** Whether the skill belongs to an outfit that the player has. */
  teaches(skill: number): boolean {
    return FashionData.fashionBasicSettings.some(
      (row) => Number(row.skill) === skill && getUserGenData().get(Fashions.at(row.id)) !== null,
    );
  }

  // Unused so far: for a screen that tells what all outfits of the player add together.
  get totalFashionProps(): Map<number, number> {
    return new Map(Object.entries(fashionSums(getUserGenData())).map(([id, value]) => [Number(id), value]));
  }
}
