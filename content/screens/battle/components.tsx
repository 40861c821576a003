// Bitmap fonts and small images for the battle UI.

import { ImageItem } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { outlinedText } from '../../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../../art/svg';
import { icon, starDrawing } from '../../uiKit/badges';
import { BitmapFont, DIGITS } from '../../uiKit/bitmapFont';
import { BUTTON_COLORS, CAREERS, color, QUALITIES } from '../../uiKit/palette';

/** "i12l" is displayed as 第12关, "a12f" as 深渊 第12层, and "x" as the prologue. */
export const TITLE_FONT = 'ui://BattleUI/TitleFont';
/** "进12%" is displayed as 进度12%. */
export const PROGRESS_FONT = 'ui://BattleUI/ProgressFont';
/** "X（1-2）" is displayed as 刷新 已用1/2. */
export const COUNT_FONT = 'ui://BattleUI/CountFont';

export const fonts = [
  <BitmapFont
    name="TitleFont"
    size={26}
    textByChar={{ ...DIGITS, i: '第', l: '关', a: '深渊 第', f: '层', x: '序章', '-': '-' }}
  />,
  <BitmapFont
    name="ProgressFont"
    size={17}
    textByChar={{ ...DIGITS, '%': '%', 进: '进度' }}
    fill={color.gold}
  />,
  <BitmapFont
    name="CountFont"
    size={26}
    textByChar={{ ...DIGITS, X: '刷新', '（': ' 已用', '）': '', '(': '(', ')': ')', '-': '/' }}
    outlineColor={BUTTON_COLORS.secondary.outline}
  />,
];

/** Labels of the speed button. */
const speedLabels = ['1', '1.5', '2', '3'].map((speed) => {
  const text = outlinedText(`x${speed}`, {
    size: speed.length > 1 ? 20 : 26,
    outlineColor: BUTTON_COLORS.primary.outline,
    outlineWidth: 6,
  });
  return <ImageItem name={`speed_${speed}`} image={svgImage(54, 36, text, { topLeft: [-27, -18] })} />;
});

/** Seconds until a boss appears. "DaoJiShi" means countdown. */
const countdownNumbers = [0, 1, 2, 3, 4, 5].map((seconds) => (
  <ImageItem
    name={`DaoJiShi_${seconds}`}
    image={svgImage(
      88,
      100,
      draw((defs) =>
        outlinedText(String(seconds), {
          size: 92,
          fill: defs.gradient('#fff2a0', '#ff7a1f'),
          outlineColor: '#7a1626',
          outlineWidth: 16,
        }),
      ),
      { topLeft: [-44, -50] },
    )}
  />
));

/** Pennant of an awakened hero, which replaces the pennant with the level. */
const awakenedPennants = Array.from({ length: HeroMaxQuality }, (_, i) => {
  const { light, dark } = QUALITIES[heroGrade(i + 1).quality]!.frame;
  return (
    <ImageItem
      name={`bannerac_${i + 1}`}
      image={svgImage(
        30,
        90,
        draw(
          (defs) => `
          <path d="M3 2 H27 V50 L15 43 L3 50Z" fill="${defs.gradient('#fff2a0', '#ff9a1f')}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
          <path d="M6 4 V42 M24 4 V42" stroke="${defs.gradient(light, dark)}" stroke-width="3"/>
          ${transform(starDrawing(), { x: 15, y: 20, scale: 0.8 })}`,
        ),
      )}
    />
  );
});

const title = (job: number, name: string) => (
  <ImageItem
    name={`title${job}`}
    image={svgImage(120, 36, outlinedText(name, { size: 26, fill: color.gold, outlineWidth: 6 }), {
      topLeft: [-60, -18],
    })}
  />
);
/** Titles of the card groups. The general group has two IDs, -1 and 0. */
const titles = [
  title(-1, '通用'),
  title(0, '通用'),
  CAREERS.slice(1).map(({ name }, i) => title(i + 1, name)),
];

const rankNumber = (rank: number) =>
  svgImage(38, 38, outlinedText(String(rank), { size: 24, fill: color.text, outlineWidth: 0 }), {
    topLeft: [-19, -19],
  });
/** Ranks by damage, one per hero card. */
const damageRanks = [
  icon('1st-place-medal', 38),
  icon('2nd-place-medal', 38),
  icon('3rd-place-medal', 38),
  rankNumber(4),
  rankNumber(5),
].map((image, i) => <ImageItem name={`rank_${i + 1}`} image={image} />);

export const images = [speedLabels, countdownNumbers, awakenedPennants, titles, damageRanks];
