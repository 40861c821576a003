// The tower: a run climbs floor by floor until the first defeat.

import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import { createSkillRecord } from '../../../src/battle/mode/playerRoles';
import { FeatureId } from '../../../src/data/features';
import { ChallengeAbyssData } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import { Tower, TowerState } from '../../../src/data/storedValues';
import { rowsOf, splitNumbers } from '../../../src/data/tables';
import type { TransactionContext } from '../../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import { addTaskProgress, TaskType } from '../common/counters';
import { grant, pay } from '../common/materials';
import { requireFeatureUnlocked } from '../common/modules';
import { broadcastNotice, Notice } from '../common/notices';
import { pickRandom } from '../common/random';
import type { VerifiedResult } from './battleReplay';
import { addToCollection } from './cards';
import { startBattle } from './currentBattle';
import { addBattleProgress } from './levelEnd';
import { getTeamHeroes, getTrainingCampCards } from './playerCamp';
import { drawCards, seedFrom, summonCardOf } from './towerOffers';

/** The zone is notified of records that pass a multiple of this number of floors. */
const ANNOUNCED_FLOORS = 5;

/**
 * State of a tower run: `record` is the highest floor before it, `round` the number of floors won, and `pickCount` the
 * number of card choices made before the next floor.
 */
type TowerRun = ReturnType<typeof readRun>;
type MonsterSkill = TowerRun['monsterSkills'][number];

function readRun(player: Player) {
  return {
    state: player.get(Tower.state),
    record: player.get(Tower.highestFloor),
    round: player.get(Tower.round),
    pickCount: player.get(Tower.pickCount),
    offer: player.get(Tower.offeredCards),
    pickedCards: player.get(Tower.pickedCards),
    monsterSkills: player.get(Tower.monsterSkills),
    heroes: player.get(Tower.heroes),
  };
}
/** Returns the current floor. Runs start one floor below the record. */
const getCurrentFloor = ({ record, round }: TowerRun): number => record + round - (record > 1 ? 1 : 0);

/** Returns the floor whose table row applies. Floors above the last row repeat it with stronger monsters. */
function tableFloorOf(run: TowerRun): number {
  const lastTableFloor = ChallengeAbyssData.chapterTowerCfgs.at(-1)!.chapter;
  return Math.min(getCurrentFloor(run), lastTableFloor);
}
function saveRun(player: Player, run: TowerRun): void {
  player.set(Tower.state, run.state);
  player.set(Tower.highestFloor, run.record);
  player.set(Tower.round, run.round);
  player.set(Tower.pickCount, run.pickCount);
  player.set(Tower.offeredCards, run.offer);
  player.set(Tower.pickedCards, run.pickedCards);
  player.set(Tower.monsterSkills, run.monsterSkills);
  player.set(Tower.heroes, run.heroes);
  player.set(Tower.tableFloor, tableFloorOf(run));
}
/** Updates the floor that the client shows, because a new version of the game may have added floors. */
export function updateShownFloor(player: Player): void {
  if (player.has(Tower.tableFloor)) player.set(Tower.tableFloor, tableFloorOf(readRun(player)));
}
/** Progress of a run that has just begun. The player's record and heroes stay. */
const EMPTY_RUN = { round: 0, pickCount: 0, offer: [], pickedCards: [], monsterSkills: [] };

/** `rogueTimes` lists the number of card choices before each floor of a run. */
const hasPicksLeft = ({ round, pickCount }: TowerRun): boolean =>
  pickCount < (splitNumbers(ChallengeAbyssData.constantCfg.rogueTimes)[round] ?? 0);

function drawOffer(player: Player, run: TowerRun): void {
  if (!hasPicksLeft(run)) {
    run.offer = [];
    return;
  }
  run.offer = drawCards({
    heroes: run.heroes,
    unlockedCards: getTrainingCampCards(player),
    pickedCards: run.pickedCards,
    seed: seedFrom(player.state.towerSeed, run.round, run.pickCount),
  });
}
function requireRun(player: Player): TowerRun {
  const run = readRun(player);
  if (run.state !== TowerState.running) throwRequestError('no run is active');
  return run;
}

export const towerHandlers = {
  TowerStart(context) {
    requireFeatureUnlocked(context.player, FeatureId.ChallengeAbyss);
    const run = readRun(context.player);
    if (run.state === TowerState.running) throwRequestError('a run is already active');
    pay(context, ChallengeAbyssData.constantCfg.item);
    context.player.state.towerSeed = Math.random();
    saveRun(context.player, { ...run, ...EMPTY_RUN, state: TowerState.running });
  },

  TowerPickBattleHero({ player }, { heroIdList }) {
    const run = requireRun(player);
    const team = getTeamHeroes(player);
    const heroes = [...new Set(heroIdList)];
    if (heroes.length !== ChallengeAbyssData.constantCfg.heroNum)
      throwRequestError(`${heroes.length} heroes`);
    if (!heroes.every((id) => team.includes(id))) throwRequestError('a hero is not in the team');
    run.heroes = heroes;
    // Changing heroes doesn't change the offered cards, so that players can't reroll them.
    if (run.offer.length === 0) drawOffer(player, run);
    saveRun(player, run);
  },

  TowerPickRogueEvent(context, { rougeEventList: cards }) {
    const { player } = context;
    const run = requireRun(player);
    if (!hasPicksLeft(run) || run.heroes.length === 0) throwRequestError('no card can be picked now');
    const requiredCount = Math.min(ChallengeAbyssData.constantCfg.roguePick, run.offer.length);
    if (new Set(cards).size !== requiredCount || cards.length !== requiredCount)
      throwRequestError(`${cards.length} cards`);
    if (!cards.every((id) => run.offer.includes(id))) throwRequestError('a card that was not offered');
    run.pickedCards = [...run.pickedCards, ...cards];
    addToCollection(context, cards);
    run.pickCount++;
    drawOffer(player, run);
    saveRun(player, run);
  },

  TowerBattleStart(context) {
    const { player } = context;
    const run = requireRun(player);
    const team = getTeamHeroes(player);
    if (run.heroes.length === 0 || !run.heroes.every((id) => team.includes(id)))
      throwRequestError('pick heroes first');
    const modeData = {
      // Row with the monsters, which the floors above the last row share.
      chapterId: tableFloorOf(run),
      floor: getCurrentFloor(run),
      maxFloor: run.record,
      monsterSkillInfoList: run.monsterSkills.map(({ skillId, skillLevel }) =>
        createSkillRecord(skillId, skillLevel),
      ),
    };
    // The cards that summon the heroes count as picked, too.
    const pickedCards = [...run.heroes.map(summonCardOf), ...run.pickedCards];
    return {
      fightStartParam: startBattle(context, {
        modeType: ModeType.tower,
        modeData,
        heroes: [...run.heroes],
        pickedCards,
        // A fixed seed, so that reloading the page doesn't lead to a different battle.
        seed: seedFrom(player.state.towerSeed, run.round),
      }),
    };
  },
} satisfies RequestHandlers;

/**
 * Continues with the next floor after a victory. Otherwise ends the run and grants a reward, which depends on
 * the number of new floors.
 */
export function endFloor(context: TransactionContext, result: VerifiedResult): string {
  const { player } = context;
  const run = readRun(player);
  addBattleProgress(context, result);
  addTaskProgress(context, TaskType.climbTower);
  if (result.winCampId === PLAYER_CAMP) {
    saveRun(player, {
      ...run,
      round: run.round + 1,
      pickCount: 0,
      offer: [],
      monsterSkills: strengthenMonsters(run.monsterSkills),
    });
    return '';
  }
  const floor = getCurrentFloor(run);
  if (Math.floor(floor / ANNOUNCED_FLOORS) > Math.floor(run.record / ANNOUNCED_FLOORS))
    broadcastNotice(context, Notice.TOWER, floor);
  saveRun(player, { ...run, ...EMPTY_RUN, state: TowerState.idle, record: Math.max(run.record, floor) });
  const reward = ChallengeAbyssData.getChapterReward(Math.max(0, floor - run.record));
  return reward ? grant(context, reward.bonusWrapperToString()) : '';
}

/** Gives the monsters of the next floor a random new skill, or raises its level. */
function strengthenMonsters(skills: readonly MonsterSkill[]): readonly MonsterSkill[] {
  const skillId = pickRandom(rowsOf('towerExtraSkill').map((row) => Number(row.skillId)));
  // The table may be empty.
  if (!skillId) return skills;
  const existingSkill = skills.find((skill) => skill.skillId === skillId);
  if (!existingSkill) return [...skills, { skillId, skillLevel: 1 }];
  return skills.map((skill) =>
    skill === existingSkill ? { skillId, skillLevel: skill.skillLevel + 1 } : skill,
  );
}
