import { byId, cacheByTables, groupBy, indexBy, rowsOf } from './tables';

type StarUrl = `Star_${number}+` | 'Star_Max';
/** Stars of heroes are shown in tiers with different icons. Each tier starts again with one star. */
interface StarTier {
  /** Lowest total number of stars. */
  starNum: number;
  starUrl: StarUrl;
  /** Number of stars that are shown, including unlit ones. */
  starMax: number;
  /** Subtracted from the total to get the stars within the tier. Above five, screens start again at one. */
  offset: number;
}
const tier = (starNum: number, starUrl: StarUrl, starMax = 0, offset = 0): StarTier => ({
  starNum,
  starUrl,
  starMax,
  offset,
});
/** Tiers of five stars each. */
const FIVE_STAR_TIERS = [
  tier(1, 'Star_1+'),
  tier(6, 'Star_5+'),
  tier(11, 'Star_10+'),
  tier(16, 'Star_15+'),
  tier(21, 'Star_20+'),
  tier(26, 'Star_25+'),
  tier(31, 'Star_Max'),
];
/** Tiers whose number of stars grows from one to five. The arguments are explained at `StarTier`. */
const GROWING_TIERS = [
  tier(1, 'Star_1+', 1, 0),
  tier(2, 'Star_5+', 2, 1),
  tier(4, 'Star_10+', 3, 3),
  tier(7, 'Star_15+', 4, 6),
  tier(11, 'Star_20+', 5, 10),
  tier(16, 'Star_25+', 5, 15),
  tier(31, 'Star_Max', 5, 20),
];
const tierOf = (tiers: StarTier[], stars: number): StarTier =>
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
  /** Returns the cost of raising a hero from this quality to the next. */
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
  getHeroMaxStarNum: (quality: number): number =>
    Math.max(...(starCostsByQuality(quality) ?? [{ heroStar: 1 }]).map(({ heroStar }) => heroStar)),

  // For rows of stars whose icon changes after every five stars.
  transformStarNum2UINum: (stars: number): number => wrapToSize(stars, 5),
  getHeroStarUIUrl: (stars: number): StarUrl => tierOf(FIVE_STAR_TIERS, stars).starUrl,

  // For the stars of heroes, whose tiers grow.
  transformNewStarNum: (stars: number, size: number): number => wrapToSize(stars, size),
  getHeroStarNewUIUrl: (stars: number): StarUrl => tierOf(GROWING_TIERS, stars).starUrl,
  getNewStarMax: (stars: number): number => tierOf(GROWING_TIERS, stars).starMax,
  /** Returns the number of stars within their tier. */
  getOffsetNewStar(stars: number, quality: number): number {
    const cappedStars = Math.min(stars, HeroData.getHeroMaxStarNum(quality));
    return cappedStars - tierOf(GROWING_TIERS, cappedStars).offset;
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
