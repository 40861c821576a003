// The tower of the abyss: a run goes up floor by floor until it is lost.

import { PLAYER } from '../../../src/battle/define/camps';
import { skillOf } from '../../../src/battle/mode/fighters';
import { Tower, TowerState } from '../../../src/data/cells';
import { ModuleId } from '../../../src/data/features';
import { ChallengeAbyssData } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import { rowsOf, splitNumbers } from '../../../src/data/tables';
import type { TransactionContext } from '../../net/requestContext';
import { type Rules, refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { countTask, TaskType } from '../common/counters';
import { grant, pay } from '../common/materials';
import { requireOpen } from '../common/modules';
import { broadcastNotice, Notice } from '../common/notices';
import type { VerifiedEnd } from './battleReplay';
import { addToCollection } from './cards';
import { countFight } from './levelEnd';
import { startBattle } from './open';
import { campCards, teamHeroes } from './side';
import { drawCards, seedFrom, summonCardOf } from './towerOffers';

/** Every fifth floor is told to everybody. */
const ANNOUNCED_FLOOR_STEP = 5;

type Run = ReturnType<typeof runOf>;
type MonsterSkill = Run['monsterSkills'][number];

function runOf(player: Player) {
  return {
    state: player.get(Tower.state),
    top: player.get(Tower.top),
    round: player.get(Tower.round),
    picks: player.get(Tower.picks),
    offer: player.get(Tower.offer),
    picked: player.get(Tower.picked),
    monsterSkills: player.get(Tower.monsterSkills),
    heroes: player.get(Tower.heroes),
  };
}
/** A run begins one floor below the highest one. */
const floorOf = ({ top, round }: Run): number => top + round - (top > 1 ? 1 : 0);

/** Above the last floor of the tables the last one comes again, ever stronger. */
function chapterOf(run: Run): number {
  const last = ChallengeAbyssData.chapterTowerCfgs.at(-1)!.chapter;
  return Math.min(floorOf(run), last);
}
function saveRun(player: Player, run: Run): void {
  player.set(Tower.state, run.state);
  player.set(Tower.top, run.top);
  player.set(Tower.round, run.round);
  player.set(Tower.picks, run.picks);
  player.set(Tower.offer, run.offer);
  player.set(Tower.picked, run.picked);
  player.set(Tower.monsterSkills, run.monsterSkills);
  player.set(Tower.heroes, run.heroes);
  player.set(Tower.chapter, chapterOf(run));
}
/** After an update the tower may have more floors. */
export function updateChapter(player: Player): void {
  if (player.has(Tower.chapter)) player.set(Tower.chapter, chapterOf(runOf(player)));
}
const emptyRun = { round: 0, picks: 0, offer: [], picked: [], monsterSkills: [] };

const hasPicksLeft = ({ round, picks }: Run): boolean =>
  picks < (splitNumbers(ChallengeAbyssData.constantCfg.rogueTimes)[round] ?? 0);

function drawOffer(player: Player, run: Run): void {
  const luck = seedFrom(player.profile.towerSeed, run.round, run.picks);
  run.offer = hasPicksLeft(run) ? drawCards(run.heroes, campCards(player), run.picked, luck) : [];
}
function requireRun(player: Player): Run {
  const run = runOf(player);
  if (run.state !== TowerState.running) refuse('no run has begun');
  return run;
}

export const towerRules = {
  TowerStart(context) {
    requireOpen(context.player, ModuleId.ChallengeAbyss);
    const run = runOf(context.player);
    if (run.state === TowerState.running) refuse('the run goes on already');
    pay(context, ChallengeAbyssData.constantCfg.item);
    context.player.profile.towerSeed = Math.random();
    saveRun(context.player, { ...run, ...emptyRun, state: TowerState.running });
  },

  TowerPickBattleHero({ player }, { heroIdList }) {
    const run = requireRun(player);
    const team = teamHeroes(player);
    const heroes = [...new Set(heroIdList)];
    if (heroes.length !== ChallengeAbyssData.constantCfg.heroNum) refuse(`${heroes.length} heroes`);
    if (!heroes.every((id) => team.includes(id))) refuse('somebody is not in the team');
    run.heroes = heroes;
    // The offered cards stay when other heroes are chosen: else one could change heroes until better cards come.
    if (run.offer.length === 0) drawOffer(player, run);
    saveRun(player, run);
  },

  TowerPickRogueEvent(context, { rougeEventList: cards }) {
    const { player } = context;
    const run = requireRun(player);
    if (!hasPicksLeft(run) || run.heroes.length === 0) refuse('no card is to be picked now');
    const wanted = Math.min(ChallengeAbyssData.constantCfg.roguePick, run.offer.length);
    if (new Set(cards).size !== wanted || cards.length !== wanted) refuse(`${cards.length} cards`);
    if (!cards.every((id) => run.offer.includes(id))) refuse('a card that was not offered');
    run.picked = [...run.picked, ...cards];
    addToCollection(context, cards);
    run.picks++;
    drawOffer(player, run);
    saveRun(player, run);
  },

  TowerBattleStart(context) {
    const { player } = context;
    const run = requireRun(player);
    const team = teamHeroes(player);
    if (run.heroes.length === 0 || !run.heroes.every((id) => team.includes(id))) refuse('pick heroes first');
    const modeData = {
      chapterId: chapterOf(run),
      floor: floorOf(run),
      maxFloor: run.top,
      monsterSkillInfoList: run.monsterSkills.map(({ skillId, skillLevel }) => skillOf(skillId, skillLevel)),
    };
    const picked = [...run.heroes.map(summonCardOf), ...run.picked];
    return {
      fightStartParam: startBattle(context, {
        modeType: ModeType.tower,
        modeData,
        heroes: [...run.heroes],
        picked,
        // Whoever loads the page anew instead of losing finds the same battle.
        seed: seedFrom(player.profile.towerSeed, run.round),
      }),
    };
  },
} satisfies Rules;

/** Goes on to the next floor, or ends the run and pays for it: more when several floors were new to the player. */
export function endFloor(context: TransactionContext, end: VerifiedEnd): string {
  const { player } = context;
  const run = runOf(player);
  countFight(context, end);
  countTask(context, TaskType.climbTower);
  if (end.winCampId === PLAYER) {
    saveRun(player, {
      ...run,
      round: run.round + 1,
      picks: 0,
      offer: [],
      monsterSkills: strengthenMonsters(run.monsterSkills),
    });
    return '';
  }
  const floor = floorOf(run);
  if (Math.floor(floor / ANNOUNCED_FLOOR_STEP) > Math.floor(run.top / ANNOUNCED_FLOOR_STEP))
    broadcastNotice(context, Notice.TOWER, floor);
  saveRun(player, { ...run, ...emptyRun, state: TowerState.resting, top: Math.max(run.top, floor) });
  const reward = ChallengeAbyssData.getChapterReward(Math.max(0, floor - run.top));
  return reward ? grant(context, reward.bonusWrapperToString()) : '';
}

/** After every floor the monsters learn another skill, or one that they have gets stronger. */
function strengthenMonsters(skills: readonly MonsterSkill[]): readonly MonsterSkill[] {
  const ids = rowsOf('towerExtraSkill').map(({ skillId }) => Number(skillId));
  const skillId = ids[Math.floor(Math.random() * ids.length)];
  if (!skillId) return skills;
  const known = skills.find((skill) => skill.skillId === skillId);
  if (!known) return [...skills, { skillId, skillLevel: 1 }];
  return skills.map((skill) => (skill === known ? { skillId, skillLevel: skill.skillLevel + 1 } : skill));
}
