// Row types of all configuration tables. Fields have the names of the columns, which don't always tell what they hold.
// In texts, lists are separated by "#", and the parts of an entry by ":". Rewards and costs are "type:id:count#…".

import type { FeatureId } from '../base/ids';

export interface AchievementRow {
  id: number;
  /** Required progress. */
  demand: number;
  des: string;
  /** Feature that the task links to, or -1. */
  jump: FeatureId | -1;
  reward: string;
  /** A value of `TaskType`. */
  type: number;
}
/** Open times of activities, in ms from the base time that `openType` selects. "sever" means server. */
export interface ActivityOpenTimeRow {
  id: number;
  clientCloseTime: number;
  clientDisplayBegin: number;
  clientDisplayEnd: number;
  clientOpenTime: number;
  /** Time from the start of one window to the start of the next. */
  intervalLoopTime: number;
  /** 0 for a single window. */
  isLoop: number;
  /** Number of windows. Unlimited if it is not above 0. */
  loopTime: number;
  /** A value of `OpenType`. */
  openType: number;
  severCloseTime: number;
  /** 1 if the activity is enabled. */
  severOpen: number;
  severOpenTime: number;
  /** Date of the base time for `OpenType.date`, such as "2026-6-3". */
  type: string;
}
export interface PackRow {
  id: number;
  /** Kind of pack, a value of `PackKind`. */
  activityID: number;
  activityTypeID: number;
  /** Number on the sale badge: percent in pushed offers ("500"), tenths of the normal price elsewhere ("8"). */
  discount: string;
  name: string;
  reward: string;
  /** Price in yuan. Not above 0 for free packs. */
  typeParameter: number;
}
export interface TotalPaymentTaskRow {
  id: number;
  taskType: number;
}
export interface TotalPaymentRewardRow {
  id: number;
  activityID: number;
  name: string;
  /** Required payments in yuan. */
  need: number;
  reward: string;
}
export interface TotalSignInRewardRow {
  id: number;
  /** Required number of logins. */
  addSignUpDays: number;
  reward: string;
  /** Number of the reward cycle. */
  stage: number;
}
/** Levels of a tactic. */
export interface TacticLevelsRow {
  /** Cooldown, by level. */
  cd: string;
  /** Materials for the next level, by level. */
  cost: string;
  /** Description with placeholders for `parameter`. */
  des1: string;
  fightSkillId: number;
  /** Values of each skill parameter, by level: "level 1,level 2,…#…". */
  parameter: string;
  /** Required experience, by level. */
  proficiencyCost: string;
}
export interface HeroPowerBonusRow {
  /** Increase of the output in basis points. */
  addPercent: number;
  /** Required combat power of the heroes at the outpost. */
  heroPower: number;
}
export interface OutpostRow {
  id: number;
  /** Unlock condition of each hero slot. */
  appointCondition: string;
  functionOpenID: FeatureId;
  /** Interval of the production in minutes. */
  gapTime: number;
  isOpen: number;
  /** Material that the outpost produces. */
  itemID: string;
  /** Minutes after which the storage is full. */
  maxTime: number;
}
export interface AttributeRow {
  id: number;
  /** Column with this attribute in the tables of heroes and units. */
  dataName: string;
  /** Value in battle for roles whose data lack the attribute. It adds no combat power. */
  defaultValue: number;
  /** 1 if screens list the attribute. */
  isShow: number;
  name: string;
  /** A value of `PropNumberType`. */
  numberType: number;
  /** Combat power for each point. */
  parmForce: number;
}
export interface GuestLevelRow {
  /** Suffix of the guest's animations. */
  avatarChange: string;
  /** Experience that the guest needs for the next level. */
  costNum: number;
  /** Attribute bonuses. */
  getProps: string;
  guestId: number;
  level: number;
}
export interface GuestRow {
  id: number;
  ani: string;
  /** IDs of the items that the guest accepts as presents. */
  cost: string;
  /** Lines from which the guest says one at random. */
  interactiveTalk: string;
  /** Sounds of the lines in `interactiveTalk`. */
  interactiveVoice: string;
  maxLevel: number;
  /** Image of the guest's name. */
  nameArt: string;
  /** Bonuses for the economy at the highest level. */
  privilege: string;
  quality: string;
  showIcon: string;
  text: string;
  /** Sounds of the lines in `text`. */
  textSonud: string;
  /** Main level that unlocks the guest. */
  unlockChapter: number;
}
export interface CampaignSettingsRow {
  /** Refreshes of card offers per battle that players can pay with rewarded ads. */
  adFreshTime: number;
  /** Battles per day whose reward can be doubled by a rewarded ad. */
  doubleRewardTimes: number;
  /** Possible numbers of card offers for a defeated boss, with their weights: "1:70#2:30". */
  killBossRogue: string;
  maxTime: number;
  /** Maximum number of monsters that appear together. */
  turnMax: number;
  /** Minimum number of monsters that appear together. */
  turnMin: number;
}
export interface HouseSkillLevelRow {
  level: number;
  levelCost: string;
}
export interface CurrencyRow {
  id: number;
  /** Screens that offer the item: "screen:parameter#…". */
  access?: string;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
export interface BasicItemRow {
  id: number;
  /** Screens that offer the item: "screen:parameter#…". */
  access?: string;
  des: string;
  icon: string;
  name: string;
  parameter?: number;
  quality: number;
}
export interface WaveStartRow {
  id: number;
  /** Start of the wave in seconds. */
  needBattlePt: number;
  rewardLeastTime?: number;
}
export interface BroadcastRow {
  id: number;
  text: string;
  type: string;
}
export interface BuffItemRow {
  id: number;
  addEconomyValue: string;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
/** Levels of outposts. */
export interface OutpostLevelRow {
  /** Requirements: "kind:value#…", where the kind is an `OutpostRequirement`. */
  condition: string;
  cost: string;
  level: number;
  /** "0:0:output". */
  props: string;
  /** Outpost ID. */
  type: number;
}
export interface LevelGiftRow {
  id: number;
  /** Chapter after which the gift is offered. */
  chapter: number;
  basicReward: string;
  /** Rewards of which the player chooses one. */
  choiceReward: string;
  name: string;
  shopProductID: number;
}
/** Types of monsters in each campaign level. The factors are explained at `SpawnEntry`. */
export interface LevelEnemyRow {
  id: number;
  atkParm: number;
  barrierAtkParm: number;
  barrierHpParm: number;
  /** Unit ID. */
  bornMonster: number;
  /** Position of the monster's count in the waves. */
  bornType: number;
  chapter: number;
  hpParm: number;
  monsterType: number;
}
export interface ChapterRewardRow {
  id: number;
  chapterReward: string;
}
/** Campaign levels. The first row is the prologue, which the tutorial starts. */
export interface CampaignLevelRow {
  id: number;
  /** Bonuses for the output of outposts: "outpost:value#…". */
  adventureAdd?: string;
  chapter: number;
  /** Number of the background image. */
  chapterMap: number;
  cost: number;
  /** 1: cards are offered in a fixed order. */
  flag?: number;
  /** Rewards for reaching the waves in `rewardLeastWave`, separated by "|". */
  leastReward: string;
  /** Unit ID of the main force: the most numerous monsters, or giants. */
  leader?: number;
  maxWave: number;
  name: string;
  rewardLeastWave: string;
  /** Unit IDs of the monsters that are shown before the battle. */
  showMonster: string;
  /** IDs of recommended cards. */
  suggestHero?: string;
  /** 1 for levels that screens don't list. */
  test?: number;
  /** Addition to `leastReward` for each further wave. */
  waveReward: string;
}
export interface TowerEnemyRow {
  id: number;
  atkParm: number;
  barrierAtkParm: number;
  barrierHpParm: number;
  bornMonster: number;
  bornType: number;
  chapter: number;
  chapterMap: number;
  hpParm: number;
  monsterType: number;
}
export interface EmojiRow {
  id: number;
  /** Name of the image. */
  emotionsRes: string;
  frameRate: number;
  /** ID of the item that unlocks the emoji, or 0. */
  isUnlock: number;
  /** Group of emojis. */
  type: number;
}
/** Chat channels. */
export interface ChatChannelRow {
  /** Minimum interval between messages in seconds. */
  cd: number;
  /** "1:level", where the level of the campaign unlocks the channel. */
  conditions: string;
}
export interface WeeklyTargetRow {
  id: number;
  /** Points for new heroes: "grade:points#…". */
  heroPoints: string;
  /** Points for mined materials: "type:id:points#…". */
  propPoints: string;
  round: number;
  type: number;
}
export interface WeeklyTargetRewardRow {
  id: number;
  actId: number;
  /** Required points. */
  demand: number;
  des: string;
  jumpId: FeatureId | -1;
  reward: string;
}
/** Settings of the tower. */
export interface TowerSettingsRow {
  bossTime: number;
  /** Battles in the tower per day. */
  challengeTimes: number;
  heroNum: number;
  /** Cost of a run. */
  item: string;
  maxTime: number;
  /** Duration of a wave in ms. */
  monsterTime: number;
  /** Cards that the player picks from an offer. */
  roguePick: number;
  /** Number of offers before each round. */
  rogueTimes: string;
  turnMax: number;
  turnMin: number;
}
export interface FreePackRow {
  id: number;
  buyLimit: string;
  /** Price of each purchase. */
  buyType: string;
}
export interface DailyTaskRow {
  id: number;
  /** Required progress. */
  demand: number;
  des: string;
  /** Feature that the task links to, or -1. */
  jump: FeatureId | -1;
  reward: string;
  /** A value of `TaskType`. */
  type: number;
}
export interface StarRewardRow {
  id: number;
  /** Required hit points of the house in percent, or -1 for completing the level. */
  condition: -1 | 50 | 100;
  dungeonID: number;
  dungeonStarReward: string;
  needNum: number;
}
/** Tracks of a monthly pass. */
export interface PassTrackRow {
  id: number;
  /** Progress that the purchase adds. */
  firstReward: number;
  group: number;
  /** 0 for the free track. */
  shopProductID: number;
}
export interface PassRow {
  des: string;
  fuctionID: FeatureId;
  groupID: number;
  /** "type:count". Task type that counts the progress, and the surplus that a new round requires. */
  resetNeed: string;
  /** Maximum number of rounds that can be started again in a month. */
  resetTimes: number;
}
export interface PassRewardRow {
  id: number;
  freeReward: string;
  groupID: number;
  /** Reward of the more expensive paid track. */
  highReward: string;
  level: number;
  /** Reward of the cheaper paid track. */
  lowReward: string;
  /** Required progress. */
  needNum: string;
}
export interface GemEffectRow {
  id: number;
  desc: string;
  /** Bonus in percent, by quality of the gem. */
  descValue: string;
  /** Careers that get the bonus. */
  entryEffectType: string;
  group: number;
  /** Percentage attribute of the heroes that the effect increases. */
  prop: number;
}
export interface EquipSlotRow {
  /** Materials ("type:id") for upgrades. `EquipLevelCostRow` has their counts. */
  cost1: string;
  cost2: string;
  /** Item that new players wear. */
  initEquip: number;
  name: string;
  type: number;
}
export interface EquipItemRow {
  id: number;
  des: string;
  icon: string;
  name: string;
  quality: number;
  type: number;
}
export interface EquipLevelCostRow {
  /** Counts of the materials in `EquipSlotRow`. -1 at the highest level. */
  cost1: number;
  cost2: number;
  level: number;
}
export interface EquipBonusRow {
  /** Attribute bonuses per level of the slot. */
  base: string;
  /** Buildings whose roles get the bonuses. */
  effectUnit: string;
  /** Materials for recycling the item. */
  exchange: string;
  quality: number;
  type: number;
}
export interface HelpTextRow {
  id: number;
  textContent: string;
}
export interface FashionRow {
  id: number;
  avatar: string;
  /** Attribute bonuses for owning the costume. */
  collectedAttribute: string;
  cost: string;
  /** Image of the costume's name. */
  nameArt: string;
  quality: number;
  showIcon: string;
  skill: string;
}
export interface FashionItemRow {
  id: number;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
export interface TacticRow {
  id: number;
  /** ID of the tactic that must be unlocked first. */
  condition: string;
  des: string;
  /** IDs in `fightSkillTag`. */
  fightSkillTag: string;
  name: string;
  /** IDs of the tasks that unlock the tactic. */
  needTask: string;
  quality: number;
  type: number;
  /** Feature that grants the tactic if there are no tasks. */
  unlockWay: string;
}
export interface TacticSettingsRow {
  /** Condition of each tactic slot: "taskType:count|taskType:count", of which one must be met. */
  condition: string;
}
export interface TacticItemRow {
  id: number;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
export interface TacticTagRow {
  id: number;
  des: string;
}
export interface TacticTaskRow {
  id: number;
  /** Required progress. */
  demand: number;
  /** Feature that the task links to. */
  jump: FeatureId;
  name: string;
  reward: string;
  type: number;
}
export interface FirstPayRewardRow {
  id: number;
  itemId: string;
}
export interface ResearchRow {
  id: number;
  /** Bonuses for the economy, by level. */
  addEconomyValue: string;
  /** Bonuses for battles, by level. */
  addFightValue: string;
  /** IDs of battle rules, by level. */
  battleValue: string;
  cost: string;
  /** Duration in minutes, by level. */
  costTime: string;
  des: string;
  icon: string;
  /** 1 if the bonus is shown in percent. */
  isPersent: number;
  name: string;
  /** Required research. */
  preconditions: string;
  /** Number of levels. */
  stage: number;
  /** A value of `ResearchBranch`. */
  talentType: number;
  /** Buildings or careers that get the bonus, such as "1,2". */
  targetId: string;
  /** Values of `ResearchTarget`, separated by commas. */
  targetType: string;
}
export interface FriendSettingsRow {
  friendsMax: number;
  giveMax: number;
  receiveTimes: number;
  rewards: string;
}
export interface GemRow {
  id: number;
  /** Groups of the effects that the gem can have: `group` in `entrySetting`. */
  defaultEntryGroup: string;
  quality: number;
  refineCost: string;
  type: number;
}
export interface GemSettingsRow {
  /** Number of gems that are merged into a better one. */
  gemCombineCount: number;
  /** Lowest quality of gems whose effect can be changed. */
  refineQuality: number;
}
export interface GemItemRow {
  id: number;
  des: string;
  icon: string;
  name: string;
  quality: number;
  type: number;
}
/** Piggy bank, which collects diamonds from battles until the player buys them. */
export interface PiggyBankRow {
  /** Maximum number of diamonds. */
  limitNum: number;
  shopProductID: number;
}
export interface TutorialGroupRow {
  id: number;
  cd: number;
  /** Step that completes the group. */
  completeID: number;
  condition: string;
  /** 1 if the group counts as completed as soon as it has begun. */
  isJump: number;
  /** Group that follows. */
  nextGroup: number;
  /** Group that continues the tutorial after an interruption. */
  restartID: number;
  type: number;
}
/** Tutorial steps with special behaviour. `guideMgr.ts` has a class for each type. */
export type TutorialStepType =
  | 'firstBattle'
  | 'pickCard'
  | 'swapHeroes'
  | 'enemyHouse'
  | 'ownHouse'
  | 'previousLevel'
  | 'chest'
  | 'nextLevel'
  | 'upgradeCamp'
  | 'selectCamp'
  | 'recruit'
  | 'firstTactic'
  | 'tactic';
/** Events for which steps of the tutorial wait. */
export type TutorialEvent = 'HERO_UP' | 'HERO_LONG_PRESS' | 'LOTTERY_SHOW_COMPLETE' | 'TACTIC_DRAGGED';
export interface TutorialStepRow {
  id: number;
  stepType?: TutorialStepType;
  dialogue: string;
  dialogueSound: string;
  endEvent: TutorialEvent | '';
  funcId: FeatureId | 0;
  group: number;
  guideType: number;
  /** 1 if the battle is paused during the step. */
  isStop: number;
  /** Opacity of the dark mask in percent. */
  maskalpha: number;
  /** Path of the UI object that the step points at. */
  param: string;
  /** Path of the position to which the player must drag that object. */
  paramtarget: string;
  /** 0 outside of battles. */
  scene: number;
  sceneBg: string;
  startEvent: TutorialEvent | '';
  step: number;
  /** Position of the text, such as "left:20#bottom:40". */
  textSeat: string;
  /** 1 if the step darkens the rest of the screen, and blocks taps there. */
  type: number;
}
export interface HandbookSettingsRow {
  /** Score by grade of the hero: "grade:score#…". */
  littlestar: string;
}
export interface HandbookRewardRow {
  id: number;
  /** Reward. */
  des: string;
  /** Required score. */
  name: number;
  /** Attribute bonuses. */
  propsAdd: string;
}
export interface ProfileFrameRow {
  id: number;
  /** Describes how players get it. */
  access: string;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
export type ProfilePictureRow = ProfileFrameRow;
/** Strength of heroes by stars: fractions of the strength of their camp (`BuildingLevelRow`), in basis points. */
export interface HeroStarsRow {
  attributeMultiplier: number;
  heroLvMax: number;
  heroQuality: number;
  heroStar: number;
  heroType: number;
  hpMultiplier: number;
}
export interface HeroLevelLimitRow {
  heroLvMax: number;
  heroType: number;
}
export interface HeroRow {
  id: number;
  avatarPath: string;
  /** Number of copies that the hero sends to the field at a time. */
  dispatchNum: number;
  /** Interval between copies in ms. */
  dispatchTime: number;
  heroQuality: number;
  heroType: number;
  /** Highest grade that the hero can reach. */
  highestQuality?: number;
  /** Star bonuses, "star:attribute:value:target#…". */
  lineupAttribute: string;
  skillId: string;
  /** Unit ID of the hero's role in battles. */
  soldierType: number;
  /** 1 for heroes with a special icon. */
  specialHero?: number;
}
export interface HeroQualityCostRow {
  cost1: string;
  cost2: string;
  costItem: string;
  /** Careers, in the order of `costItem`: "1:2:3". */
  costItemType: string;
}
/** Heroes as materials (type 6). */
export interface HeroItemRow {
  id: number;
  des: string;
  heroID: number;
  icon: string;
  name: string;
  quality: number;
}
export interface HeroLevelCostRow {
  cost1: number;
  cost2: number;
}
export interface HeroStarCostRow {
  /** Required pieces of the hero. */
  cardCost: number;
  goldCost: number;
  heroQuality: number;
  heroStar: number;
}
export interface GeneralSettingsRow {
  /** Initial items of new players. */
  initialItems: string;
  /** Heroes in the first team, by slot. */
  initialTeam: string;
  /** Diamonds for each minute by which research is accelerated. */
  forgeSpeedCost: number;
  /** Rewarded ads per day that accelerate research. */
  freeAdTimes: number;
  /** Available battle speeds. */
  keyType: string;
  renameCost: string;
  shareReward: string;
  /** Condition for the voice of the guest on the campaign screen. */
  talkOpen: string;
  /** One value per sweep of the day: 1 if it requires a rewarded ad. */
  wipeoutCost: string;
  /** Sweeps per day without the privilege card. */
  wipeoutLimit: number;
}
export interface LootTableItemRow {
  id: number;
  itemId: string;
  qualityLibraryID: number;
  recruitID: number;
}
export interface PlayerLevelRow {
  experience: number;
  level: number;
}
export interface MedalRow {
  id: number;
  /** Bonuses for the economy. */
  buildingAdd1: string;
  dayReward: string;
  /** Reward for reaching the medal. */
  getReward: string;
  /** Bonuses for heroes. */
  heroProps1: string;
  medalLevel: number;
  name: string;
  needTask: string;
  type: number;
}
export interface MedalTaskRow {
  id: number;
  /** Required progress. */
  demand: number;
  des: string;
  /** Feature that the task links to. */
  jump: FeatureId;
  reward: string;
  type: number;
}
/** Heroes for hire. `weight` is the probability of being offered. */
export interface MercenaryShopItemRow {
  id: number;
  reward: string;
  weight: number;
  discount: string;
  discountIcon: string;
  needItems: string;
}
export interface MercenaryShopSettingsRow {
  /** Interval between new offers in minutes. */
  refreshType: number;
}
/** A recommended team, with tips. */
export interface RecommendedTeamRow {
  coreHeroFlag: string;
  heroDes: string;
  lineupContent: string;
  /** Heroes of the recommended team. */
  lineupHero: string;
  lineupTrait: string;
  title: string;
}
export interface MineCellRow {
  id: number;
  /** Maximum number of increases by `rewardIncrease`. */
  maxIncreaseTimes: number;
  reward: string;
  /** Additional ore for deeper lines. */
  rewardIncrease: number;
}
export interface MineSettingsRow {
  /** Rewarded ads per day for each tool. */
  advertisementMax: string;
  /** Tools for a rewarded ad. */
  advertisementRestore: string;
  /** Limit of the pickaxes that are restored automatically. */
  miningPickToplimit: number;
  restoreTime: number;
}
export interface MineTreasureRow {
  id: number;
  reward: string;
  weight: number;
}
export interface FeatureRow {
  id: FeatureId;
  /** "kind:value", where the kind is an `UnlockRequirement`. */
  conditions: string;
  /** Not 0 for features that are hidden if the platform disables payments. */
  isRecharge: number;
  /** 0 if screens don't show the feature. */
  isShow: number;
  name: string;
  param: string;
  /** Priority of the automatic popup in the lobby. Empty if there is none. */
  push: string;
  /** Name of the badge. */
  redId: string;
  /** 1 if a popup announces the unlocked feature. */
  reward: number;
  /** Text that names the required level. */
  show: string;
  /** Side of the lobby with the feature's button. Empty if it has none. */
  side: string;
  sort: number;
}
export interface WaveRow {
  id: number;
  /** Number of monsters in the wave, by `bornType`: "5:0:1". */
  monsterType: string;
}
export interface TowerWaveRow {
  id: number;
  /** Number of monsters in the wave, by `bornType`: "5:0:1". */
  monsterType: string;
}
export interface PaidCardRow {
  id: number;
  buff: string;
  /** Daily reward. */
  cycleReward: string;
  des: string;
  /** Reward for the purchase. */
  firstReward: string;
}
export interface PaidCardSettingsRow {
  /** Additional stamina limit with the privilege card. */
  monthlyCardPrivilege1: number;
}
/** Packs that are offered in a popup after certain events, such as a defeat. */
export interface PopupOfferRow {
  id: number;
  productID: number;
  /** Image with the description. */
  pushArtDes: string;
  pushBg: string;
  /** Image of the character. */
  pushRole: string;
  pushType: number;
}
/** Chests. `contents` is "weight|type:id:count#…", from which `drawCount` entries are drawn. */
export interface ChestRow {
  id: number;
  contents: string;
  drawCount: number;
  des: string;
  icon: string;
  name: string;
  quality: number;
}
export interface DiamondPriceRow {
  id: number;
  price: number;
}
export interface LotteryPoolRow {
  id: number;
  /** Draws per day that the player can pay with rewarded ads. */
  adv: number;
  /** Tickets for one draw. */
  cost1: string;
  /** Tickets for ten draws. */
  cost2: string;
  /** Draws after which the loot tables in `guarantItemsLibrary` are guaranteed. */
  guarant: string;
  guarantItemsLibrary: string;
  /** Draws per day. */
  limitTimes: number;
  /** Price of a missing ticket. */
  price1: string;
  price2: string;
  type: number;
}
export interface LootTableRow {
  weight: number;
  qualityLibraryID: number;
  recruitID: number;
  /** Displayed probability. */
  showPercent: string;
}
/** Bonuses for heroes of high quality in the team. */
export interface ResonanceRow {
  addSkillDamage: number;
  atk: number;
  /** "quality#number of heroes" */
  condition: string;
  hp: number;
  reduceSkillDamage: number;
}
/** Cards that are offered during a battle. */
export interface CardRow {
  id: number;
  card: number;
  /** A value of `CardKind`. */
  cardType: number;
  combineDescription?: string;
  condition?: string;
  des: string;
  /** Effects, which begin with a `CardEffectType`. */
  effect: string;
  group?: number;
  icon: string;
  job: number;
  name: string;
  unlock?: number;
  /** How often the card can be picked in a battle. -1: unlimited, 0: never offered. */
  useNum: number;
  weight: number;
  weightIncrease?: number;
  weightIncreaseSpecial?: string;
  /** Replaces `weight` in some levels. */
  weightSpecial?: string;
}
export interface BattleRuleRow {
  id: number;
  key: string;
  value: number;
}
/** Cards of the player's collection. */
export interface CardTreeRow {
  /** Cards that exclude this one. */
  exclusionSkill: string;
  /** Cards that lead to this one. */
  frontSkill: string;
  job: number;
  /** Cards to which this one leads. */
  nextSkill: string;
  reward: string;
  /** ID of the card. */
  rogueSkillId: number;
  /** Required level of a camp: "camp:level". */
  unLock: string;
}
export interface DiamondProductRow {
  /** Product with the doubled amount. */
  multipleProductID: number;
  name: string;
  price: number;
  productID: number;
}
export interface ShopRow {
  ID: number;
  type: number;
}
export interface ShopItemRow {
  id: number;
  functionOpenID: FeatureId;
  buyLimit: number;
  /** Minutes until the item is in stock again. */
  buyRefresh: number;
  /** Period of the purchase limit: a value of `RepeatPeriod`. */
  buyType: number;
  discount: string;
  discountIcon: string;
  itemsId: string;
  /** Price of each purchase. */
  needItems: string;
  shopId: number;
}
export interface ShopProductRow {
  id: number;
  buyLimit: string;
  /** Kind of product, a value of `ProductKind`. */
  functionID1: number;
  /** ID of the product within its kind. */
  functionID2: number;
  /** Price in cents. */
  price: number;
  useProduct: string;
}
export interface SignInRewardRow {
  reward: string;
  signUpDays: number;
  stage: number;
}
export interface SkillRow {
  id: number;
  /** 1 if the skill is active, otherwise it is passive. */
  activeSkill: number;
  attackRange: number;
  /** Contains placeholders for the parameters, see `SkillData.describe`. */
  describe: string;
  icon: string;
  /** 1 if heroes with one of the careers in `job` also get the skill. */
  isShared?: number;
  job?: string;
  name: string;
  /** Cooldown at the start of the battle. */
  preloadTime?: number;
  priority?: number;
  releaseRange?: string;
  /** For tactics. 1: the player drags the tactic to its target. Others start with a tap. */
  releaseType?: number;
  /** Cooldown in ms. */
  skillCD: number;
  skillEffectRes?: string;
  skillHitCD?: number;
  skillHitCount?: number;
  /** Numbers for the script and the description, such as "10#2.5". */
  skillParams: string;
  /** A value of `SkillType`. */
  skillType: number;
  /** Path of the script. */
  timelinePath: string;
}
export interface SkillBuffRow {
  id: number;
  buffType: number;
  damageParameters: number;
  /** 1 if the buff harms its target. */
  isBad: number;
  maxNum: number;
  repeat: number;
  /** Duration in ms. */
  time: number;
  /** Interval between the effects in ms. */
  triggerInterval: number;
}
export interface StaminaSettingsRow {
  advertisementRestore: string;
  /** Purchases per day with rewarded ads. */
  advertisementToplimit: number;
  purchasePrice: string;
  purchaseRestore: string;
  /** Purchases per day with diamonds. */
  purchaseToplimit: number;
  restoreTime: number;
  /** Limit up to which stamina is restored automatically. */
  staminaToplimit: number;
  /** Unit of `restoreTime`. 1: seconds, 2: minutes, others: hours. */
  timeUnit: number;
}
export interface StrategyTipSettingsRow {
  time: number;
}
export interface StrategyTipRow {
  bg: string;
  /** Description. */
  dec: string;
  icon: string;
  /** Screen that the button opens. */
  jump: string;
  /** Condition for showing the tip: "kind:value", where the kind is an `UnlockRequirement`. */
  limit: string;
}
export interface TaskTypeRow {
  id: number;
  name: string;
}
export interface TowerExtraSkillRow {
  id: number;
  skillId: string;
}
export interface TowerRewardRow {
  leastReward: string;
  /** Reward for each further floor. */
  levelReward: string;
}
/** Forms of the house, which the player can buy. */
export interface HouseFormRow {
  id: number;
  campId: number;
  des: string;
  /** Character of the house in this form. */
  effectAvatar: string;
  /** Skills that only this form has. */
  effectSkill: string;
  showIcon: string;
  /** Image with the name. */
  showText: string;
  /** Price of the form. Empty for forms that cost nothing. */
  unitType: string;
  /** Required campaign level. */
  unlockDungeon: number;
  /** Required level of the house. */
  unlockLv: number;
}
/** Buildings, and what each level adds to the strength of their units. */
export interface BuildingLevelRow {
  id: number;
  atk: number;
  /** Highest level of the building. */
  campLvMax?: number;
  /** Initial form of the house. */
  defaultAvatar?: number;
  hp: number;
  level: number;
  /** Unit ID of the building. */
  mappingId?: number;
  name?: string;
  unitType: number;
}
/** All roles on the battlefield: soldiers of heroes, monsters, houses. */
export interface UnitRow {
  id: number;
  /** Chance of critical hits in basis points, like the following chances. */
  addCrit: number;
  addCritDamage: number;
  addDodge: number;
  /** Chance to hit, from which the `addDodge` of the target is subtracted. */
  addDodgeOff: number;
  /** Chance of effects that kill their target at once. */
  addKill?: number;
  /** A value of `AIType`. */
  aiType: number;
  /** Duration of the state in which a new role appears, in ms. */
  appearAniTime: number;
  atk: number;
  atkRange: number;
  atkSpeed: number;
  avatarHeight: number;
  avatarPath: string;
  avatarType: string;
  /** Factor for the combat power of heroes with this role. */
  coeForce: number;
  def: number;
  des: string;
  des1?: string;
  dialogue?: string;
  /** How long a hit interrupts the role, in ms. */
  hitTime: number;
  hp: number;
  /** A value of `UnitKind`. */
  kind: number;
  /** Distance at which the enemy house becomes the target, even if other enemies are nearer. */
  lockRange?: number;
  /** Distance at which other roles become targets. */
  lookRange?: number;
  moveSpeed: number;
  name: string;
  /** Skills that come before those in `skillId`. */
  replaceSkillId?: string;
  skillId: string;
  /** Career, or a value of `SpecialJob`. */
  type: number;
  unitHead?: string;
  /** For buildings: material of `cost1` in `BuildingLevelCostRow`, "type:id". */
  unitLvUpCost?: string;
}
export interface BuildingLevelCostRow {
  /** Training books for the next level. */
  cost1: number;
  /** Coins for the next level. */
  cost2: number;
  level: number;
  /** Type of building. 1: training camps, 2: the house. */
  type: number;
}
/** Bonuses of a career against others, in basis points. */
export interface CareerCounterRow {
  id: number;
  /** Careers that take more damage from this one. */
  attackJob: string;
  damageAdd: number;
  damageReduce: number;
  /** Careers that deal less damage to this one. */
  type: string;
}
/** Skills and cards that levels of a building unlock. */
export interface BuildingUnlockRow {
  id: number;
  des: string;
  rogueCardId: number;
  unitType: number;
  unlockCost: string;
  unlockLv: number;
  unlockSkill: string;
}

/** Row types by table name. Table patches refer to tables and columns by these names. */
interface RowTypes {
  achiveTaskSetting: AchievementRow;
  activityOpenTimeSetting: ActivityOpenTimeRow;
  activitySetting: PackRow;
  addRechargeBasicSetting: TotalPaymentTaskRow;
  addRechargeSetting: TotalPaymentRewardRow;
  addSignUpSetting: TotalSignInRewardRow;
  advancedLevelSetting: TacticLevelsRow;
  adventureAddSetting: HeroPowerBonusRow;
  adventureTimesLimitSetting: OutpostRow;
  attributeSetting: AttributeRow;
  barGuestLvUp: GuestLevelRow;
  barGuestSetting: GuestRow;
  barrierConstantSetting: CampaignSettingsRow;
  baseSkillLevelSetting: HouseSkillLevelRow;
  basicCurrency: CurrencyRow;
  basicItems: BasicItemRow;
  battlePtSetting: WaveStartRow;
  broadcastSetting: BroadcastRow;
  buffItems: BuffItemRow;
  buildingLevelSetting: OutpostLevelRow;
  chapterActivityBasicSetting: LevelGiftRow;
  chapterDungeonSetting: LevelEnemyRow;
  chapterRewardSetting: ChapterRewardRow;
  chapterSetting: CampaignLevelRow;
  chapterTowerSetting: TowerEnemyRow;
  chatEmotionsSetting: EmojiRow;
  chatSetting: ChatChannelRow;
  circulateWeekBasicSetting: WeeklyTargetRow;
  circulateWeekRewardSetting: WeeklyTargetRewardRow;
  constantSetting: TowerSettingsRow;
  conventionShopItemsSetting: FreePackRow;
  dailyTaskSetting: DailyTaskRow;
  dungeonStarRewardSetting: StarRewardRow;
  energyPassportActivityId: PassTrackRow;
  energyPassportBasic: PassRow;
  energyPassportReward: PassRewardRow;
  entrySetting: GemEffectRow;
  equipBasicSetting: EquipSlotRow;
  equipItems: EquipItemRow;
  equipLvUpSetting: EquipLevelCostRow;
  equipSetting: EquipBonusRow;
  explain: HelpTextRow;
  fashionBasicSetting: FashionRow;
  fashionSetting: FashionItemRow;
  fightSkillBasicSetting: TacticRow;
  fightSkillConstantSetting: TacticSettingsRow;
  fightSkillItems: TacticItemRow;
  fightSkillTag: TacticTagRow;
  fightSkillTaskSetting: TacticTaskRow;
  firstRechargeSetting: FirstPayRewardRow;
  forgeSetting: ResearchRow;
  friendsSetting: FriendSettingsRow;
  gemBasicSetting: GemRow;
  gemDefaultSetting: GemSettingsRow;
  gemItems: GemItemRow;
  goldActivityBasicSetting: PiggyBankRow;
  guidegroupSetting: TutorialGroupRow;
  guideSetting: TutorialStepRow;
  handbookBasicSetting: HandbookSettingsRow;
  handbookRewardSetting: HandbookRewardRow;
  headFrameItems: ProfileFrameRow;
  headItems: ProfilePictureRow;
  heroAttributeStarSetting: HeroStarsRow;
  heroAttributeStrengthenSetting: HeroLevelLimitRow;
  heroBasicSetting: HeroRow;
  heroBreakCostSetting: HeroQualityCostRow;
  heroItems: HeroItemRow;
  heroLvUpCost: HeroLevelCostRow;
  heroStarCost: HeroStarCostRow;
  initializeSetting: GeneralSettingsRow;
  itemsLibrary: LootTableItemRow;
  lvexpSetting: PlayerLevelRow;
  medalBasicSetting: MedalRow;
  medalTaskSetting: MedalTaskRow;
  mercenariesShopItemsSetting: MercenaryShopItemRow;
  mercenariesShopSetting: MercenaryShopSettingsRow;
  method: RecommendedTeamRow;
  mineCaveBasicSetting: MineCellRow;
  mineCaveConstantSetting: MineSettingsRow;
  mineCaveTreasureSetting: MineTreasureRow;
  moduleOpenSetting: FeatureRow;
  monsterBornTypeSetting: WaveRow;
  monsterTowerBornTypeSetting: TowerWaveRow;
  monthlyCardBasic: PaidCardRow;
  monthlyCardExtraSetting: PaidCardSettingsRow;
  pushGiftSetting: PopupOfferRow;
  randomItems: ChestRow;
  rechargeBasicSetting: DiamondPriceRow;
  recruit: LotteryPoolRow;
  recruitLibrary: LootTableRow;
  resonanceSetting: ResonanceRow;
  rogueOptionSetting: CardRow;
  rogueSpecialRuleSetting: BattleRuleRow;
  scriptSetting: CardTreeRow;
  sellIngotsSetting: DiamondProductRow;
  shopBasicSetting: ShopRow;
  shopItemsSetting: ShopItemRow;
  shopProductSetting: ShopProductRow;
  signUpSetting: SignInRewardRow;
  skillBase: SkillRow;
  skillBuff: SkillBuffRow;
  staminaSetting: StaminaSettingsRow;
  strongConstantSetting: StrategyTipSettingsRow;
  strongMethod: StrategyTipRow;
  taskType: TaskTypeRow;
  towerExtraSkill: TowerExtraSkillRow;
  towerReward: TowerRewardRow;
  towerUnlockSetting: HouseFormRow;
  unitAttributeStrengthenSetting: BuildingLevelRow;
  unitBasicSetting: UnitRow;
  unitLvUpCost: BuildingLevelCostRow;
  unitRepressionSetting: CareerCounterRow;
  unitUnlockSetting: BuildingUnlockRow;
}
export type TableName = keyof RowTypes;
export type TableRow<K extends TableName> = Readonly<RowTypes[K]>;
/** Tables with a column `id`. */
export type TableWithIds = {
  [Name in TableName]: RowTypes[Name] extends { id: number } ? Name : never;
}[TableName];
/** All tables by name. */
export type Tables = { readonly [Name in TableName]: readonly TableRow<Name>[] };
