// Access to the materials of all services.

import { MaterialType } from '../../data/materialType';
import { heroGrade } from '../../data/qualities';
import type { MaterialServiceBase } from '../../framework/services/materialServiceBase';
import type { GenGameMaterialBase } from '../../projectCore/services/materials';
import { ServiceMgr } from '../registry/serviceMgr';

interface MaterialService extends MaterialServiceBase<GenGameMaterialBase> {
  getQuality(id: number): number;
  getSmallViewPath(id: number): string;
  getMiddleViewPath(id: number): string;
}

/** Returns the service that manages the materials of this type. */
export const getMaterialService = (type: number): MaterialService | null =>
  ServiceMgr.me.getMaterialService<MaterialService>(type);

interface MaterialRef {
  materialType: number;
  materialId: number;
}
/** Returns the quality from 1 to 7, which determines the colour. Hero qualities are divided into grades. */
export function getItemQuality({ materialType, materialId }: MaterialRef): number {
  const quality = getMaterialService(materialType)?.getQuality(materialId) ?? 1;
  return materialType === MaterialType.HERO ? heroGrade(quality).quality : quality;
}
/** Returns the screens that offer the material, in the format "screen:parameter#…". */
export const getSources = ({ materialType, materialId }: MaterialRef): string | undefined =>
  getMaterialService(materialType)?.getMaterialById(materialId)?.defineData.access;
export const getSmallIcon = ({ materialType, materialId }: MaterialRef): string =>
  getMaterialService(materialType)?.getSmallViewPath(materialId) ?? '';
export const getMediumIcon = ({ materialType, materialId }: MaterialRef): string =>
  getMaterialService(materialType)?.getMiddleViewPath(materialId) ?? '';
