// Explanations of features, tips, and settings of the chat.

import { careerNames, counterCycle, getWeakerCareer } from '../../src/data/careers';
import { FeatureId } from '../../src/data/features';
import { heroCard } from '../../src/data/items';
import type {
  BroadcastRow,
  ChatChannelRow,
  EmojiRow,
  HelpTextRow,
  RecommendedTeamRow,
  StrategyTipRow,
  StrategyTipSettingsRow,
} from '../../src/data/rows';
import type { AdviceIcon } from '../art/files/strategy';
import { heroOf } from '../world/heroes';
import { unlockLevelOf } from './modules';

/** Which career counters which one. */
const careerCounters = counterCycle.map(
  (career) => `${careerNames[career]}克${careerNames[getWeakerCareer(career)]}`,
);
const EXPLANATIONS: Record<number, string[]> = {
  [FeatureId.Challenge]: [
    '打破暗影巢穴，或在进度100%后清空战场，就能获胜；爪爪大屋倒下，或时间用尽，则会失败。',
    '每隔一段时间可以从三张卡牌中选择一张：先让英雄上阵，再为他们挑选合适的本领。',
    '上阵的英雄会不断派出分身冲锋。拖动英雄卡牌，可以交换他们的位置。',
    '战术由你来释放：带准星的拖到战场上，带手指的点一下就行。每用一次，熟练度加1。',
    `职业相克：${careerCounters.join('，')}。`,
    '获胜得一颗星；大屋至少剩一半生命得两颗，生命全满得三颗。',
  ],
  [FeatureId.MineCave]: [
    '用矿镐挖开泥土和石头，石头需要挖两下。',
    '炸弹和钻机要放在挖空的格子里：炸弹会炸开两格以内的所有格子，钻机会打通一整列。',
    '挖得越深，矿石越多；发现宝箱别忘了打开。',
    '矿镐会随时间慢慢恢复。',
  ],
  [FeatureId.MedalRoot]: [
    '完成勋章任务即可晋升。',
    '每一枚勋章都会永久提高兵营的攻击和生命，还有每日奖励可以领取。',
  ],
  [FeatureId.Activity]: ['各种礼包会按时更新，免费的别忘了拿。'],
  [FeatureId.GiftDaily]: ['每日礼包在每天零点更新。'],
  [FeatureId.GiftWeekly]: ['每周礼包在每周一零点更新。'],
  [FeatureId.GiftMonthly]: ['每月礼包在每月1日零点更新。'],
  [FeatureId.GiftRecharge]: ['累计充值达到要求即可领取奖励，每档奖励可领取一次。'],
  [FeatureId.Lottery]: [
    '每招募10次，至少获得一名史诗英雄；每招募50次，至少获得一名传说英雄。',
    '重复获得的英雄会变成碎片，用于升星。',
  ],
  [FeatureId.ChallengeAbyss]: [
    '挑战深渊之塔需要门票，每层先选出五名英雄，再挑选强化卡牌。',
    '每次挑战可以一直向上，直到失败为止。',
    '越往上，怪物学会的本领越多。',
  ],
  [FeatureId.Attendant]: [
    '请酒馆的客人吃喜欢的食物，可以增加好感。',
    '好感越高，客人带来的加成越多；好感满级后，还会留下来帮忙。',
  ],
  [FeatureId.LotteryTreasure]: [
    '用寻宝钥匙打开密室，获得带有随机效果的宝石。',
    '三颗种类和品质都相同的宝石，可以合成一颗更高品质的宝石。',
  ],
};
export const explain: HelpTextRow[] = Object.entries(EXPLANATIONS).map(([id, lines]) => ({
  id: Number(id),
  textContent: lines.map((line, i) => (lines.length > 1 ? `${i + 1}. ${line}` : line)).join('\n'),
}));

const defineTip = (
  icon: AdviceIcon,
  screen: Parameters<typeof unlockLevelOf>[0],
  text: string,
): StrategyTipRow => ({
  icon,
  bg: `bg_${icon}`,
  jump: String(FeatureId[screen]),
  limit: `1:${unlockLevelOf(screen)}`,
  dec: text,
});
/** Minimum time between two tips, in seconds. */
export const strongConstantSetting: StrategyTipSettingsRow[] = [{ time: 300 }];
/**
 * Tips after a lost battle. The most effective one comes first, then what helps immediately, then other ways to get
 * stronger.
 */
export const strongMethod: StrategyTipRow[] = [
  defineTip('camp', 'Castle', '升级兵营，对应职业的英雄都会变强'),
  defineTip('sweep', 'LevelSweep', '扫荡打过的关卡，能拿到很多训练手册'),
  defineTip('tactic', 'Tactics', '战术冷却好就用，往敌人最挤的地方放'),
  defineTip('career', 'LevelInfo', '敌人的职业写在关卡信息里，换上克制他们的英雄'),
  defineTip('star', 'HeroRoot', '新伙伴都上阵了吗？碎片攒够了，还能给英雄升星'),
  defineTip('recruit', 'Lottery', '去酒馆招募新的伙伴'),
  defineTip('equip', 'RoleEquip', '换上好装备，再强化一下'),
  defineTip('research', 'FurnaceBattle', '研究军事科技，全军受益'),
  defineTip('gem', 'RoleGem', '给装备镶嵌宝石'),
];

/** Recommended team. */
interface LineUp {
  title: string;
  strategy: string;
  content: string;
  heroes: [id: number, reason: string][];
  /** Positions in `heroes` of the most important ones, from 1. */
  coreHeroSlots: number[];
}
const LINE_UPS: LineUp[] = [
  {
    title: '新手守家队',
    strategy: '前排扎实，后排稳定',
    content: '剑士和枪兵顶在前面，弓兵在后面慢慢清怪，适合刚来到王国的你。',
    heroes: [
      [102, '两道剑光，清理小怪'],
      [201, '长枪挡住冲锋'],
      [302, '躲在后排放冷箭'],
      [401, '溜到后排偷袭'],
      [501, '给同伴帮点小忙'],
    ],
    coreHeroSlots: [1, 3],
  },
  {
    title: '月下突袭队',
    strategy: '进攻迅猛，速战速决',
    content: '骑兵冲开口子，银狼紧跟其后，趁敌人还没站稳就拆掉巢穴。',
    heroes: [
      [104, '旋身一斩，冲破重围'],
      [403, '带头冲锋'],
      [402, '忠诚的先锋'],
      [304, '月下连射'],
      [503, '点燃成群的敌人'],
    ],
    coreHeroSlots: [1, 2],
  },
  {
    title: '霜雪铁壁队',
    strategy: '减速控制，越打越稳',
    content: '用寒气拖慢敌人，再由铁壁猫卫守住大门，适合对付首领。',
    heroes: [
      [105, '盾在人在'],
      [204, '枪尖带着寒气'],
      [305, '寒羽封路'],
      [504, '治疗与祝福'],
      [505, '冰封全场'],
    ],
    coreHeroSlots: [1, 5],
  },
];
export const method: RecommendedTeamRow[] = LINE_UPS.map(
  ({ title, strategy, content, heroes, coreHeroSlots }) => ({
    title,
    lineupTrait: strategy,
    lineupContent: content,
    lineupHero: heroes.map(([id]) => heroCard(heroOf(id).id)).join('#'),
    heroDes: heroes.map(([, reason]) => reason).join('#'),
    coreHeroFlag: coreHeroSlots.join('#'),
  }),
);

/**
 * Channels: server, all servers, private, system. `cd` is the delay between messages in seconds, `conditions` the
 * level that unlocks the channel.
 */
export const chatSetting: ChatChannelRow[] = [
  { cd: 10, conditions: '1:11' },
  { cd: 10, conditions: '1:20' },
  { cd: 3, conditions: '1:1' },
  { cd: 3, conditions: '1:1' },
];
const EMOJI_COUNT = 24;
/** Frame rate of emojis that aren't animated. */
const NO_ANIMATION = -1;
/** Frames per second of animated emojis. */
const FRAME_RATES: Record<number, number> = { 2: 14, 7: 18, 8: 18, 13: 10, 16: 14, 17: 12 };
export const chatEmotionsSetting: EmojiRow[] = Array.from({ length: EMOJI_COUNT }, (_, i) => ({
  id: i + 1,
  emotionsRes: String(i + 1),
  frameRate: FRAME_RATES[i + 1] ?? NO_ANIMATION,
  isUnlock: 0,
  type: 1,
}));

/** Value of `type` for messages that scroll over the screen. */
const SCROLLING_TEXT = '1';
export const broadcastSetting: BroadcastRow[] = [
  '恭喜{name}招募到传说英雄{hero}！',
  '{name}打赢了第{level}关，暗影军团又退了一步！',
  '{name}登上了深渊之塔第{floor}层！',
  '{name}获得了{medal}，全村都在庆祝！',
  '{name}在矿洞深处挖出了黄金宝箱！',
].map((text, i) => ({ id: i + 1, text, type: SCROLLING_TEXT }));
