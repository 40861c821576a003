// Everything that can be owned, whichever service keeps it.

import { MaterialType } from '../../data/materialType';
import { heroGrade } from '../../data/qualities';
import { ServiceMgr } from '../framework/serviceMgr';

/** The service that keeps materials of a type. */
export const materialsOf = (type: number): any => ServiceMgr.me.getMaterialService(type);

interface Kind {
  materialType: number;
  materialId: number;
}
/** Quality from 1 to 7: heroes rise through them in steps. */
export function colorOf({ materialType, materialId }: Kind): number {
  const quality = materialsOf(materialType)?.getQuality?.(materialId) ?? 1;
  return materialType === MaterialType.HERO ? heroGrade(quality).quality : quality;
}
export const smallIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getSmallViewPath?.(materialId) ?? '';
export const middleIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getMiddleViewPath?.(materialId) ?? '';
