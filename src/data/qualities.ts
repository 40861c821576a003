// The seven qualities of everything, and the steps in which heroes rise through them.

/** By quality; the first one is 1. */
export const qualityNames = ['', '普通', '优秀', '稀有', '史诗', '传说', '神话', '永恒'];

/** Colours of names, by quality. */
export const QualityToColor = [
  '#FFFFFF',
  '#CCCCCC',
  '#00CC00',
  '#0000FF',
  '#d589fc',
  '#f6cc35',
  '#fb5f5f',
  '#FFFF00',
];

/** The quality of each step. */
export const HeroQualityToColorArr = [0, 1, 2, 3, 4, 4, 4, 5, 5, 5, 5, 6, 6, 6, 6, 6, 7];
export const HeroMaxQuality = HeroQualityToColorArr.length - 1;
/** The step with which a quality begins. */
export const firstStep = (quality: number): number => HeroQualityToColorArr.indexOf(quality);

/** Legends and myths: the more of them are there, the stronger all fight. */
export const resonantQualities = [5, 6];

/** Quality and steps above its first one: 史诗+1. */
export function heroGrade(step: number): { quality: number; plus: number } {
  const quality = HeroQualityToColorArr[step];
  return { quality, plus: step - firstStep(quality) };
}

// Unused so far: for screens that show a step as stars.
/** By step: its quality and its stars in it (52: legend, two stars), and the most stars there; 0 where it has none. */
export const HeroQualityToStarArr = [0, 0, 0, 0, 0, 41, 42, 0, 51, 52, 53, 0, 61, 62, 63, 64, 0];
export const HeroQualityToMaxStarArr = [0, 0, 0, 0, 0, 42, 42, 0, 53, 53, 53, 0, 64, 64, 64, 64, 0];
