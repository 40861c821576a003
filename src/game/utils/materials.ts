// Asks about everything that can be owned, whichever service keeps it.

import { MaterialType } from '../../data/materialType';
import { heroGrade } from '../../data/qualities';
import { ServiceMgr } from '../framework/serviceMgr';

/** The service that keeps the materials of this type. */
export const materialsOf = (type: number): any => ServiceMgr.me.getMaterialService(type);

interface Kind {
  materialType: number;
  materialId: number;
}
/** The quality from 1 to 7, which decides the colour. Heroes have several steps within each of them. */
export function colorOf({ materialType, materialId }: Kind): number {
  const quality = materialsOf(materialType)?.getQuality?.(materialId) ?? 1;
  return materialType === MaterialType.HERO ? heroGrade(quality).quality : quality;
}
export const smallIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getSmallViewPath?.(materialId) ?? '';
export const middleIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getMiddleViewPath?.(materialId) ?? '';
