// Images that code loads by name, by quality, career and stars.

import { ImageItem } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { emoji, symbol } from '../../art/icons';
import { svgImage } from '../../art/svg';
import {
  careerBadge,
  emptyCareerBadge,
  gem,
  type StarColor,
  saleBadge,
  selectedCareerBadge,
  star,
  tag,
} from '../../uiKit/badges';
import {
  careerPennant,
  heroBackground,
  heroBanner,
  itemCell,
  qualityGem,
  qualityName,
  tooltipPanel,
} from '../../uiKit/frames';

/** Qualities of items. Heroes have several grades per quality. */
const QUALITIES = [1, 2, 3, 4, 5, 6, 7];
const GRADES = Array.from({ length: HeroMaxQuality }, (_, i) => i + 1);

/**
 * Star images by the names that the game's code uses: lit star of a chapter ("ZhangJie-XingXing-Liang"), then heroes'
 * stars.
 */
const STARS: Record<string, StarColor> = {
  'ZhangJie-XingXing-Liang': 'gold',
  'Star_1+': 'tier1',
  'Star_5+': 'tier2',
  'Star_10+': 'tier3',
  'Star_15+': 'tier4',
  'Star_20+': 'tier5',
  'Star_25+': 'tier6',
  Star_Max: 'maxTier',
  Star_gray1: 'off',
  Star_gray2: 'offHighTier',
};

/** Attribute icons by the names and IDs of the tables. */
const ATTRIBUTES: Record<string, string> = {
  ATK: 'crossed-swords',
  HP: 'red-heart',
  CRIT: 'collision',
  ATK_SPEED: 'high-voltage',
  RUN_SPEED: 'running-shoe',
  ATK_RANGE: 'bow-and-arrow',
  LV: 'sports-medal',
  ATTR_ICON_0: 'crossed-swords',
  ATTR_ICON_1: 'red-heart',
  ATTR_ICON_2: 'castle',
  ATTR_ICON_3: 'sports-medal',
  ATTR_ICON_4: 'stopwatch',
};

/** Icons of the equipment slots: weapon, helmet, armour, gloves, boots, necklace. */
const EQUIPMENT = ['broadsword', 'crested-helmet', 'breastplate', 'gauntlet', 'leather-boot', 'gem-pendant'];

const centeredImage = (markup: string, size: number) =>
  svgImage(size, size, markup, { topLeft: [-size / 2, -size / 2] });

export const images = [
  Object.entries(STARS).map(([name, color]) => <ImageItem name={name} image={star(color)} />),
  Object.entries(ATTRIBUTES).map(([name, icon]) => (
    <ImageItem name={name} image={centeredImage(emoji(icon, 38), 42)} />
  )),
  EQUIPMENT.map((name, i) => [
    <ImageItem name={`EquipSlot_${i + 1}`} image={centeredImage(symbol(name, 60), 62)} />,
    <ImageItem name={`SmallEquipType_${i + 1}`} image={centeredImage(symbol(name, 27), 30)} />,
  ]),
  QUALITIES.map((quality) => [
    <ImageItem name={`quality_${quality}`} image={itemCell(quality)} />,
    <ImageItem name={`small_gem_quality_${quality}`} image={gem(quality)} />,
    <ImageItem name={`tipBgQuality_${quality}`} image={tooltipPanel(quality)} />,
  ]),
  // "bannerc_" is a pennant: it contains only the career. "dot_" is a gem that shows the quality.
  GRADES.map((grade) => [
    <ImageItem name={`banner_${grade}`} image={heroBanner(grade)} />,
    <ImageItem name={`bannerc_${grade}`} image={careerPennant(grade)} />,
    <ImageItem name={`dot_${grade}`} image={qualityGem(grade)} />,
    <ImageItem name={`heroQuality_${grade}`} image={qualityName(grade)} />,
    <ImageItem name={`qualityBg_${grade}`} image={heroBackground(heroGrade(grade).quality, 148, 168)} />,
  ]),
  [0, 1, 2, 3, 4, 5].map((career) => [
    <ImageItem name={`job_${career}`} image={careerBadge(career)} />,
    <ImageItem name={`job_s_${career}`} image={selectedCareerBadge(career)} />,
  ]),
  <ImageItem name="job_q" image={emptyCareerBadge()} />,
  // Backgrounds of discount badges ("JiaoBiao"), numbered by the `flag` of `CC_SaleComp`.
  (['danger', 'ad', 'primary', 'confirm'] as const).map((kind, i) => (
    <ImageItem name={`JiaoBiao${i}`} image={saleBadge(kind)} />
  )),
  // Tactics are triggered manually ("Shou") or automatically ("Zi").
  <ImageItem name="Shou" image={tag('手动', 'secondary', 18)} />,
  <ImageItem name="Zi" image={tag('自动', 'confirm', 18)} />,
];
