import { BLUE, rect } from '../../shapes';

const HAS_FAULT = Boolean(process.env.HAS_BROKEN_CONTENT);

export default [
  ...(HAS_FAULT ? [BLUE, { ...BLUE, file: 'img/icon.png' }] : []),
  { ...BLUE, file: 'img/icon.png' },
  rect([16, 8], '#f00', [0, 0, 8, 8], {
    file: 'img/sheet.webp',
    pixelRatio: 1,
    regions: { left: [0, 0, 8, 8] },
  }),
];
