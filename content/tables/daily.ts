// Daily sign-in rewards and weekly targets.

import { FeatureId } from '../../src/data/features';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  stamina,
  trainingBooks,
} from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { WeeklyTargetKind } from '../../src/data/products';
import type {
  SignInRewardRow,
  TotalSignInRewardRow,
  WeeklyTargetRewardRow,
  WeeklyTargetRow,
} from '../../src/data/rows';

/** Main reward of each sign-in week. The last week repeats. */
const WEEK_REWARDS = [heroCard(103), heroCard(303), heroCard(204), chest(Chest.gold, 3)];
export const signUpSetting: SignInRewardRow[] = WEEK_REWARDS.flatMap((mainReward, i) =>
  [
    gold(2000 * (i + 1)),
    item(Item.recruitTicket, 2),
    stamina(40),
    diamonds(50),
    chest(Chest.training, 2 + i),
    item(Item.treasureTicket, 1 + i),
    concatRewards(mainReward, diamonds(100), item(Item.recruitTicket, 3)),
  ].map((reward, day) => ({ stage: i + 1, signUpDays: day + 1, reward })),
);
/** Additional rewards for the total number of sign-ins. */
export const addSignUpSetting: TotalSignInRewardRow[] = (
  [
    [3, concatRewards(diamonds(50), item(Item.recruitTicket, 2))],
    [7, concatRewards(diamonds(100), chest(Chest.silver, 3))],
    [14, concatRewards(diamonds(150), item(Item.recruitTicket, 5))],
    [21, concatRewards(diamonds(200), chest(Chest.gold, 2))],
    [30, concatRewards(heroCard(206), diamonds(300))],
  ] as const
).map(([addSignUpDays, reward], i) => ({ id: i + 1, stage: 1, addSignUpDays, reward }));

/** Weekly targets: recruit heroes, or dig ore. */
export const circulateWeekBasicSetting: WeeklyTargetRow[] = [
  {
    id: 1,
    type: WeeklyTargetKind.heroes,
    round: 3,
    // Points for each new hero, as "grade:points".
    heroPoints: '1:1#2:2#3:4#4:10#7:30#11:80#16:150',
    propPoints: '',
  },
  {
    id: 2,
    type: WeeklyTargetKind.mine,
    round: 3,
    heroPoints: '',
    propPoints: `${MaterialType.ITEM}:${Item.sunIron}:1#${MaterialType.ITEM}:${Item.moonSilver}:2`,
  },
];
/** Rewards by the points that they require. */
const WEEKLY_REWARDS: [requiredAmount: number, reward: string][] = [
  [20, gold(3000)],
  [50, item(Item.recruitTicket)],
  [100, diamonds(60)],
  [180, trainingBooks(6, 150)],
  [300, item(Item.recruitTicket, 3)],
  [450, diamonds(150)],
  [650, chest(Chest.gold, 2)],
];
/** What players do for points, and on which screen. */
const WEEKLY_ACTIVITIES: Record<number, { name: string; screen: FeatureId }> = {
  [WeeklyTargetKind.heroes]: { name: '招募英雄', screen: FeatureId.Lottery },
  [WeeklyTargetKind.mine]: { name: '挖矿', screen: FeatureId.MineCave },
};
export const circulateWeekRewardSetting: WeeklyTargetRewardRow[] = circulateWeekBasicSetting.flatMap(
  ({ id, type }) => {
    const { name, screen } = WEEKLY_ACTIVITIES[type];
    return WEEKLY_REWARDS.map(([requiredAmount, reward], i) => ({
      id: id * 100 + i + 1,
      actId: id,
      demand: requiredAmount,
      des: `${name}获得${requiredAmount}积分`,
      jumpId: screen,
      reward,
    }));
  },
);
