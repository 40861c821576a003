// Access to the materials of all services.

import { MaterialType } from '../../data/materialType';
import { heroGrade } from '../../data/qualities';
import { ServiceMgr } from '../framework/serviceMgr';

/** Returns the service that manages the materials of this type. */
export const getMaterialService = (type: number): any => ServiceMgr.me.getMaterialService(type);

interface MaterialRef {
  materialType: number;
  materialId: number;
}
/** Returns the quality from 1 to 7, which determines the colour. Hero qualities are divided into grades. */
export function getItemQuality({ materialType, materialId }: MaterialRef): number {
  const quality = getMaterialService(materialType)?.getQuality?.(materialId) ?? 1;
  return materialType === MaterialType.HERO ? heroGrade(quality).quality : quality;
}
export const getSmallIcon = ({ materialType, materialId }: MaterialRef): string =>
  getMaterialService(materialType)?.getSmallViewPath?.(materialId) ?? '';
export const getMediumIcon = ({ materialType, materialId }: MaterialRef): string =>
  getMaterialService(materialType)?.getMiddleViewPath?.(materialId) ?? '';
