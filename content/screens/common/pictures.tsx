// Images that code loads by name, by quality, career and stars.

import { PictureItem, SoundItem } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { emoji, symbol } from '../../art/icons';
import { picture } from '../../art/svg';
import {
  careerBadge,
  emptyCareerBadge,
  gem,
  type StarColor,
  saleBadge,
  selectedCareerBadge,
  star,
  tag,
} from '../../kit/badges';
import {
  heroBackground,
  heroBanner,
  heroPennant,
  itemCell,
  qualityGem,
  qualityName,
  tooltipPanel,
} from '../../kit/frames';

/**
 * Turns short tables and number ranges into named items, each with a picture drawn by a function
 * from the kit. Most names are put together from a prefix and a number, so a search for a whole
 * name such as `quality_3` finds nothing here, and a changed prefix breaks the code that loads it.
 * The exported list contains nested arrays, one or two levels deep, beside single items.
 */
const QUALITIES = [1, 2, 3, 4, 5, 6, 7];
/**
 * Counts from 1 up to and including `HeroMaxQuality`, so a higher maximum adds a full set of hero
 * pictures without changes here.
 */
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
  Star_Max: 'top',
  Star_gray1: 'off',
  Star_gray2: 'offHigh',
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

/**
 * Puts the origin in the middle of the picture, so the markup must be drawn around (0, 0). For
 * size 42, the visible area runs from -21 to 21, and an icon of 38 keeps a margin of 2 on each
 * side.
 */
const centeredPicture = (markup: string, size: number) =>
  picture(size, size, markup, { topLeft: [-size / 2, -size / 2] });

/**
 * Numbering differs between groups. Equipment adds 1 to the index, so `broadsword` becomes
 * `EquipSlot_1`, but careers and sale badges start at 0. The order of the arrays is therefore part
 * of the names: inserting a kind before `ad` would shift `JiaoBiao1` and those after it.
 * `qualityBg_` is named by grade but drawn by the quality that `heroGrade` returns, so grades of
 * the same quality get equal backgrounds.
 */
export const pictures = [
  <SoundItem name="click" file="res/sound/click.mp3" />,
  Object.entries(STARS).map(([name, color]) => <PictureItem name={name} of={star(color)} />),
  Object.entries(ATTRIBUTES).map(([name, icon]) => (
    <PictureItem name={name} of={centeredPicture(emoji(icon, 38), 42)} />
  )),
  EQUIPMENT.map((name, i) => [
    <PictureItem name={`EquipSlot_${i + 1}`} of={centeredPicture(symbol(name, 60), 62)} />,
    <PictureItem name={`SmallEquipType_${i + 1}`} of={centeredPicture(symbol(name, 27), 30)} />,
  ]),
  QUALITIES.map((quality) => [
    <PictureItem name={`quality_${quality}`} of={itemCell(quality)} />,
    <PictureItem name={`small_gem_quality_${quality}`} of={gem(quality)} />,
    <PictureItem name={`tipBgQuality_${quality}`} of={tooltipPanel(quality)} />,
  ]),
  GRADES.map((grade) => [
    <PictureItem name={`banner_${grade}`} of={heroBanner(grade)} />,
    <PictureItem name={`bannerc_${grade}`} of={heroPennant(grade)} />,
    <PictureItem name={`dot_${grade}`} of={qualityGem(grade)} />,
    <PictureItem name={`heroQuality_${grade}`} of={qualityName(grade)} />,
    <PictureItem name={`qualityBg_${grade}`} of={heroBackground(heroGrade(grade).quality, 148, 168)} />,
  ]),
  [0, 1, 2, 3, 4, 5].map((career) => [
    <PictureItem name={`job_${career}`} of={careerBadge(career)} />,
    <PictureItem name={`job_s_${career}`} of={selectedCareerBadge(career)} />,
  ]),
  <PictureItem name="job_q" of={emptyCareerBadge()} />,
  (['danger', 'ad', 'primary', 'confirm'] as const).map((kind, i) => (
    <PictureItem name={`JiaoBiao${i}`} of={saleBadge(kind)} />
  )),
  // Tactics are triggered manually or automatically.
  <PictureItem name="Shou" of={tag('手动', 'secondary', 18)} />,
  <PictureItem name="Zi" of={tag('自动', 'confirm', 18)} />,
];
