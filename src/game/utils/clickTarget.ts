import type { AppEvent } from '../../base/events';
import type { PointerData } from '../../engine/display/pointer';
import type { UIObject } from '../../engine/ui/uiObject';

/** Returns true if the pointer event of a row hit this part of it. */
export const isClickInside = (event: AppEvent<PointerData> | undefined, part: UIObject): boolean =>
  Boolean(event?.data.target?.testAncestors(part.displayObject));
