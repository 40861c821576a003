// What a fought level brings.

import { DAY_MS } from '../../../src/base/dateUtil';
import { isBeaten, PLAYER } from '../../../src/battle/define/camps';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { GemGobletData, LevelGiftData } from '../../../src/data/activityData';
import { Goblet, Level, LevelGifts, Tactics } from '../../../src/data/cells';
import { ChapterData, LevelData } from '../../../src/data/levelData';
import type { Deal, Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { countTask, reachTask, TaskType } from '../common/counters';
import { give } from '../common/materials';
import { mainLevel } from '../common/modules';
import { announce, Notice } from '../common/notices';
import { Offer, offerPack } from '../common/offers';
import { stockShops } from '../common/shops';
import { collect } from './cards';
import { keepRecord } from './records';
import type { TrueEnd } from './repeatedBattle';

const GIFT_DAYS = 3;
/** Diamonds that a victory puts into the goblet: at a new level, and at a known one. */
const GOBLET_STEP = { new: 40, known: 5 };

/** Gives the rewards and returns their text. */
export function endLevel(turn: Deal, param: BattleEnterParam, end: TrueEnd): string {
  const level = param.modeData!.chapterId!;
  const { fightWave, star } = end.battleExtraInfo;
  countFight(turn, end);
  collect(turn, end.pickedCards);
  const won = end.winCampId === PLAYER;
  if (won) {
    countTask(turn, TaskType.winLevels);
    keepStars(turn, level, star);
    keepRecord(turn, param, end);
    const isNew = level > mainLevel(turn.player);
    fillGoblet(turn.player, isNew ? GOBLET_STEP.new : GOBLET_STEP.known);
    if (isNew) passLevel(turn, level);
  } else if (isBeaten(end)) offerPack(turn, Offer.BEATEN);
  const reward = ChapterData.getChapterReward(level, won ? undefined : fightWave);
  return give(turn, reward.bonusWrapperToString());
}

/** Tactics are learnt by using them. */
export function countFight(turn: Turn, { battleExtraInfo }: TrueEnd): void {
  const { killMonsterCount, killBossCount, battleSkillInfoStr } = battleExtraInfo;
  countTask(turn, TaskType.killMonsters, killMonsterCount);
  countTask(turn, TaskType.killBosses, killBossCount);
  for (const used of battleSkillInfoStr.split(';').filter(Boolean)) {
    const [id, times] = used.split(':').map(Number);
    const cell = Tactics.at(id);
    const known = turn.player.get(cell);
    if (turn.player.has(cell)) turn.player.set(cell, { ...known, exp: known.exp + times });
  }
}

function fillGoblet(player: Player, step: number): void {
  const { limitNum } = GemGobletData.basicCfg;
  const saved = player.get(Goblet.stored);
  if (saved < limitNum) player.set(Goblet.stored, Math.min(saved + step, limitNum));
}

function keepStars({ player }: Turn, level: number, star: number): void {
  const stars = [...player.get(Level.stars)];
  while (stars.length < level) stars.push(0);
  stars[level - 1] = Math.max(stars[level - 1], star);
  player.set(Level.stars, stars);
}

function passLevel(turn: Turn, level: number): void {
  const { player, now } = turn;
  player.set(Level.passed, level);
  reachTask(turn, TaskType.reachLevel, level);
  stockShops(player, false, false, false);
  const { chapter } = ChapterData.getChapterInfoById(level);
  if (LevelData.getChapterMaxLevel(chapter)?.id !== level) return;
  announce(turn, Notice.LEVEL, level);
  const gift = LevelGiftData.getGiftCfg(chapter);
  if (gift)
    player.set(LevelGifts.at(gift.id), {
      packageId: gift.id,
      buyFlag: 0,
      endTime: now + GIFT_DAYS * DAY_MS,
    });
}
