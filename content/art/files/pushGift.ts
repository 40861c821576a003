// Offers for a short while: a ground, somebody who praises the offer, and its name.

import type { Picture } from '#screen/elements';
import { drawPose } from '../../figures/drawPose';
import { activitySetting, pushGiftSetting, shopProductSetting } from '../../tables/shop';
import { fighterFigures } from '../../world/figures';
import { lettering } from '../lettering';
import { rayFan } from '../light';
import { draw, picture, place } from '../svg';

const GROUND = { width: 520, height: 176 };
const SELLERS: [figure: string, top: string, bottom: string][] = [
  ['fox', '#ff9a6b', '#c42f5a'],
  ['rabbit', '#7fb4ff', '#4b36b8'],
];

export default pushGiftSetting.flatMap(({ productID, pushBg, pushArtDes, pushRole }, i): Picture[] => {
  const [seller, top, bottom] = SELLERS[i % SELLERS.length];
  const pack = shopProductSetting.find(({ id }) => id === productID)!.functionID2;
  const { name } = activitySetting.find(({ id }) => id === pack)!;
  const figure = fighterFigures.find(({ id }) => id === seller)!;
  const file = (part: string) => ({ file: `img/gift/${part}.png` });
  return [
    picture(
      GROUND.width,
      GROUND.height,
      draw((paint) => {
        const shape = paint.clip(`<rect width="${GROUND.width}" height="${GROUND.height}" rx="18"/>`);
        return `<g clip-path="${shape}"><rect width="100%" height="100%" fill="${paint(top, bottom)}"/>
          <g fill="#fff" opacity=".16" transform="translate(96 96)">${rayFan(460, 14)}</g></g>`;
      }),
      file(pushBg),
    ),
    picture(140, 140, place(drawPose(figure, { shadow: false }), { x: 66, y: 126, s: 1.5 }), file(pushRole)),
    picture(240, 60, lettering(name, { size: 36, fill: '#fff2a0', rim: '#8a1638', line: 7 }), {
      from: [-120, -30],
      ...file(pushArtDes),
    }),
  ];
}) satisfies Picture[];
