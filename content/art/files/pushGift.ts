// Limited-time offers: background, merchant and title.

import type { SvgImage } from '#screen/elements';
import { drawPose } from '../../characters/drawPose';
import { activitySetting, pushGiftSetting, shopProductSetting } from '../../tables/shop';
import { roleCharacters } from '../../world/characters';
import { rayFan } from '../light';
import { outlinedText } from '../outlinedText';
import { draw, svgImage, transform } from '../svg';

const BACKGROUND_SIZE = { width: 520, height: 176 };
/**
 * Used in turn by position: offers 0 and 2 get the fox, offers 1 and 3 the rabbit. The order of
 * the rows in the table thus decides who sells what.
 */
const SELLERS: [character: string, top: string, bottom: string][] = [
  ['fox', '#ff9a6b', '#c42f5a'],
  ['rabbit', '#7fb4ff', '#4b36b8'],
];

export default pushGiftSetting.flatMap(({ productID, pushBg, pushArtDes, pushRole }, i): SvgImage[] => {
  const [seller, top, bottom] = SELLERS[i % SELLERS.length];
  // The title takes two steps: the product leads to the id of its pack, and the activity with this
  // id has the name. A missing row in either table throws here, when the module loads.
  const packId = shopProductSetting.find(({ id }) => id === productID)!.functionID2;
  const { name } = activitySetting.find(({ id }) => id === packId)!;
  const character = roleCharacters.find(({ id }) => id === seller)!;
  // This `name` is a file name and hides the name of the offer inside the function only.
  const file = (name: string) => ({ file: `img/gift/${name}.png` });
  // The title is the only one of the three images with its origin in the middle: -120 and -30 are
  // half of 240 and 60.
  return [
    svgImage(
      BACKGROUND_SIZE.width,
      BACKGROUND_SIZE.height,
      draw((defs) => {
        // Gives the gradient and the rays the same rounded corners. The clip is on the outer
        // group, so moving the rays doesn't move it.
        const clipPath = defs.clipPath(
          `<rect width="${BACKGROUND_SIZE.width}" height="${BACKGROUND_SIZE.height}" rx="18"/>`,
        );
        return `<g clip-path="${clipPath}"><rect width="100%" height="100%" fill="${defs.gradient(top, bottom)}"/>
          <g fill="#fff" opacity=".16" transform="translate(96 96)">${rayFan(460, 14)}</g></g>`;
      }),
      file(pushBg),
    ),
    svgImage(
      140,
      140,
      transform(drawPose(character, { hasShadow: false }), { x: 66, y: 126, scale: 1.5 }),
      file(pushRole),
    ),
    svgImage(
      240,
      60,
      outlinedText(name, { size: 36, fill: '#fff2a0', outlineColor: '#8a1638', outlineWidth: 7 }),
      {
        topLeft: [-120, -30],
        ...file(pushArtDes),
      },
    ),
  ];
}) satisfies SvgImage[];
