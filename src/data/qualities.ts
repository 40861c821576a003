// The seven qualities of heroes and items, and the grades of heroes within them.

/** Names by quality, which starts at 1. */
export const qualityNames = ['', '普通', '优秀', '稀有', '史诗', '传说', '神话', '永恒'];

/** Text colours by quality. */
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

/** Quality by grade. */
export const HeroQualityToColorArr = [0, 1, 2, 3, 4, 4, 4, 5, 5, 5, 5, 6, 6, 6, 6, 6, 7];
export const HeroMaxQuality = HeroQualityToColorArr.length - 1;
/** Returns the lowest grade of a quality. */
export const lowestGradeOf = (quality: number): number => HeroQualityToColorArr.indexOf(quality);

/** Legendary and mythic. The more heroes of these qualities are in the team, the stronger is the whole team. */
export const resonantQualities = [5, 6];

/** Splits a grade into its quality and the grade within that quality, which starts at 0: 史诗+1. */
export function heroGrade(grade: number): { quality: number; subgrade: number } {
  const quality = HeroQualityToColorArr[grade];
  return { quality, subgrade: grade - lowestGradeOf(quality) };
}

// All below is unused so far, meant for screens that show a grade as stars.
/** By grade: quality and stars (52 is legendary with two stars), or 0 without stars. */
export const HeroQualityToStarArr = [0, 0, 0, 0, 0, 41, 42, 0, 51, 52, 53, 0, 61, 62, 63, 64, 0];
/** By grade: quality and maximum number of stars, or 0 without stars. */
export const HeroQualityToMaxStarArr = [0, 0, 0, 0, 0, 42, 42, 0, 53, 53, 53, 0, 64, 64, 64, 64, 0];
