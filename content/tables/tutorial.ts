// Tutorial. During the first battle and its rewards, only the highlighted element accepts taps. Later steps end with
// any tap.

import { FeatureId } from '../../src/data/features';
import type { TutorialEvent, TutorialGroupRow, TutorialStepRow, TutorialStepType } from '../../src/data/rows';
import { MainTab, unlockLevelOf } from './modules';

// Values of `guideType`: what the step shows next to its target.
const SHOW_NOTHING = 0;
const SHOW_TEXT = 1;
const SHOW_FINGER = 2;
const SHOW_TEXT_AND_FINGER = 3;

/** Path to a UI element. `childindex` selects a list item by its index, or by the name of a visible child. */
type ElementPath = (string | { childindex: number | string })[];
interface Step {
  /** Screen of the step. Steps in battles have none. */
  screen?: FeatureId;
  target?: ElementPath;
  /** End of a drag gesture. */
  dragTarget?: ElementPath;
  text?: string;
  /** Position of the text, by default next to the target. */
  textPosition?: string;
  /** One of the `SHOW_…` values. By default, a text, and a finger if there is a target. */
  guideType?: number;
  /** Only the target accepts taps, and battles are paused. */
  isBlocking?: boolean;
  /** Event that ends the step instead of a tap. */
  endEvent?: TutorialEvent;
  /** Special behaviour, for example text that depends on the battle. Several steps can share it. */
  stepType?: TutorialStepType;
}
/** Steps that follow each other. */
interface Group {
  id: number;
  /** Campaign level after which the group starts: "1:level". */
  condition: string;
  steps: Step[];
}

/** Path to a button at the bottom edge of the lobby. */
const pathToMainTab = (index: number): ElementPath => ['comp_bottom', 'group_menu', { childindex: index }];

const GROUPS: Group[] = [
  {
    id: 101,
    condition: '',
    steps: [
      { screen: FeatureId.Lobby, guideType: SHOW_NOTHING, stepType: 'firstBattle' },
      {
        target: ['comp_roguelike', 'list_card', { childindex: 'img_suggest' }],
        text: '暗影军团来了！快选一位英雄上阵！',
        textPosition: 'top:300',
        isBlocking: true,
        stepType: 'pickCard',
      },
      {
        target: ['comp_cardList', 'list_card'],
        dragTarget: ['comp_cardList', 'list_card'],
        text: '把英雄拖到旁边，他就会换一条路冲锋。',
        isBlocking: true,
        stepType: 'swapHeroes',
      },
      { text: '英雄会不断派出分身，你只管排兵布阵。', isBlocking: true },
      { text: '看到上面的暗影巢穴了吗？打破它，我们就赢了！', isBlocking: true, stepType: 'enemyHouse' },
      { text: '身后是我们的家，千万守住！', isBlocking: true, stepType: 'ownHouse' },
    ],
  },
  {
    id: 102,
    condition: '1:1',
    steps: [
      {
        screen: FeatureId.Challenge,
        target: ['comp_award', 'btn_left'],
        text: '打得漂亮！宝箱在上一关等你，点这里回去打开。',
        isBlocking: true,
        stepType: 'previousLevel',
      },
      {
        screen: FeatureId.Challenge,
        target: ['comp_award', 'list_reward'],
        text: '星星越多，宝箱越多。快打开吧！',
        isBlocking: true,
        stepType: 'chest',
      },
      // Without this step, players would replay the same level.
      {
        screen: FeatureId.Challenge,
        target: ['comp_award', 'btn_right'],
        text: '新的关卡在等你，出发！',
        isBlocking: true,
        stepType: 'nextLevel',
      },
    ],
  },
  {
    id: 103,
    condition: '1:2',
    steps: [
      {
        screen: FeatureId.Lobby,
        target: pathToMainTab(MainTab.castle),
        text: '城堡开放了！升级兵营，同职业的英雄都会变强。',
        isBlocking: true,
        stepType: 'upgradeCamp',
      },
      {
        screen: FeatureId.Castle,
        target: ['list_castle'],
        text: '先从这座兵营开始吧！',
        isBlocking: true,
        stepType: 'selectCamp',
      },
      {
        screen: FeatureId.CastleUpgrade,
        target: ['btn_lv_up'],
        text: '材料够了，点这里升级！',
        isBlocking: true,
        stepType: 'upgradeCamp',
      },
      { screen: FeatureId.Challenge, target: ['btn_fight'], text: '准备好了就继续出征吧！' },
    ],
  },
  {
    id: 104,
    condition: '1:3',
    steps: [
      {
        screen: FeatureId.Lobby,
        target: ['comp_right_fun', 'comp_zhaomu'],
        text: '酒馆开门了，去请一位新伙伴吧！',
        isBlocking: true,
        stepType: 'recruit',
      },
      {
        screen: FeatureId.Lottery,
        target: ['btn_1'],
        text: '招募令在手，快请第一位伙伴来！',
        isBlocking: true,
        stepType: 'recruit',
      },
      {
        screen: FeatureId.Lobby,
        target: pathToMainTab(MainTab.heroes),
        text: '伙伴要在这里上阵才会出战。别让位置空着！',
      },
    ],
  },
  {
    id: 105,
    condition: `1:${unlockLevelOf('Adventure')}`,
    steps: [
      {
        screen: FeatureId.Lobby,
        target: pathToMainTab(MainTab.adventure),
        text: '去外面看看：冒险据点会在你休息时帮忙干活。',
      },
    ],
  },
  {
    id: 107,
    condition: `1:${unlockLevelOf('Tactics')}`,
    steps: [
      {
        screen: FeatureId.Lobby,
        target: pathToMainTab(MainTab.role),
        text: '可以学战术了！去角色那里看看。',
        isBlocking: true,
        stepType: 'firstTactic',
      },
      {
        screen: FeatureId.RoleRoot,
        target: ['list_tab', { childindex: 1 }],
        text: '战术都在这一页。',
        isBlocking: true,
        stepType: 'firstTactic',
      },
      {
        screen: FeatureId.Tactics,
        target: ['list_skill', { childindex: 'red' }],
        text: '有红点的，现在就能学！',
        isBlocking: true,
        stepType: 'firstTactic',
      },
      {
        screen: FeatureId.TacticsUpgrade,
        target: ['list2', { childindex: 0 }, 'btn_get'],
        text: '领取奖励，就学会了。它会跟着你上战场！',
        textPosition: 'top:180',
        isBlocking: true,
        stepType: 'firstTactic',
      },
      {
        text: '战术要拖到战场上释放，敌人越挤越划算！',
        guideType: SHOW_TEXT_AND_FINGER,
        isBlocking: true,
        endEvent: 'TACTIC_DRAGGED',
        stepType: 'tactic',
      },
    ],
  },
  {
    id: 106,
    condition: `1:${unlockLevelOf('Campaign')}`,
    steps: [
      {
        screen: FeatureId.Lobby,
        target: pathToMainTab(MainTab.adventure),
        text: '深渊之塔出现了。带上门票，看看你能爬多高！',
      },
      {
        screen: FeatureId.Adventure,
        target: ['comp_zz', 'btn_entry'],
        text: '从「战役」进去，就能看到深渊之塔。',
        isBlocking: true,
      },
    ],
  },
];
/** Repeated hint for new players who don't start the next battle. */
const REMINDER_GROUP: Group = {
  id: 201,
  condition: '1:1',
  steps: [{ screen: FeatureId.Challenge, target: ['btn_fight'], guideType: SHOW_FINGER }],
};

const stepId = (group: number, step: number): number => group * 100 + step;
const formatPath = (steps?: ElementPath): string => (steps ? JSON.stringify(steps) : '');

export const guideSetting: TutorialStepRow[] = [...GROUPS, REMINDER_GROUP].flatMap(({ id: group, steps }) =>
  steps.map(
    (
      {
        screen,
        target,
        dragTarget,
        text = '',
        textPosition = '',
        guideType,
        isBlocking = false,
        endEvent,
        stepType,
      },
      step,
    ) => ({
      id: stepId(group, step),
      group,
      step,
      // 1 for steps in battles.
      scene: screen === undefined ? 1 : 0,
      funcId: screen ?? 0,
      param: formatPath(target),
      paramtarget: formatPath(dragTarget),
      type: Number(isBlocking),
      guideType: guideType ?? (target ? SHOW_TEXT_AND_FINGER : SHOW_TEXT),
      // Opacity in percent of the mask that darkens the rest of the screen.
      maskalpha: isBlocking ? 55 : 0,
      isStop: Number(isBlocking),
      dialogue: text,
      textSeat: textPosition,
      dialogueSound: '',
      sceneBg: '',
      startEvent: '',
      endEvent: endEvent ?? '',
      ...(stepType && { stepType }),
    }),
  ),
);

// Values of a group's `type`.
const CHAINED_GROUP = 1;
const REPEATED_GROUP = 2;
const MINUTE_MS = 60_000;
export const guidegroupSetting: TutorialGroupRow[] = [
  ...GROUPS.map(({ id, condition, steps }, i) => ({
    id,
    condition,
    type: CHAINED_GROUP,
    restartID: id,
    completeID: stepId(id, steps.length - 1),
    nextGroup: GROUPS[i + 1]?.id ?? 0,
    isJump: 0,
    cd: 0,
  })),
  {
    id: REMINDER_GROUP.id,
    condition: REMINDER_GROUP.condition,
    type: REPEATED_GROUP,
    restartID: REMINDER_GROUP.id,
    completeID: 0,
    nextGroup: 0,
    isJump: 0,
    cd: 3 * MINUTE_MS,
  },
];
