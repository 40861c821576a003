// Effects of a finished campaign level: rewards, stars, records and offers.

import { DAY_MS } from '../../../src/base/dateUtil';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { isPlayerDefeated, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { ChapterData, getRewardLevel, LevelData } from '../../../src/data/levelData';
import { GemGobletData, LevelGiftData } from '../../../src/data/shopData';
import { Level, LevelGifts, PiggyBank, Tactics } from '../../../src/data/storedValues';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { addTaskProgress, raiseTaskTo, TaskType } from '../common/counters';
import { grant } from '../common/materials';
import { mainLevel } from '../common/modules';
import { broadcastNotice, Notice } from '../common/notices';
import { OfferTrigger, offerPack } from '../common/offers';
import { updateShops } from '../common/shops';
import type { VerifiedResult } from './battleReplay';
import { addToCollection } from './cards';
import { saveRecord } from './records';

const GIFT_DAYS = 3;
/** Diamonds that a victory adds to the piggy bank. */
const PIGGY_BANK_DIAMONDS = { newEarlyLevel: 40, newLaterLevel: 15, passedLevel: 5 };
/** Later levels differ less in difficulty, so that players win more of them. */
const LAST_EARLY_LEVEL = 20;

/** Grants the rewards and returns them as text. */
export function endLevel(
  context: TransactionContext,
  startParam: BattleConfig,
  result: VerifiedResult,
): string {
  const level = startParam.modeData!.chapterId!;
  const { fightWave, star: earnedStars } = result.battleExtraInfo;
  addBattleProgress(context, result);
  addToCollection(context, result.pickedCards);
  const hasWon = result.winCampId === PLAYER_CAMP;
  // Before the victory is stored, because new levels can have another reward.
  const rewardLevel = getRewardLevel(context.player, level);
  if (hasWon) {
    addTaskProgress(context, TaskType.winLevels);
    saveStars(context, level, earnedStars);
    saveRecord(context, startParam, result);
    if (level > mainLevel(context.player)) {
      const { newEarlyLevel, newLaterLevel } = PIGGY_BANK_DIAMONDS;
      fillPiggyBank(context.player, level <= LAST_EARLY_LEVEL ? newEarlyLevel : newLaterLevel);
      completeLevel(context, level);
    } else fillPiggyBank(context.player, PIGGY_BANK_DIAMONDS.passedLevel);
  } else if (isPlayerDefeated(result)) offerPack(context, OfferTrigger.DEFEAT);
  // After a defeat, the reward depends on the reached wave.
  const reward = ChapterData.getChapterReward(rewardLevel, hasWon ? undefined : fightWave);
  return grant(context, reward.bonusWrapperToString());
}

/** Counts kills, and adds practice points to the tactics that were used. */
export function addBattleProgress(context: RequestContext, { battleExtraInfo }: VerifiedResult): void {
  const { player } = context;
  const { killMonsterCount, killBossCount, battleSkillInfoStr } = battleExtraInfo;
  addTaskProgress(context, TaskType.killMonsters, killMonsterCount);
  addTaskProgress(context, TaskType.killBosses, killBossCount);
  // The form is "id:times;id:times;".
  for (const tacticUse of battleSkillInfoStr.split(';').filter(Boolean)) {
    const [id, times] = tacticUse.split(':').map(Number);
    if (!player.has(Tactics.byId(id))) continue;
    const tactic = player.get(Tactics.byId(id));
    player.set(Tactics.byId(id), { ...tactic, exp: tactic.exp + times });
  }
}

function fillPiggyBank(player: Player, amount: number): void {
  const { limitNum } = GemGobletData.basicCfg;
  const storedDiamonds = player.get(PiggyBank.diamondCount);
  if (storedDiamonds < limitNum)
    player.set(PiggyBank.diamondCount, Math.min(storedDiamonds + amount, limitNum));
}

function saveStars({ player }: RequestContext, level: number, earnedStars: number): void {
  const stars = [...player.get(Level.stars)];
  while (stars.length < level) stars.push(0);
  stars[level - 1] = Math.max(stars[level - 1], earnedStars);
  player.set(Level.stars, stars);
}

function completeLevel(context: RequestContext, level: number): void {
  const { player, now } = context;
  player.set(Level.lastWonLevel, level);
  raiseTaskTo(context, TaskType.reachLevel, level);
  // The level may have unlocked new goods.
  updateShops(player);
  const { chapter } = ChapterData.getChapterInfoById(level);
  if (LevelData.getChapterMaxLevel(chapter)?.id !== level) return;
  broadcastNotice(context, Notice.LEVEL, level);
  const gift = LevelGiftData.findGiftOfChapter(chapter);
  // Earlier versions offered the same gifts after other chapters. The player may be paying for one, with a chosen reward.
  const earlierOffer = gift && player.get(LevelGifts.byId(gift.id));
  if (gift && !earlierOffer?.buyFlag)
    player.set(LevelGifts.byId(gift.id), {
      ...earlierOffer,
      packageId: gift.id,
      buyFlag: 0,
      endTime: now + GIFT_DAYS * DAY_MS,
    });
}
