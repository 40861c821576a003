import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { TableRow } from '../../../data/rows';
import { Buffs, ProfileFrames, ProfilePictures } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import type { MaterialServiceBase } from '../../../framework/services/materialServiceBase';
import type { GenGameMaterialBase } from '../../../projectCore/services/materials';
import { serviceOf } from '../../registry/serviceMgr';
import type { DataChange } from '../player/userDataService';
import { GenGameUserTimeLimitMaterialService } from './genMaterialServices';
import { defineMaterials, type MaterialConfig, withMaterialConfig } from './materialConfig';

/** Creates the base class of a service for items that can expire. */
function createExpiringService(config: MaterialConfig) {
  return class extends withMaterialConfig(GenGameUserTimeLimitMaterialService<GenGameMaterialBase>, config) {
    override childInit(): void {
      defineMaterials(config, this._materials);
      this.syncSevData();
      this.addMatChangeListener();
      this.notifyInited();
    }
  };
}

/** Profile pictures of the player. */
export class HeadService extends createExpiringService({
  moduleId: FeatureId.Head,
  materialType: MaterialType.PROFILE_PICTURE,
  dataType: ProfilePictures.type,
  table: 'headItems',
  folder: 'head',
}) {}
/** Frames around the profile picture. */
export class HeadFrameService extends createExpiringService({
  moduleId: FeatureId.HeadFrame,
  materialType: MaterialType.PROFILE_FRAME,
  dataType: ProfileFrames.type,
  table: 'headFrameItems',
  folder: 'headframe',
}) {}

/** Items with a temporary bonus, such as potions. */
export class BuffItemService extends createExpiringService({
  moduleId: FeatureId.BuffItem,
  materialType: MaterialType.BUFF,
  dataType: Buffs.type,
  table: 'buffItems',
  folder: 'buffItems',
}) {
  declare readonly eventTypes: MaterialServiceBase['eventTypes'] & { BUFF_ITEM_INFO_CHANGE: null };
  override childInit(): void {
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onDataChange, this);
    super.childInit();
  }
  private onDataChange(event: { data: DataChange }): void {
    if (event.data.type === this.getGenDataType()) this.fire('BUFF_ITEM_INFO_CHANGE');
  }
  getUnexpiredBuffItem(materialId: number) {
    return this.getMyMaterials().find((item) => item.materialId === materialId && !item.isExpired) ?? null;
  }

  // All below is unused so far, meant for screens that show the active potion for an effect on the economy, such as
  // faster production.
  getUnexpiredBuffItemByEcoType(ecoType: number) {
    const hasEffect = (row: TableRow<'buffItems'>): boolean =>
      // "type:value#type:value"
      splitList(row.addEconomyValue).some((bonus) => Number(bonus.split(':')[0]) === ecoType);
    const item = this.getMyMaterials().find(
      ({ isExpired, material }) =>
        !isExpired && hasEffect(material.defineData as unknown as TableRow<'buffItems'>),
    );
    return item ?? null;
  }
}
