// Access to the materials of all services.

import { MaterialType } from '../../data/materialType';
import { heroGrade } from '../../data/qualities';
import { ServiceMgr } from '../framework/serviceMgr';

/** Returns the service that manages the materials of this type. */
export const materialsOf = (type: number): any => ServiceMgr.me.getMaterialService(type);

interface MaterialRef {
  materialType: number;
  materialId: number;
}
/** Returns the quality from 1 to 7, which determines the colour. Hero qualities are divided into grades. */
export function colorOf({ materialType, materialId }: MaterialRef): number {
  const quality = materialsOf(materialType)?.getQuality?.(materialId) ?? 1;
  return materialType === MaterialType.HERO ? heroGrade(quality).quality : quality;
}
export const smallIcon = ({ materialType, materialId }: MaterialRef): string =>
  materialsOf(materialType)?.getSmallViewPath?.(materialId) ?? '';
export const middleIcon = ({ materialType, materialId }: MaterialRef): string =>
  materialsOf(materialType)?.getMiddleViewPath?.(materialId) ?? '';
