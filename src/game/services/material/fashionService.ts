import { getFashionBonuses } from '../../../data/bonuses';
import { FashionData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { FashionRow } from '../../../data/rows';
import { Fashions } from '../../../data/storedValues';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import { GenGameMaterialBase, UserUniqueMaterial } from '../../../projectCore/services/materials';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import type { DataChange } from '../player/userDataService';
import { GenGameUserUniqueMaterialService } from './genMaterialServices';
import { defineMaterials, type MaterialConfig, withMaterialConfig } from './materialConfig';

export class FashionMaterial extends GenGameMaterialBase {
  basicCfg: FashionRow | undefined;
}
export class UserFashionMaterial extends UserUniqueMaterial<FashionMaterial> {
  /** Does nothing, because costumes have no state. */
  override updateMaterial(): void {}
}

const FASHION_CONFIG: MaterialConfig = {
  moduleId: FeatureId.Fashion,
  materialType: MaterialType.FASHION,
  dataType: Fashions.type,
  table: 'fashionSetting',
  folder: 'fashionicon',
};
/** Manages the player's costumes. Some of them grant a tactic. */
export class FashionService extends withMaterialConfig(
  GenGameUserUniqueMaterialService<FashionMaterial, UserFashionMaterial>,
  FASHION_CONFIG,
) {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & {
    /** Fired with the ID of a gained costume. */
    // No listeners so far: for screens that show only costumes.
    Fashion_UPDATA_INFO: number;
  };
  override childInit(): void {
    defineMaterials(FASHION_CONFIG, this._materials, (row) => {
      const material = new FashionMaterial(FASHION_CONFIG.materialType, row.id);
      material.basicCfg = FashionData.getFashionBasicSetting(row.id);
      return material;
    });
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onDataChange, this);
    this.syncSevData();
    this.notifyInited();
  }
  private onDataChange(event: { data: DataChange }): void {
    const { type, id } = event.data;
    // Costumes have no state, so a change means that the player has gained one. The equipped one is never new.
    if (type !== this.getGenDataType() || id === serviceOf('UserDataService').useFashionId) return;
    this.fire('Fashion_UPDATA_INFO', id);
    PopupModuleMgr.me.showAnnouncement(FeatureId.FashionSucc, id);
  }

  /** Returns whether the player owns a costume that grants this skill. */
  hasSkill(skill: number): boolean {
    return FashionData.fashionBasicSettings.some(
      (row) => Number(row.skill) === skill && getUserGenData().get(Fashions.byId(row.id)) !== null,
    );
  }

  // All below is unused so far, meant for a screen with the combined bonuses of all costumes.
  get totalFashionProps(): Map<number, number> {
    return new Map(
      Object.entries(getFashionBonuses(getUserGenData())).map(([id, value]) => [Number(id), value]),
    );
  }
}
