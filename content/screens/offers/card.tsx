// Image of a monthly card.

import { Image } from '#screen/elements';
import { emoji } from '../../art/icons';
import { outlinedText } from '../../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../../art/svg';

const CARD_STYLES = {
  month: { top: '#7cd7ff', bottom: '#2a58c9', icon: 'gem-stone', name: '月卡', textOutline: '#123a86' },
  privilege: { top: '#ffe98a', bottom: '#e0820e', icon: 'crown', name: '特权月卡', textOutline: '#8a3b06' },
} as const;

const cardImage = (kind: keyof typeof CARD_STYLES) => {
  const { top, bottom, icon, name, textOutline } = CARD_STYLES[kind];
  const body = draw((defs) => {
    const shadow = `<rect x="0" y="4" width="200" height="126" rx="22" fill="${OUTLINE_COLOR}" opacity=".3"/>`;
    const outline = `<rect x="0" y="0" width="200" height="126" rx="22" fill="${OUTLINE_COLOR}" />`;
    const border = `<rect x="4" y="4" width="192" height="118" rx="18" fill="#fffbe0" />`;
    const face = `<rect x="8" y="8" width="184" height="110" rx="15" fill="${defs.gradient(top, bottom)}" />`;
    return `${shadow}${outline}
      ${border}${face}
      <path d="M20 118 L90 8 H130 L60 118Z M86 118 L156 8 H168 L98 118Z" fill="#fff" opacity=".25"/>
      ${transform(emoji(icon, 64), { x: 100, y: 46 })}
      ${transform(outlinedText(name, { size: 30, outlineColor: textOutline, outlineWidth: 8 }), { x: 100, y: 96 })}`;
  });
  return svgImage(200, 130, body);
};
export const CardImage = ({
  kind,
  position,
}: {
  kind: keyof typeof CARD_STYLES;
  position: [number, number];
}) => <Image name="img_cardFace" src={cardImage(kind)} position={position} touchable={false} />;
