// Buttons of all features by module ID: a tile with icon and name.

import type { Picture } from '#screen/elements';
import { ModuleId } from '../../../src/data/features';
import { SHADOW, svgRect } from '../../kit/shapes';
import { moduleOpenSetting } from '../../tables/modules';
import { emoji } from '../icons';
import { lettering } from '../lettering';
import { draw, INK, picture, place } from '../svg';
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
  /** Emoji name, or `CHEST` or `GOBLET` for our own drawings. */
  icon: string;
  /** Number of days, written on the icon. */
  days?: keyof typeof HUE_BY_DAYS;
  /** Colour of the background. */
  tile?: keyof typeof TILE_COLORS;
  /** Short name for the button, if the name in the table is too long. */
  name?: string;
}

const FEATURE_ICONS: Record<number, FeatureIcon> = {
  [ModuleId.HeroRoot]: { icon: 'fox' },
  [ModuleId.HeroTactics]: { icon: 'chess-pawn', tile: 'blue' },
  [ModuleId.Castle]: { icon: 'castle', tile: 'blue' },
  [ModuleId.CastleHouse]: { icon: 'house', tile: 'green', name: '大屋' },
  [ModuleId.SwordCamp]: { icon: 'crossed-swords', tile: 'red' },
  [ModuleId.SpearCamp]: { icon: 'trident-emblem', tile: 'blue' },
  [ModuleId.BowCamp]: { icon: 'bow-and-arrow', tile: 'green' },
  [ModuleId.RiderCamp]: { icon: 'horse-face' },
  [ModuleId.MageCamp]: { icon: 'crystal-ball', tile: 'violet' },
  [ModuleId.RoleRoot]: { icon: 'shield', tile: 'blue' },
  [ModuleId.Equip]: { icon: 'shield', tile: 'blue' },
  [ModuleId.RoleEquip]: { icon: 'shield', tile: 'blue' },
  [ModuleId.RoleGem]: { icon: 'gem-stone', tile: 'violet' },
  [ModuleId.Shop]: { icon: 'shopping-bags', tile: 'blue' },
  [ModuleId.Adventure]: { icon: 'world-map', tile: 'green' },
  [ModuleId.MineCave]: { icon: 'pick', tile: 'violet' },
  [ModuleId.Smithing]: { icon: 'alembic', tile: 'green' },
  [ModuleId.TreasureBay]: { icon: 'desert-island', tile: 'blue', name: '海湾' },
  [ModuleId.DarkTide]: { icon: 'ghost', tile: 'violet', name: '秘境' },
  [ModuleId.WhisperingForest]: { icon: 'evergreen-tree', tile: 'green', name: '森林' },
  [ModuleId.LumberYard]: { icon: 'wood', tile: 'green' },
  [ModuleId.MedalRoot]: { icon: 'military-medal', name: '勋章' },
  [ModuleId.Activity]: { icon: 'wrapped-gift', tile: 'red' },
  [ModuleId.GiftDaily]: { icon: 'wrapped-gift', days: 1, tile: 'green', name: '日礼包' },
  [ModuleId.GiftWeekly]: { icon: 'wrapped-gift', days: 7, tile: 'blue', name: '周礼包' },
  [ModuleId.GiftMonthly]: { icon: 'wrapped-gift', days: 30, tile: 'violet', name: '月礼包' },
  [ModuleId.GiftRecharge]: { icon: 'money-bag', tile: 'red', name: '累充' },
  [ModuleId.Summon]: { icon: 'crystal-ball', tile: 'violet', name: '招募' },
  [ModuleId.Permits]: { icon: 'label', tile: 'green' },
  [ModuleId.PhysicalPermits]: { icon: 'high-voltage', tile: 'green', name: '通行证' },
  [ModuleId.Challenge]: { icon: 'crossed-swords', tile: 'red' },
  [ModuleId.HeroResonance]: { icon: 'dizzy', tile: 'violet', name: '共鸣' },
  [ModuleId.Lottery]: { icon: 'crystal-ball', tile: 'violet', name: '招募' },
  [ModuleId.LevelInfo]: { icon: 'information', tile: 'blue', name: '关卡' },
  [ModuleId.LevelSweep]: { icon: 'fast-forward-button', tile: 'blue' },
  [ModuleId.Task]: { icon: 'scroll' },
  [ModuleId.FurnaceBattle]: { icon: 'crossed-swords', tile: 'red', name: '军事' },
  [ModuleId.FurnaceEco]: { icon: 'hammer-and-pick', name: '内政' },
  [ModuleId.Mail]: { icon: 'envelope-with-arrow', tile: 'blue' },
  [ModuleId.SignIn]: { icon: 'spiral-calendar', name: '签到' },
  [ModuleId.WeeklyTarget]: { icon: 'bullseye', tile: 'red', name: '目标' },
  [ModuleId.FirstPay]: { icon: 'money-bag', tile: 'red', name: '豪礼' },
  [ModuleId.ChapterReward]: { icon: 'CHEST', tile: 'violet', name: '章节' },
  [ModuleId.SoldierStore]: { icon: 'camping', tile: 'green', name: '佣兵' },
  [ModuleId.LevelGift]: { icon: 'party-popper', tile: 'green', name: '庆功' },
  [ModuleId.Rank]: { icon: 'trophy', name: '排行' },
  [ModuleId.Chat]: { icon: 'speech-balloon', tile: 'blue' },
  [ModuleId.PushGift]: { icon: 'alarm-clock', tile: 'red', name: '限时' },
  [ModuleId.GemGoblet]: { icon: 'GOBLET', tile: 'blue', name: '圣杯' },
  [ModuleId.ChatSpeak]: { icon: 'speech-balloon', tile: 'blue' },
  [ModuleId.Campaign]: { icon: 'world-map' },
  [ModuleId.ChallengeAbyss]: { icon: 'volcano', tile: 'violet', name: '深渊' },
  [ModuleId.Medal]: { icon: 'military-medal' },
  [ModuleId.Hero]: { icon: 'fox', name: '阵容' },
  [ModuleId.Handbook]: { icon: 'notebook-with-decorative-cover', tile: 'blue', name: '图鉴' },
  [ModuleId.PrivilegeCard]: { icon: 'identification-card', tile: 'violet' },
  [ModuleId.DailyShare]: { icon: 'rocket', tile: 'blue', name: '分享' },
  [ModuleId.Fashion]: { icon: 'kimono', tile: 'red' },
  [ModuleId.Tactics]: { icon: 'chess-pawn', tile: 'blue' },
  [ModuleId.Attendant]: { icon: 'beer-mug', name: '客人' },
  [ModuleId.Bartender]: { icon: 'beer-mug', name: '客人' },
  [ModuleId.FashionRoot]: { icon: 'kimono', tile: 'red' },
  [ModuleId.FashionBuy]: { icon: 'dress', tile: 'violet', name: '特卖' },
  [ModuleId.EntryReward]: { icon: 'wrapped-gift', name: '奖励' },
  [ModuleId.MonthCard]: { icon: 'identification-card', tile: 'blue' },
  [ModuleId.Chapter]: { icon: 'CHEST', tile: 'violet' },
  [ModuleId.Friend]: { icon: 'handshake', tile: 'green' },
  [ModuleId.LotteryTreasure]: { icon: 'key', tile: 'violet', name: '密室' },
};

export const hasFeatureIcon = (id: number): boolean => id in FEATURE_ICONS;

/** Draws the icon without its tile, centred on the origin. */
function drawIcon({ icon, days }: FeatureIcon, size: number): string {
  if (icon === 'CHEST') return place(chest('royal'), { scale: size / 58 });
  if (icon === 'GOBLET') return place(goblet(size * 0.84), { y: size * 0.08 });
  if (!days) return emoji(icon, size);
  const label = lettering(String(days), { size: size * 0.5, outlineWidth: 6 });
  return emoji(icon, size, { recolor: { hue: HUE_BY_DAYS[days] } }) + place(label, { y: size * 0.2 });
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
  const [light, dark] = TILE_COLORS[featureIcon.tile ?? 'cream'];
  return draw(
    (defs) => `
    ${svgRect(9, 5, 58, 58, 19, SHADOW, 'opacity=".35"')}${svgRect(9, 1, 58, 58, 19, INK)}
    ${svgRect(12, 4, 52, 52, 16, '#ffffff')}${svgRect(12, 6.5, 52, 49.5, 15, defs.gradient(light, dark, { towards: [0.4, 1] }))}
    ${place(drawIcon(featureIcon, 46), { x: 38, y: 28 })}
    ${name && place(lettering(name, { size: name.length > 3 ? 18 : 21, outlineWidth: 5.4 }), { x: 38, y: 62 })}`,
  );
}

/** Features without an icon never have a button. */
export default moduleOpenSetting.flatMap(({ id, name }): Picture[] => {
  const featureIcon = FEATURE_ICONS[id];
  if (!featureIcon) return [];
  return [
    picture(76, 76, featureTile(featureIcon, featureIcon.name ?? name), { file: `img/funicon/${id}.png` }),
    // Larger version without the name, for screens that show it next to the button.
    picture(66, 66, featureTile(featureIcon), { topLeft: [5, -1], file: `img/module/${id}.png`, density: 4 }),
  ];
});
