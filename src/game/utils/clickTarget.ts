import type { AppEvent } from '../../base/events';
import type { UIObject } from '../../engine/ui/uiObject';

/** Returns true if the pointer event of a row hit this part of it. */
export const isClickInside = (event: AppEvent | undefined, part: UIObject): boolean =>
  Boolean(event?.data?.target?.testAncestors(part.displayObject));
