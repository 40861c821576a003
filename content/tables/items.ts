// Everything that players can own, except heroes and tactics. `icon` is a name from the icon library.

import { buildingNames, careers } from '../../src/data/careers';
import { EconomyEffect } from '../../src/data/economyEffects';
import { FeatureId } from '../../src/data/features';
import {
  Chest,
  Currency,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  profilePictureOf,
  TRAINING_BOOK_OFFSET,
} from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { formatFrameCondition, frameConditions } from '../../src/data/profileFrames';
import { Attr } from '../../src/data/props';
import type {
  BasicItemRow,
  BuffItemRow,
  ChestRow,
  CurrencyRow,
  FashionItemRow,
  FashionRow,
  ProfileFrameRow,
  ProfilePictureRow,
} from '../../src/data/rows';
import { heroes } from '../world/heroes';

const joinIds = (...screens: FeatureId[]): string => screens.join('#');

export const basicCurrency: CurrencyRow[] = [
  {
    access: joinIds(FeatureId.Challenge, FeatureId.Shop, FeatureId.Task),
    id: Currency.gold,
    name: '金币',
    quality: 3,
    icon: 'coin',
    des: '王国通用的金币，训练、升星、建造都要用。',
  },
  {
    access: joinIds(FeatureId.Shop, FeatureId.Task),
    id: Currency.diamonds,
    name: '钻石',
    quality: 5,
    icon: 'gem-stone',
    des: '闪闪发亮，人见人爱，能换到几乎一切。',
  },
];

/**
 * Screens that open without a payment. For items of the tower it is the campaign page, because the tower requires a
 * ticket.
 */
const SOURCE_SCREENS_BY_ITEM: Record<number, FeatureId[]> = {
  [Item.recruitTicket]: [FeatureId.Shop, FeatureId.Task],
  [Item.wood]: [FeatureId.Adventure, FeatureId.Shop],
  [Item.sunIron]: [FeatureId.Adventure, FeatureId.MineCave, FeatureId.Shop],
  [Item.moonSilver]: [FeatureId.MineCave, FeatureId.Adventure, FeatureId.Shop],
  [Item.bomb]: [FeatureId.Task],
  [Item.towerTicket]: [FeatureId.Task, FeatureId.Shop],
  [Item.forgeStone]: [FeatureId.Campaign, FeatureId.Task, FeatureId.Shop],
  [Item.forgeOil]: [FeatureId.Campaign, FeatureId.Shop],
  [Item.gemDust]: [FeatureId.Campaign],
  [Item.fish]: [FeatureId.Challenge],
  [Item.honey]: [FeatureId.Task],
  [Item.cake]: [FeatureId.Shop],
  [Item.treasureTicket]: [FeatureId.SignIn, FeatureId.Shop],
};
/** True for training books and house blueprints. */
const isUpgradeMaterial = (id: number): boolean => id > TRAINING_BOOK_OFFSET && id <= Item.houseBlueprint;

const getSourceScreens = (id: number): FeatureId[] =>
  isUpgradeMaterial(id) ? [FeatureId.Challenge, FeatureId.Shop] : (SOURCE_SCREENS_BY_ITEM[id] ?? []);

const defineItem = (id: number, quality: number, icon: string, name: string, des: string): BasicItemRow => ({
  access: joinIds(...getSourceScreens(id)),
  id,
  name,
  quality,
  icon,
  des,
});

export const basicItems: BasicItemRow[] = [
  defineItem(Item.recruitTicket, 5, 'admission-tickets', '招募令', '盖着狮王爪印的令牌，可在酒馆招募英雄。'),
  defineItem(Item.wood, 2, 'wood', '木材', '伐木场送来的好木头，用来扩建冒险据点。'),
  defineItem(Item.sunIron, 3, 'sun', '日曜铁', '晒足了太阳的铁矿，研究内政科技的材料。'),
  defineItem(Item.moonSilver, 4, 'crescent-moon', '月华银', '只在夜里发光的银矿，研究军事科技的材料。'),
  defineItem(Item.sparePickaxe, 2, 'hammer-and-pick', '备用矿镐', '口袋里的小矿镐，普通矿镐用完后使用。'),
  defineItem(Item.pickaxe, 2, 'pick', '矿镐', '挖开矿洞里的泥土和石头，会随时间恢复。'),
  defineItem(Item.bomb, 3, 'bomb', '炸弹', '轰的一声，炸开周围一大片。'),
  defineItem(Item.drill, 4, 'drill', '钻机', '一路向下，钻通整列矿层。'),
  defineItem(Item.towerTicket, 4, 'ticket', '深渊门票', '挑战深渊之塔的凭证，每天都会送来。'),
  defineItem(Item.stamina, 3, 'high-voltage', '体力', '出征需要体力，会随时间恢复。'),
  defineItem(Item.researchSpeedUp, 3, 'stopwatch', '加速沙漏', '让一项研究提前5分钟完成。'),
  defineItem(Item.forgeStone, 3, 'rock', '强化石', '强化装备的基础材料。'),
  defineItem(Item.forgeOil, 4, 'flask', '淬火油', '强化装备时少不了它。'),
  defineItem(Item.gemDust, 4, 'sparkles', '星尘', '宝石碎成的粉末，可以洗炼宝石的效果。'),
  { ...defineItem(Item.fish, 2, 'fish', '小鱼干', '酒馆客人都爱吃的零食，增加10点好感。'), parameter: 10 },
  { ...defineItem(Item.honey, 3, 'honey-pot', '蜂蜜罐', '甜到心里，增加50点好感。'), parameter: 50 },
  {
    ...defineItem(Item.cake, 4, 'birthday-cake', '庆典蛋糕', '谁能拒绝蛋糕呢？增加200点好感。'),
    parameter: 200,
  },
  // Training books, named after the camp that they upgrade.
  ...(
    [
      ['crossed-swords', '剑士手册'],
      ['trident-emblem', '枪兵手册'],
      ['bow-and-arrow', '弓兵手册'],
      ['horse-face', '骑兵手册'],
      ['crystal-ball', '法师手册'],
    ] as const
  ).map(([icon, name], i) => ({
    ...defineItem(
      TRAINING_BOOK_OFFSET + 1 + i,
      3,
      icon,
      name,
      `写满心得的小册子，用来提升${buildingNames[1 + i]}的等级。`,
    ),
    parameter: i + 1,
  })),
  defineItem(Item.houseBlueprint, 3, 'scroll', '大屋图纸', '老木匠画的图纸，用来扩建爪爪大屋。'),
  defineItem(Item.treasureTicket, 5, 'old-key', '寻宝钥匙', '打开宝石密室的钥匙。'),
];

type WeightedReward = [weight: number, reward: string];
/** Formats the content of a chest. Every draw picks one entry by weight. */
const weightedDraws = (...entries: WeightedReward[]): string =>
  entries.map(([weight, reward]) => `${weight}|${reward}`).join('#');
/** Returns equipment or gems for all slots. `weights` are by quality, from 1. The IDs are slot × 10 + quality. */
const rewardsForAllSlots = (materialType: number, weights: number[]): WeightedReward[] =>
  [1, 2, 3, 4, 5, 6].flatMap((slot) =>
    weights.map((weight, i): WeightedReward => [weight, `${materialType}:${slot * 10 + i + 1}:1`]),
  );

export const randomItems: ChestRow[] = [
  {
    id: Chest.wood,
    name: '木宝箱',
    quality: 2,
    icon: 'package',
    des: '打开后获得金币或训练手册。',
    drawCount: 1,
    contents: weightedDraws(
      [40, gold(500)],
      [20, gold(1000)],
      ...careers.map((career): WeightedReward => [8, item(TRAINING_BOOK_OFFSET + career, 10)]),
    ),
  },
  {
    id: Chest.silver,
    name: '白银宝箱',
    quality: 3,
    icon: 'toolbox',
    des: '打开后获得2份奖励，可能有招募令。',
    drawCount: 2,
    contents: weightedDraws(
      [40, gold(2000)],
      [20, item(Item.sunIron, 20)],
      [15, item(Item.forgeStone, 10)],
      [10, item(Item.honey, 2)],
      [10, diamonds(20)],
      [5, item(Item.recruitTicket)],
    ),
  },
  {
    id: Chest.gold,
    name: '黄金宝箱',
    quality: 5,
    icon: 'wrapped-gift',
    des: '打开后获得3份奖励，有机会获得传说英雄。',
    drawCount: 3,
    contents: weightedDraws(
      [30, gold(8000)],
      [20, diamonds(50)],
      [18, item(Item.recruitTicket, 2)],
      [14, item(Item.treasureTicket)],
      [12, item(Item.moonSilver, 20)],
      ...heroes.filter(({ quality }) => quality === 5).map(({ id }): WeightedReward => [1, heroCard(id)]),
    ),
  },
  {
    id: Chest.equip,
    name: '装备箱',
    quality: 4,
    icon: 'shield',
    des: '打开后获得一件随机装备。',
    drawCount: 1,
    contents: weightedDraws(...rewardsForAllSlots(MaterialType.EQUIP, [480, 290, 150, 60, 16, 3, 1])),
  },
  {
    id: Chest.gem,
    name: '宝石袋',
    quality: 4,
    icon: 'clutch-bag',
    des: '打开后获得一颗随机宝石。',
    drawCount: 1,
    contents: weightedDraws(...rewardsForAllSlots(MaterialType.GEM, [70, 22, 8])),
  },
  {
    id: Chest.training,
    name: '训练礼盒',
    quality: 3,
    icon: 'books',
    des: '打开后获得40份训练手册或大屋图纸。',
    drawCount: 2,
    contents: weightedDraws(
      ...careers.map((career): WeightedReward => [1, item(TRAINING_BOOK_OFFSET + career, 20)]),
      [1, item(Item.houseBlueprint, 20)],
    ),
  },
  {
    id: Chest.treasureBay,
    name: '海湾宝匣',
    quality: 4,
    icon: 'anchor',
    des: '海浪推上沙滩的匣子，里面可能有招募令。',
    drawCount: 1,
    contents: weightedDraws(
      [45, gold(3000)],
      [20, diamonds(15)],
      [20, item(Item.forgeStone, 12)],
      [5, item(Item.cake)],
      [10, item(Item.recruitTicket)],
    ),
  },
  {
    id: Chest.darkTide,
    name: '暗潮宝匣',
    quality: 4,
    icon: 'spiral-shell',
    des: '暗潮里捞起的匣子，带着淡淡月光。',
    drawCount: 1,
    contents: weightedDraws(
      [45, item(Item.moonSilver, 10)],
      [25, item(Item.gemDust, 10)],
      [20, item(Item.forgeOil, 8)],
      [10, item(Item.treasureTicket)],
    ),
  },
];

const defineProfilePicture = (
  id: number,
  quality: number,
  name: string,
  obtainedBy: string,
): ProfilePictureRow => ({
  id,
  name,
  quality,
  access: obtainedBy,
  icon: String(id),
  des: `${name}的头像。`,
});
/** The first profile picture is free. The others come with their heroes. */
export const headItems: ProfilePictureRow[] = [
  defineProfilePicture(101, 1, '小狮王', '初始拥有'),
  ...heroes
    .filter(({ quality }) => quality >= 4)
    .map(({ id, name, quality }) =>
      defineProfilePicture(profilePictureOf(id), quality, name, `获得英雄「${name}」`),
    ),
];

function describeFrameCondition(frame: number): string {
  if (!frameConditions[frame])
    throw new Error(
      `frame ${frame} needs a condition in src/data/profileFrames.ts, or a text that describes how to get it`,
    );
  return formatFrameCondition(frameConditions[frame]);
}
interface ProfileFrame {
  id: number;
  quality: number;
  name: string;
  /** How to get the frame, if it has no condition in src/data/profileFrames.ts. */
  obtainedBy?: string;
}
const profileFrames: ProfileFrame[] = [
  { id: 101, quality: 1, name: '木头框', obtainedBy: '初始拥有' },
  { id: 201, quality: 1, name: '爪印框', obtainedBy: '初始拥有' },
  { id: 202, quality: 3, name: '橡叶框' },
  { id: 203, quality: 4, name: '白银战框' },
  { id: 204, quality: 5, name: '黄金王冠框' },
  { id: 205, quality: 6, name: '深渊征服者' },
  { id: 206, quality: 6, name: '月度骑士', obtainedBy: '购买月卡' },
];
export const headFrameItems: ProfileFrameRow[] = profileFrames.map(({ id, quality, name, obtainedBy }) => ({
  id,
  name,
  quality,
  access: obtainedBy ?? describeFrameCondition(id),
  icon: String(id),
  des: `${name}，戴在头像外面。`,
}));

// Economy effects are in basis points, which are hundredths of a percent.
const MEAL_BONUS_PERCENT = 20;
const BLESSING_BONUS_PERCENT = 10;
export const buffItems: BuffItemRow[] = [
  {
    id: 2,
    name: '大胃王餐',
    quality: 3,
    icon: 'pot-of-food',
    addEconomyValue: `${EconomyEffect.sweepReward}:${MEAL_BONUS_PERCENT * 100}`,
    des: `一天内扫荡奖励提高${MEAL_BONUS_PERCENT}%。`,
  },
  {
    id: 3,
    name: '好友祝福',
    quality: 2,
    icon: 'four-leaf-clover',
    addEconomyValue: `${EconomyEffect.dispatchSpeed}:${BLESSING_BONUS_PERCENT * 100}`,
    des: `一天内英雄出兵速度提高${BLESSING_BONUS_PERCENT}%。`,
  },
];

interface Costume {
  id: number;
  quality: number;
  name: string;
  avatar: string;
  /** Permanent bonus for all heroes, as "attribute:basis points". */
  bonus: string;
  des: string;
  skill: number;
}
const COSTUMES: Costume[] = [
  {
    id: 1,
    quality: 3,
    name: '狮王常服',
    avatar: 'lion',
    bonus: '',
    des: '国王最舒服的一件衣服。',
    skill: 9001,
  },
  {
    id: 2,
    quality: 4,
    name: '银狼披风',
    avatar: 'wolf',
    bonus: `${Attr.atkPercent}:300#${Attr.hpPercent}:300`,
    des: '全体英雄攻击、生命提高3%。',
    skill: 9002,
  },
  {
    id: 3,
    quality: 5,
    name: '霜原战甲',
    avatar: 'polar',
    bonus: `${Attr.atkPercent}:500#${Attr.hpPercent}:500`,
    des: '全体英雄攻击、生命提高5%。',
    skill: 9003,
  },
];
export const fashionSetting: FashionItemRow[] = COSTUMES.map(({ id, quality, name, des }) => ({
  id,
  quality,
  name,
  des,
  icon: String(id),
}));
export const fashionBasicSetting: FashionRow[] = COSTUMES.map(({ id, quality, avatar, bonus, skill }) => ({
  id,
  quality,
  avatar,
  collectedAttribute: bonus,
  skill: String(skill),
  // Fashions are only sold in packs, which have their own price.
  cost: '',
  nameArt: `fashion_${id}`,
  showIcon: String(id),
}));
