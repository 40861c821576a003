import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlayerInput } from '../../../src/battle/core/record/recordModelBase';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { InputType } from '../../../src/battle/mode/playerInputs';
import { Item } from '../../../src/data/items';
import { ChapterData, NO_WINNER, RESULT_PENDING } from '../../../src/data/levelData';
import {
  Camps,
  CardCollection,
  Items,
  Level,
  Mails,
  Money,
  PlayerValues,
  TaskProgress,
  Teams,
  Tower,
} from '../../../src/data/storedValues';
import { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { installBuiltContent } from '../../../tools/battle/content';
import { type Player, play } from '../../../tools/battle/play';
import { RANDOM_PLAYER, SimulatedPlayer } from '../../../tools/battle/simulatedPlayer';
import { Clock } from '../../clock';
import type { Platform } from '../../platform';
import { SqliteCode } from '../../player/sqlite';
import { createTestGame, type TestGame } from '../../testing/game';
import { TaskType } from '../common/counters';
import { grant } from '../common/materials';
import { teamOf } from '../common/strength';
import { isVerifying } from './verifyPool';

let game: TestGame;
let log: string[];
beforeEach(() => {
  installBuiltContent();
  log = [];
  vi.spyOn(console, 'error').mockImplementation((line) => void log.push(String(line)));
  // Makes the battle the same in every run of the test.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  game = createTestGame();
});
afterEach(() => {
  vi.restoreAllMocks();
  game.close();
});

const start = (chapterId: number) => game.ask('MainLevelFightStart', { clientVersion: '', chapterId });
const paramIn = ({ fightStartParam }: Pick<ReturnType<typeof start>, 'fightStartParam'>): BattleConfig =>
  JSON.parse(fightStartParam.getJsonStr()!);
const gzipJson = (end: object): GZipInfoData => new GZipInfoData().setJsonStr(JSON.stringify(end));
const sendEnd = (end: object) => game.ask('PveBattleEnd', { fightEndParam: gzipJson(end) });
const getResults = () => game.pushes('on_PushBattleEnd');
const waitForResults = (count: number): Promise<void> => expect.poll(() => getResults().length).toBe(count);

const NEVER = Number.POSITIVE_INFINITY;
/**
 * Simulates the player's battle and returns the reported result. The player picks cards from tick `from`, and leaves
 * at tick `leaves`.
 */
function endOf(param: BattleConfig, { from = 1, leaves = NEVER } = {}): any {
  const simulated = new SimulatedPlayer(1);
  const player: Player = {
    act(scene, tick) {
      if (tick === leaves)
        scene.battleModel.getModel('recordModel').tryTriggerBtn(PLAYER_CAMP, InputType.leave, 0);
      else if (tick >= from) simulated.act(scene, tick);
    },
  };
  const { pickedCards: _, ...verifiedResult } = play(param, { player }).verifiedResult!;
  return JSON.parse(JSON.stringify(verifiedResult));
}

/** Starts a tower run with five heroes and picks all cards for the first floor. */
function enterTower() {
  const heroes = [101, 201, 301, 401, 501];
  game.change((context) => {
    grant(context, '6:102:1#6:401:1#7:9001:1');
    context.player.set(Teams.byId(0), {
      ...teamOf(context.player),
      heroIdList: [...heroes, 102],
      skillList: [9001],
    });
    context.player.set(Level.lastWonLevel, 20);
  });
  expect(game.ask('TowerStart').result).toBe(0);
  const offerTo = (...heroIdList: number[]): readonly number[] => {
    expect(game.ask('TowerPickBattleHero', { heroIdList }).result).toBe(0);
    return game.player.get(Tower.offeredCards);
  };
  expect(offerTo(102, ...heroes.slice(1))).toEqual(offerTo(...heroes));
  for (let picks = 1; picks <= 5; picks++) {
    const offer = game.player.get(Tower.offeredCards);
    expect(offer).toHaveLength(3);
    expect(game.ask('TowerPickRogueEvent', { rougeEventList: [99] }).result).not.toBe(0);
    expect(game.ask('TowerPickRogueEvent', { rougeEventList: [offer[0]] }).result).toBe(0);
    expect(game.player.get(Tower.pickCount)).toBe(picks);
  }
  const battles = [0.1, 0.5].map((chance) => {
    vi.mocked(Math.random).mockReturnValue(chance);
    return game.ask('TowerBattleStart', { clientVersion: '' });
  });
  expect(paramIn(battles[0]).randInfo).toEqual(paramIn(battles[1]).randInfo);
  return battles[1];
}

describe('a level', () => {
  it('refunds its stamina once if its result isn’t valid after an update', async () => {
    start(1);
    const stamina = (): number => game.player.get(Items.byId(Item.stamina));
    const before = stamina();
    start(1);
    game.restart();
    expect(stamina()).toBeLessThan(before);
    game.game.settings.version = 'next';
    const countMails = (): number => game.player.ids(Mails).length;
    const mailsBefore = countMails();
    for (let visit = 0; visit < 2; visit++) {
      expect(sendEnd({ battleId: 2 }).rewards).toBe('');
      await waitForResults(visit + 1);
      expect([stamina(), countMails()]).toEqual([before, mailsBefore + 1]);
    }
    expect(getResults()[0]).toMatchObject({ battleId: 2, winCamp: NO_WINNER });
    expect(start(1).result).toBe(0);
  });

  it('counts only the newest battle if the end of an earlier one arrives late', async () => {
    const first = endOf(paramIn(start(1)), { leaves: 20 });
    const second = paramIn(start(1));
    const getCurrentBattle = (): number => game.player.get(PlayerValues.runningBattle);
    expect(sendEnd(first).result).toBe(0);
    expect(getCurrentBattle()).toBe(2);
    expect(getResults()).toMatchObject([{ battleId: 1, rewards: '', winCamp: NO_WINNER }]);
    expect(sendEnd({}).result).not.toBe(0);
    sendEnd(endOf(second));
    expect(getCurrentBattle()).toBe(0);
    await waitForResults(2);
    expect(getResults()[1]).toMatchObject({ battleId: 2, winCamp: PLAYER_CAMP });
    expect(game.player.get(Level.lastWonLevel)).toBe(1);
    // Another device may report the end again after the next battle has started.
    start(1);
    expect(sendEnd({ battleId: 2 }).rewards).toBe(getResults()[1].rewards);
    expect([getCurrentBattle(), getResults()[2]]).toEqual([3, getResults()[1]]);
    expect(game.ask('MainLevelTakeAdReward').reward).toBe(getResults()[1].rewards);
    expect(game.ask('MainLevelTakeAdReward').result).not.toBe(0);
  });

  it('is verified, rewarded once and unlocks the next one, even after a server restart', async () => {
    expect(start(2).result).not.toBe(0);
    const end = endOf(paramIn(start(1)));
    expect(end.winCampId).toBe(1);
    game.restart();
    const gold = game.player.get(Money.byId(1));
    sendEnd({ ...end, userCtlData: {}, endFrame: 700 });
    await waitForResults(1);
    expect(log.join()).toContain('battle rejected');
    expect(getResults()[0]).toMatchObject({ battleId: 1, rewards: '', winCamp: NO_WINNER });
    expect(game.player.get(Money.byId(1))).toBe(gold);

    game.ask('SecretScriptRogueEventPick', { rogueEventId: 1 });
    expect(game.player.get(CardCollection.picked(0))).toEqual([]);
    // The record uses the team's power at the start, even if the player changes teams before the verification.
    game.ask('ChangeUsingFormationId', { formationId: 1 });
    sendEnd(end);
    expect(start(1).result).toBe(RESULT_PENDING);
    sendEnd(end);
    await waitForResults(2);
    const paid = game.player.get(Money.byId(1));
    expect(paid).toBeGreaterThan(gold);
    expect(getResults()[1]).toMatchObject({ result: 0, battleId: 1, winCamp: PLAYER_CAMP });
    const picks = Object.values(end.userCtlData.userTriggerBtnInfo as PlayerInput[][])
      .flat()
      .filter(({ btnType }) => btnType === InputType.pickCard);
    expect(game.player.get(TaskProgress.byId(TaskType.pickCards))).toBe(picks.length);
    expect(game.player.get(CardCollection.picked(0)).length).toBeGreaterThan(3);
    game.ask('ChangeUsingFormationId', { formationId: 0 });

    expect(sendEnd(end).rewards).toBe(getResults()[1].rewards);
    expect(getResults()[2]).toEqual(getResults()[1]);
    expect(game.player.get(Money.byId(1))).toBe(paid);
    expect(start(2).result).toBe(0);

    const claim = () => game.ask('MainLevelTakeStarReward', { starRewardId: [1] });
    expect(claim().reward).not.toBe('');
    expect(claim().result).not.toBe(0);
    expect(game.ask('MainLevelTakeChapterReward', { chapterId: [1] }).result).not.toBe(0);
    expect(game.ask('MainLevelSweep').result).not.toBe(0);
    game.player.set(Level.lastWonLevel, 5);
    expect(game.ask('MainLevelSweep').reward).not.toBe('');
    const { fastestPassInfo, minForcePassInfo } = game.ask('MainLevelGetPassInfo', { mainLevel: 1 });
    expect(fastestPassInfo[0].heroInfoList).toHaveLength(4);
    expect(minForcePassInfo[0].battleForce).toBeGreaterThan(0);
  });

  it('is rejected if no cards are picked, but grants the usual reward if the player leaves instead', async () => {
    const param = paramIn(start(1));
    const idleEnd = endOf(param, { from: NEVER });
    const invalidPick = { campId: PLAYER_CAMP, btnType: InputType.pickCard, btnParam: 99 };
    const picks = Object.fromEntries(
      Array.from({ length: idleEnd.endFrame }, (_, i) => [i + 1, [invalidPick]]),
    );
    const lateEnd = endOf(param, { from: 900 });
    expect([idleEnd.winCampId, lateEnd.winCampId]).toEqual([1, 1]);
    for (const end of [idleEnd, { ...idleEnd, userCtlData: { userTriggerBtnInfo: picks } }, lateEnd]) {
      sendEnd(end);
      await expect.poll(() => isVerifying(game.uid)).toBe(false);
    }
    expect(log.map((line) => line.split(': ').at(-1))).toEqual(Array(3).fill('no response at tick 2'));
    await waitForResults(3);
    expect(getResults().map(({ winCamp }) => winCamp)).toEqual(Array(3).fill(NO_WINNER));
    sendEnd(endOf(param, { leaves: 1 }));
    await waitForResults(4);
    expect(getResults()[3]).toMatchObject({ winCamp: ENEMY_CAMP, rewards: expect.stringContaining(':') });
  });

  it('is cancelled and refunded if its end fails each time, but not at the first errors or for a full disk', async () => {
    game.ask('GenGetUserInfo');
    const getStamina = (): number => game.player.get(Items.byId(Item.stamina));
    const before = getStamina();
    const end = endOf(paramIn(start(1)), { leaves: 1 });
    const fullDisk = Object.assign(new Error('disk full'), { errcode: SqliteCode.FULL });
    const reports = [...Array(5).fill(fullDisk), ...Array(4).fill(new Error('no reward'))];
    for (const error of reports) {
      expect([getResults().length, getStamina() === before]).toEqual([0, false]);
      vi.spyOn(ChapterData, 'getChapterReward').mockImplementation(() => {
        throw error;
      });
      sendEnd(end);
      await expect.poll(() => isVerifying(game.uid)).toBe(false);
    }
    expect([getResults()[0]?.winCamp, getStamina()]).toEqual([NO_WINNER, before]);
    expect(start(1).result).toBe(0);
  });

  it('has no result before it can be over', async () => {
    game.game.settings.isDeveloperMode = false;
    const began = Clock.now();
    const end = endOf(paramIn(start(1)));
    const earliestEnd = began + end.endTime;
    Clock.move(earliestEnd - 1000 - Clock.now());
    sendEnd(end);
    await waitForResults(1);
    expect(Clock.now()).toBeGreaterThanOrEqual(earliestEnd);
  });
});

it('battles without the privilege card run at normal speed, unless it is not for sale', () => {
  const getMaxSpeed = () => paramIn(start(1)).modeData!.maxSpeedRatio;
  expect(getMaxSpeed()).toBe(1);
  game.game.settings.host = '0.0.0.0';
  expect(getMaxSpeed()).toBe(3);
  game.game.settings.platform = {} as Platform;
  expect(getMaxSpeed()).toBe(1);
});

it('developers can replay their last battle, and choose options for the next one', async () => {
  const startTestBattle = (...param: string[]): BattleConfig =>
    paramIn(game.ask('CheatOp', { cheatType: 3, param }));
  const end = endOf(startTestBattle('1', 'noSkill'));
  expect(end.rogueJobSkillCards).toEqual({});
  sendEnd(end);
  await waitForResults(1);
  const fetchBattle = (id: number) => game.ask('CheatOp', { cheatType: 5, param: [String(id)] });
  const { fightStartParam, fightEndParam } = fetchBattle(1);
  const inputs = JSON.parse(fightEndParam.getJsonStr()!).userCtlData;
  expect(play(paramIn({ fightStartParam }), { inputs }).verifiedResult).toMatchObject(end);
  expect(fetchBattle(2).result).not.toBe(0);
});

describe('the tower', () => {
  it('continues after a victory, and grants a reward after a defeat', async () => {
    const camps = [1, 2, 3, 4, 5, 6];
    game.change(({ player }) => {
      for (const camp of camps) player.set(Camps.byId(camp), { campLevel: 40 });
    });
    sendEnd(endOf(paramIn(enterTower())));
    expect(game.ask('TowerBattleStart', { clientVersion: '' }).result).not.toBe(0);
    await waitForResults(1);
    expect(getResults()[0]).toMatchObject({ winCamp: PLAYER_CAMP, rewards: '' });
    expect(
      [Tower.state, Tower.round, Tower.pickCount].map((storedValue) => game.player.get(storedValue)),
    ).toEqual([2, 1, 0]);

    const nextBattle = paramIn(game.ask('TowerBattleStart', { clientVersion: '' }));
    expect(nextBattle.modeData).toMatchObject({ chapterId: 2, floor: 2, maxFloor: 1 });
    sendEnd(endOf(nextBattle, { leaves: 20 }));
    await waitForResults(2);
    expect(getResults()[1].rewards).not.toBe('');
    expect(
      [Tower.state, Tower.highestFloor, Tower.round].map((storedValue) => game.player.get(storedValue)),
    ).toEqual([1, 2, 0]);
  });

  it('is replayed identically from its record, including tactics and swaps', () => {
    const param = paramIn(enterTower());
    const first = play(param, { player: new SimulatedPlayer(7, RANDOM_PLAYER) });
    expect(first.errors).toEqual([]);
    expect(Object.keys(first.inputs?.userTriggerBtnInfo ?? {}).length).toBeGreaterThan(3);
    expect(play(param, { inputs: first.inputs }).hash).toBe(first.hash);
  });
});
