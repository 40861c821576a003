// Buttons of all features by feature ID: a tile with icon and name.

import type { SvgImage } from '#screen/elements';
import { FeatureId } from '../../../src/data/features';
import { moduleOpenSetting } from '../../tables/modules';
import { SHADOW_COLOR } from '../../uiKit/shapes';
import { emoji } from '../icons';
import { outlinedText } from '../outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';
import { chest, goblet } from '../treasure';

/** Gradients of the icon backgrounds. */
const TILE_COLORS = {
  cream: ['#fff4d8', '#f2c77c'],
  violet: ['#e3c8ff', '#8a5cf0'],
  red: ['#ffd0c4', '#f0604e'],
  blue: ['#d2f0ff', '#4f9df2'],
  green: ['#e6ffc4', '#63bf4a'],
} as const;

/** Hue rotation in degrees for the icons of 1-day, 7-day and 30-day packs. */
const HUE_BY_DAYS = { 1: 0, 7: 165, 30: 240 } as const;

interface FeatureIcon {
  /** Emoji name, or in capitals one of the game's own drawings. */
  icon: string;
  /** Number of days, written on the icon. */
  days?: keyof typeof HUE_BY_DAYS;
  /** Colour of the background. */
  tileColor?: keyof typeof TILE_COLORS;
  /** Short name for the button, if the name in the table is too long. */
  name?: string;
  /** Font size of the name. */
  nameSize?: number;
}

/** Larger than other names, because the lobby displays its shortcuts smaller than other tiles. */
export const SHORTCUT_NAME_SIZE = 30;

/** Icons by feature ID. `CHEST` and `GOBLET` are the game's own drawings, all others are emojis. */
const FEATURE_ICONS: Record<number, FeatureIcon> = {
  [FeatureId.HeroRoot]: { icon: 'fox' },
  [FeatureId.HeroTactics]: { icon: 'chess-pawn', tileColor: 'blue' },
  [FeatureId.Castle]: { icon: 'castle', tileColor: 'blue' },
  [FeatureId.CastleHouse]: { icon: 'house', tileColor: 'green', name: '大屋' },
  [FeatureId.SwordCamp]: { icon: 'crossed-swords', tileColor: 'red' },
  [FeatureId.PikeCamp]: { icon: 'trident-emblem', tileColor: 'blue' },
  [FeatureId.ArcherCamp]: { icon: 'bow-and-arrow', tileColor: 'green' },
  [FeatureId.CavalryCamp]: { icon: 'horse-face' },
  [FeatureId.SorcererCamp]: { icon: 'crystal-ball', tileColor: 'violet' },
  [FeatureId.RoleRoot]: { icon: 'shield', tileColor: 'blue' },
  [FeatureId.Equip]: { icon: 'shield', tileColor: 'blue' },
  [FeatureId.RoleEquip]: { icon: 'shield', tileColor: 'blue' },
  [FeatureId.RoleGem]: { icon: 'gem-stone', tileColor: 'violet' },
  [FeatureId.Shop]: { icon: 'shopping-bags', tileColor: 'blue' },
  [FeatureId.Adventure]: { icon: 'world-map', tileColor: 'green' },
  [FeatureId.MineCave]: { icon: 'pick', tileColor: 'violet' },
  [FeatureId.Smithing]: { icon: 'alembic', tileColor: 'green' },
  [FeatureId.TreasureBay]: { icon: 'desert-island', tileColor: 'blue', name: '海湾' },
  [FeatureId.DarkTide]: { icon: 'ghost', tileColor: 'violet', name: '秘境' },
  [FeatureId.WhisperingForest]: { icon: 'evergreen-tree', tileColor: 'green', name: '森林' },
  [FeatureId.LumberYard]: { icon: 'wood', tileColor: 'green' },
  [FeatureId.MedalRoot]: { icon: 'military-medal', name: '勋章' },
  [FeatureId.Activity]: { icon: 'wrapped-gift', tileColor: 'red' },
  [FeatureId.GiftDaily]: { icon: 'wrapped-gift', days: 1, tileColor: 'green', name: '日礼包' },
  [FeatureId.GiftWeekly]: { icon: 'wrapped-gift', days: 7, tileColor: 'blue', name: '周礼包' },
  [FeatureId.GiftMonthly]: { icon: 'wrapped-gift', days: 30, tileColor: 'violet', name: '月礼包' },
  [FeatureId.GiftRecharge]: { icon: 'money-bag', tileColor: 'red', name: '累充' },
  [FeatureId.Summon]: { icon: 'crystal-ball', tileColor: 'violet', name: '招募' },
  [FeatureId.Permits]: { icon: 'label', tileColor: 'green' },
  [FeatureId.PhysicalPermits]: { icon: 'high-voltage', tileColor: 'green', name: '通行证' },
  [FeatureId.Challenge]: { icon: 'crossed-swords', tileColor: 'red' },
  [FeatureId.HeroResonance]: { icon: 'dizzy', tileColor: 'violet', name: '共鸣' },
  [FeatureId.Lottery]: { icon: 'crystal-ball', tileColor: 'violet', name: '招募' },
  [FeatureId.LevelInfo]: { icon: 'information', tileColor: 'blue', name: '关卡' },
  [FeatureId.LevelSweep]: { icon: 'fast-forward-button', tileColor: 'blue' },
  [FeatureId.Task]: { icon: 'scroll' },
  [FeatureId.FurnaceBattle]: { icon: 'crossed-swords', tileColor: 'red', name: '军事' },
  [FeatureId.FurnaceEco]: { icon: 'hammer-and-pick', name: '内政' },
  [FeatureId.Mail]: { icon: 'envelope-with-arrow', tileColor: 'blue' },
  [FeatureId.SignIn]: { icon: 'spiral-calendar', name: '签到' },
  [FeatureId.WeeklyTarget]: { icon: 'bullseye', tileColor: 'red', name: '目标' },
  [FeatureId.FirstPay]: { icon: 'money-bag', tileColor: 'red', name: '豪礼' },
  [FeatureId.ChapterReward]: { icon: 'CHEST', tileColor: 'violet', name: '章节' },
  [FeatureId.SoldierStore]: { icon: 'camping', tileColor: 'green', name: '佣兵' },
  [FeatureId.LevelGift]: { icon: 'party-popper', tileColor: 'green', name: '庆功' },
  [FeatureId.Rank]: { icon: 'trophy', name: '排行' },
  [FeatureId.Chat]: { icon: 'speech-balloon', tileColor: 'blue' },
  [FeatureId.PushGift]: { icon: 'alarm-clock', tileColor: 'red', name: '限时' },
  [FeatureId.GemGoblet]: { icon: 'GOBLET', tileColor: 'blue', name: '圣杯' },
  [FeatureId.ChatInput]: { icon: 'speech-balloon', tileColor: 'blue' },
  [FeatureId.Campaign]: { icon: 'world-map' },
  [FeatureId.ChallengeAbyss]: { icon: 'volcano', tileColor: 'violet', name: '深渊' },
  [FeatureId.Medal]: { icon: 'military-medal' },
  [FeatureId.Hero]: { icon: 'fox', name: '阵容' },
  [FeatureId.Handbook]: { icon: 'notebook-with-decorative-cover', tileColor: 'blue', name: '图鉴' },
  [FeatureId.PrivilegeCard]: { icon: 'identification-card', tileColor: 'violet' },
  [FeatureId.DailyShare]: { icon: 'rocket', tileColor: 'blue', name: '分享' },
  [FeatureId.Fashion]: { icon: 'kimono', tileColor: 'red' },
  [FeatureId.Tactics]: { icon: 'chess-pawn', tileColor: 'blue' },
  [FeatureId.Attendant]: { icon: 'beer-mug', name: '客人' },
  [FeatureId.Bartender]: { icon: 'beer-mug', name: '客人' },
  [FeatureId.FashionRoot]: { icon: 'kimono', tileColor: 'red' },
  [FeatureId.FashionBuy]: { icon: 'dress', tileColor: 'violet', name: '特卖' },
  [FeatureId.EntryReward]: { icon: 'wrapped-gift', name: '奖励', nameSize: SHORTCUT_NAME_SIZE },
  [FeatureId.MonthCard]: { icon: 'identification-card', tileColor: 'blue' },
  [FeatureId.Chapter]: { icon: 'CHEST', tileColor: 'violet' },
  [FeatureId.Friend]: { icon: 'handshake', tileColor: 'green' },
  [FeatureId.LotteryTreasure]: { icon: 'key', tileColor: 'violet', name: '密室' },
};

export const hasFeatureIcon = (id: number): boolean => id in FEATURE_ICONS;

/** Draws the icon without its tile, centred on the origin. */
function drawIcon({ icon, days }: FeatureIcon, size: number): string {
  if (icon === 'CHEST') return transform(chest('royal'), { scale: size / 58 });
  if (icon === 'GOBLET') return transform(goblet(size * 0.84), { y: size * 0.08 });
  if (!days) return emoji(icon, size);
  const label = outlinedText(String(days), { size: size * 0.5, outlineWidth: 6 });
  return emoji(icon, size, { recolor: { hue: HUE_BY_DAYS[days] } }) + transform(label, { y: size * 0.2 });
}

/** Returns the icon and short name of a feature, for tabs. */
export function featureLabel(id: number, size: number): { icon: string; name: string } {
  const featureIcon = FEATURE_ICONS[id];
  return {
    icon: drawIcon(featureIcon, size),
    name: featureIcon.name ?? moduleOpenSetting.find((row) => row.id === id)!.name,
  };
}

/** Draws the icon on its tile, with the name over the lower edge. */
export function featureTile(featureIcon: FeatureIcon, name = ''): string {
  const { tileColor = 'cream', nameSize = name.length > 3 ? 18 : 21 } = featureIcon;
  const [light, dark] = TILE_COLORS[tileColor];
  // Large names would be clipped at the bottom edge.
  const nameY = Math.min(62, 73 - nameSize / 2);
  return draw((defs) => {
    const shadow = `<rect x="9" y="5" width="58" height="58" rx="19" fill="${SHADOW_COLOR}" opacity=".35"/>`;
    const outline = `<rect x="9" y="1" width="58" height="58" rx="19" fill="${OUTLINE_COLOR}" />`;
    const edge = '<rect x="12" y="4" width="52" height="52" rx="16" fill="#ffffff" />';
    const surface = `<rect x="12" y="6.5" width="52" height="49.5" rx="15" fill="${defs.gradient(light, dark, { end: [0.4, 1] })}" />`;
    return `
    ${shadow}${outline}
    ${edge}${surface}
    ${transform(drawIcon(featureIcon, 46), { x: 38, y: 28 })}
    ${name && transform(outlinedText(name, { size: nameSize, outlineWidth: 5.4 }), { x: 38, y: nameY })}`;
  });
}

/** Features without an icon never have a button. */
export default moduleOpenSetting.flatMap(({ id, name }): SvgImage[] => {
  const featureIcon = FEATURE_ICONS[id];
  if (!featureIcon) return [];
  return [
    // "funicon" stands for function icon.
    svgImage(76, 76, featureTile(featureIcon, featureIcon.name ?? name), { file: `img/funicon/${id}.png` }),
    // Larger version without the name, for screens that show it next to the button.
    svgImage(66, 66, featureTile(featureIcon), {
      topLeft: [5, -1],
      file: `img/module/${id}.png`,
      pixelRatio: 4,
    }),
  ];
});
