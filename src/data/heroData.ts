import { byId, cacheByTables, groupBy, indexBy, rowsOf } from './tables';

type StarUrl = `Star_${number}+` | 'Star_Max';
/**
 * Heroes can have more stars than a row has space for. Their stars are therefore shown in tiers with different icons, and
 * each tier starts again with one star: in tiers of five, 7 stars are two with the icon "Star_5+".
 */
interface StarTier {
  /** Total number of stars at which the tier starts. */
  starNum: number;
  starUrl: StarUrl;
}
const FIVE_STAR_TIERS: StarTier[] = [
  { starNum: 1, starUrl: 'Star_1+' },
  { starNum: 6, starUrl: 'Star_5+' },
  { starNum: 11, starUrl: 'Star_10+' },
  { starNum: 16, starUrl: 'Star_15+' },
  { starNum: 21, starUrl: 'Star_20+' },
  { starNum: 26, starUrl: 'Star_25+' },
  { starNum: 31, starUrl: 'Star_Max' },
];

/** Tiers whose number of stars grows from one to five. */
interface GrowingTier extends StarTier {
  /** Number of stars that are shown, including unlit ones. */
  starMax: number;
  /** Subtracted from the total to get the stars within the tier. Above five, screens start again at one. */
  offset: number;
}
const GROWING_TIERS: GrowingTier[] = [
  { starNum: 1, starUrl: 'Star_1+', starMax: 1, offset: 0 },
  { starNum: 2, starUrl: 'Star_5+', starMax: 2, offset: 1 },
  { starNum: 4, starUrl: 'Star_10+', starMax: 3, offset: 3 },
  { starNum: 7, starUrl: 'Star_15+', starMax: 4, offset: 6 },
  { starNum: 11, starUrl: 'Star_20+', starMax: 5, offset: 10 },
  { starNum: 16, starUrl: 'Star_25+', starMax: 5, offset: 15 },
  { starNum: 31, starUrl: 'Star_Max', starMax: 5, offset: 20 },
];

const findTier = <T extends StarTier>(tiers: T[], stars: number): T =>
  tiers.findLast(({ starNum }) => starNum <= stars) ?? tiers[0];

const QUALITY_COLORS = [
  '#FFFFFF',
  '#FFFFFF',
  '#37F253',
  '#2EADFF',
  '#C039ED',
  '#FFD55E',
  '#FF6529',
  '#27FFE8',
];

const heroIds = cacheByTables(() =>
  [...new Set(rowsOf('heroBasicSetting').map((row) => Number(row.id)))].sort((a, b) => a - b),
);
const levelLimitsByCareer = groupBy('heroAttributeStrengthenSetting', (row) => row.heroType);
const starAttributes = indexBy(
  'heroAttributeStarSetting',
  (row) => `${row.heroType}_${row.heroStar}_${row.heroQuality}`,
);
const starCostsByQuality = groupBy('heroStarCost', (row) => row.heroQuality);

/** Returns the first row with the condition "quality#count". */
export function getYadeCfgByCountAndQuality(count: number, quality: number) {
  return rowsOf('resonanceSetting').find(({ condition }) => {
    const [rowQuality, rowCount] = condition.split('#').map(Number);
    return rowQuality === quality && rowCount === count;
  });
}

/** Returns the remainder in the range from 1 to `size`: 5 stars in a tier of 5 are 5, not 0. */
const wrapToSize = (value: number, size: number): number => value % size || size;

/** Access to the tables of heroes, their stars and qualities. */
export const HeroData = {
  getHeroCfg: byId('heroBasicSetting'),
  get heroMetarialIds() {
    return heroIds();
  },
  getHeroCfgCount: (): number => heroIds().length,
  /** Returns the cost of raising a hero from this quality to the next. The rows are in order of quality, from 1 on. */
  getStarUpCostCfgByQuality: (quality: number) => rowsOf('heroBreakCostSetting')[quality - 1],
  getYadeCfgByCountAndQuality,
  getHeroAttributeStarCfg: (career: number, star: number, quality: number) =>
    starAttributes(`${career}_${star}_${quality}`),
  /** Like `getHeroAttributeStarCfg`, but limits the stars to the maximum of the quality. */
  getStarSetting: (career: number, stars: number, quality: number) =>
    HeroData.getHeroAttributeStarCfg(career, Math.min(stars, HeroData.getHeroMaxStarNum(quality)), quality),
  /** Returns the cost of the next star. */
  getUpgradeStarCfg: (quality: number, star: number) =>
    starCostsByQuality(quality)?.find(({ heroStar }) => heroStar === star),
  getHeroMaxStarNum(quality: number): number {
    const costs = starCostsByQuality(quality) ?? [];
    return Math.max(1, ...costs.map(({ heroStar }) => heroStar));
  },

  // For rows of stars in tiers of five.
  transformStarNum2UINum: (stars: number): number => wrapToSize(stars, 5),
  getHeroStarUIUrl: (stars: number): StarUrl => findTier(FIVE_STAR_TIERS, stars).starUrl,

  // For rows of stars in tiers that grow.
  transformNewStarNum: (stars: number, size: number): number => wrapToSize(stars, size),
  getHeroStarNewUIUrl: (stars: number): StarUrl => findTier(GROWING_TIERS, stars).starUrl,
  getNewStarMax: (stars: number): number => findTier(GROWING_TIERS, stars).starMax,
  /** Returns the number of stars within their tier. */
  getOffsetNewStar(stars: number, quality: number): number {
    const cappedStars = Math.min(stars, HeroData.getHeroMaxStarNum(quality));
    return cappedStars - findTier(GROWING_TIERS, cappedStars).offset;
  },

  getQualityColor: (quality: number): string => QUALITY_COLORS[quality] ?? QUALITY_COLORS[0],

  // All below is unused so far, meant for screens that show costs and gains of a hero's next levels.
  getStarUpAttrCfgByQuality: (quality: number, career: number) => levelLimitsByCareer(career)?.[quality - 1],
  getHeroLevelSetting: (level: number) => rowsOf('heroLvUpCost')[level - 1],
  getAllStarUpCostCfg: () => rowsOf('heroBreakCostSetting'),
  getSkillInfoById: byId('skillBase'),

  /** Returns the last digit: 3 for 23 stars. */
  formatStarOrQuality: (value: number): number => value % 10,
};
