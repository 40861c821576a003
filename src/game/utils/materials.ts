// Everything that can be owned, whichever service keeps it.

import { ServiceMgr } from '../framework/serviceMgr';

/** The service that keeps materials of a type. */
export const materialsOf = (type: number): any => ServiceMgr.me.getMaterialService(type);

interface Kind {
  materialType: number;
  materialId: number;
}
export const smallIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getSmallViewPath?.(materialId) ?? '';
export const middleIcon = ({ materialType, materialId }: Kind): string =>
  materialsOf(materialType)?.getMiddleViewPath?.(materialId) ?? '';
