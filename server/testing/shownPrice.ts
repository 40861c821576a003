// Reads the price of a button from its screen.

import { countedMaterials } from '../../src/data/storedValues';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIDynamicImage } from '../../src/engine/ui/uiDynamicImage';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { C_CostComp, C_TopMoneyComp } from '../../src/game/ui/Common';
import { LobbyTopComp } from '../../src/game/ui/Lobby';
import { getMaterialService, getSmallIcon } from '../../src/game/utils/materials';
import { visibleObjectsIn, withAncestors } from './screens';

let materialsByIcon: Map<string, string> | null = null;
/** Returns the small icons of all materials that can be used to pay, each with "type:id" of the material. */
function getMaterialsByIcon(): Map<string, string> {
  if (materialsByIcon) return materialsByIcon;
  const icons = new Map<string, string>();
  for (const materialType of Object.keys(countedMaterials).map(Number))
    for (const id of getMaterialService(materialType)!.getMaterialsMap().keys()) {
      const materialId = Number(id);
      icons.set(getSmallIcon({ materialType, materialId }), `${materialType}:${materialId}`);
    }
  materialsByIcon = icons;
  return icons;
}

/** Removes tags such as "[color=#ff0000]". */
const stripTags = (text: string): string => text.replace(/\[[^\]]*\]/g, '');
/** Vertical distances count three times, because the number is usually next to its icon. */
function getDistance(a: UIObject, b: UIObject): number {
  const [from, to] = [a.localToGlobal(), b.localToGlobal()];
  return Math.abs(from.x - to.x) + 3 * Math.abs(from.y - to.y);
}
/** Returns the number that is displayed next to an icon, for example "200" for "100/200". */
function findNumberNextTo(icon: UIObject): string | undefined {
  const texts = visibleObjectsIn(icon.parent!).filter(
    (each) => !(each instanceof UIComponent) && /\d/.test(stripTags(each.text ?? '')),
  );
  const [nearest] = texts.sort((a, b) => getDistance(a, icon) - getDistance(b, icon));
  return stripTags(nearest?.text ?? '').match(/\d+(?=\D*$)/)?.[0];
}

const isInside = (object: UIObject, ...kinds: (new () => UIObject)[]): boolean =>
  withAncestors(object).some((each) => kinds.some((kind) => each instanceof kind));

/** Returns all prices in a part of a screen, each as "type:id:count". Ignores the player's own balance in the top bar. */
function findPricesIn(part: UIObject): string[] {
  const materials = getMaterialsByIcon();
  const icons = visibleObjectsIn(part).filter(
    (each): each is UIDynamicImage =>
      each instanceof UIDynamicImage &&
      materials.has(each.url) &&
      !isInside(each, C_TopMoneyComp, LobbyTopComp),
  );
  // If some prices have their own component, ignore all other numbers.
  const framedIcons = icons.filter((each) => isInside(each, C_CostComp));
  return (framedIcons.length > 0 ? framedIcons : icons).flatMap((icon) => {
    const count = findNumberNextTo(icon);
    return count ? `${materials.get(icon.url)}:${count}` : [];
  });
}

/** Returns the price of a button as "type:id:count#…", from the smallest part of the screen around it that shows one. */
export function getShownPrice(button: UIObject): string {
  for (const part of withAncestors(button)) {
    const prices = findPricesIn(part);
    if (prices.length > 0) return prices.sort().join('#');
  }
  return '';
}
