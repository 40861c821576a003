import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { CardKind } from '../../data/cardData';
import { Attr } from '../../data/props';
import { sanitizeBattleConfig } from '../define/battleConfigCheck';
import { ENEMY_CAMP, PLAYER_CAMP } from '../define/camps';
import { AIType, type RoleInfoRecord, SkillType, SpecialJob } from '../define/info/roleRecord';
import { PveShareHeroSkillPlugin } from '../mode/heroPlugins';
import { createBattleConfig, createRoleRecord, installTestTables, TestBattle } from '../testing/testBattle';
import { BattleGeneralUtils } from './battleGeneralUtils';
import type { HeroModel } from './heroModel';
import { type InfoModel, setBattleSettings } from './infoModel';
import { ConditionParser } from './rogue/conditionParser';
import type { RogueModel } from './rogue/rogueModel';
import { SkillModel } from './skillModel';

const card = (id: number, overrides: object = {}) => ({
  id,
  cardType: CardKind.skill,
  icon: '0',
  job: -1,
  useNum: -1,
  weight: 100,
  group: id,
  ...overrides,
});
const cards = [
  card(1, { cardType: CardKind.hero, icon: '501' }),
  card(2, { useNum: 1, weightIncrease: 5, weightIncreaseSpecial: '3:10#5:20' }),
  card(3, { job: 4 }),
  card(4, { condition: 'has_group==2' }),
  card(5, { unlock: -1, weightSpecial: '5:0', weightIncrease: 7 }),
  card(6, { condition: 'hero_lv>=501#3||house_hp<1#50' }),
];
const hero = { id: 9, defineId: 501, quality: 1, level: 1, star: 1, dispatchTime: 5000, dispatchNum: 1 };

beforeEach(() => {
  installTestTables({
    rogueOptionSetting: cards,
    battlePtSetting: [10, 30].map((needBattlePt, i) => ({ id: i + 1, needBattlePt })),
    chapterSetting: [{ id: 5 }, { id: 6, flag: 1 }],
    barrierConstantSetting: [{ adFreshTime: 2 }],
  });
  setErrorSink(vi.fn());
});

function startBattle(
  rogueEventList: number[] | undefined,
  chapterId = 5,
): [TestBattle, RogueModel, HeroModel] {
  const param = createBattleConfig([
    { id: 1, hero, job: 2 },
    { id: 2, job: SpecialJob.house, x: 500 },
  ]);
  Object.assign(param, { modeData: { chapterId }, specialRuleList: [] });
  param.campInfo[PLAYER_CAMP].rogueEventList = rogueEventList;
  const battle = new TestBattle(param);
  const { battleModel } = battle.scene;
  return [battle, battleModel.getModel('cardModel'), battleModel.getModel('heroModel')];
}
const idsOf = (offer: readonly ({ id: number } | undefined)[]) =>
  offer.map((offeredCard) => offeredCard?.id ?? 0);
const sorted = (ids: number[]): number[] => [...ids].sort((a, b) => a - b);

describe('cards', () => {
  it('are not offered without a list, and an empty list offers the common ones', () => {
    const offered = (list?: number[]): number[] => {
      const [, rogue] = startBattle(list);
      rogue.nextRogueTime();
      return idsOf(rogue.buildCards());
    };
    expect(offered()).toEqual([0, 0, 0]);
    expect(offered([])).toEqual([5, 0, 0]);
  });

  it('report the progress towards each offer, starting at 0', () => {
    const [, rogue] = startBattle([]);
    const progress = [0, 5_000, 10_000].map((now) => rogue.getOfferProgress(now));
    rogue.nextRogueTime();
    expect([...progress, ...[10_000, 25_000].map((now) => rogue.getOfferProgress(now))]).toEqual([
      0, 0.5, 1, 0, 0.75,
    ]);
  });

  it('offer heroes first, then cards that match the heroes and earlier picks', () => {
    const [battle, rogue, heroes] = startBattle([1, 2, 3, 4, 6]);
    expect(sorted(idsOf(rogue.buildCards()))).toEqual([0, 0, 1]);
    rogue.nextRogueTime();
    // No hero is deployed yet, so other cards would be useless.
    expect(sorted(idsOf(rogue.buildCards()))).toEqual([0, 0, 1]);
    heroes.awakeHero(501);
    expect(heroes.isAwakedJob(PLAYER_CAMP, 2)).toBe(true);
    expect(sorted(idsOf(rogue.buildCards()))).toEqual([1, 2, 5]);
    rogue.useCard(idsOf(rogue.getCards()).indexOf(2));
    // Card 2 is used up, and its group has unlocked card 4.
    expect(sorted(idsOf(rogue.buildCards()))).toEqual([1, 4, 5]);
    battle.info(2).setBaseValue(Attr.hp, 400);
    rogue.setMaxCardNum(5);
    expect(sorted(idsOf(rogue.refreshCard()))).toEqual([0, 1, 4, 5, 6]);
    expect(rogue.canRefreshCard).toBe(false);
    expect(rogue.specialRule.getData('addtional_battle_ad_fresh_rogue_num')).toBe(2);
  });

  it('are drawn by weight, which grows after each pick', () => {
    const [battle, rogue] = startBattle([2]);
    rogue.nextRogueTime();
    rogue.setMaxCardNum(1);
    // In chapter 5, card 5 has a weight of 0, and 7 after a pick. Card 2 then has 120.
    battle.mockRandom(0.999, 0.999);
    expect(idsOf(rogue.buildCards())).toEqual([2]);
    rogue.useCard(5);
    expect(idsOf(rogue.buildCards())).toEqual([5]);
  });

  it('come in a fixed order in some chapters', () => {
    const [, rogue] = startBattle([1, 2, 3, 4], 6);
    expect(idsOf(rogue.buildCards())).toEqual([1, 2, 3]);
    expect(idsOf(rogue.refreshCard())).toEqual([1, 2, 3]);
    rogue.useCard(0);
    expect(idsOf(rogue.buildCards())).toEqual([4, 5, 0]);
  });

  it('conditions can have a parameter', () => {
    const term = { type: 'hero_lv', mathType: '>=', param: '3', value: 10 };
    expect(ConditionParser.me.parseExpFirst('hero_lv >= 3#10 || a>1')).toEqual(term);
    const getCondData = vi.fn(() => 10);
    expect(ConditionParser.me.getExpResult(term, { getCondData })).toBe(true);
    expect(getCondData).toHaveBeenCalledWith('hero_lv', 10, '3');
  });

  it.each([
    ['a==3||a==4&&b>0', { a: 4, b: 1 }, true],
    ['a==3||a==4&&b>0', { a: 4, b: 0 }, false],
    ['a > 1', { a: 1 }, false],
    ['', {}, true],
    ['a=1', { a: 1 }, false],
  ])('conditions: %s of %j', (text, values: Record<string, number>, expected) => {
    expect(new ConditionParser().getResult(text, { getCondData: (type) => values[type] })).toBe(expected);
  });
});

it('awakens heroes from the centre outwards, and sends copies at their interval', () => {
  const param = createBattleConfig([]);
  param.campInfo[PLAYER_CAMP].roleInfoList = [1, 2, 3, 4, 5, 6].map((id) =>
    createRoleRecord({ id, job: id, hero: { ...hero, defineId: id } }),
  );
  const heroes = new TestBattle(param).scene.battleModel.getModel('heroModel');
  for (const id of [1, 2, 3, 4, 5, 6]) heroes.awakeHero(id);
  expect(heroes.getAwakeJobHeroIds(0, PLAYER_CAMP)).toEqual([4, 2, 1, 3, 5]);
  expect(heroes.getAwakedNum(PLAYER_CAMP)).toBe(5);
  const first = heroes.getHero(1)!;
  expect([first.tick(3000), first.tick(3000), first.curTime]).toEqual([false, true, 1000]);
  first.changeDispatchTime(-20000);
  expect([first.tick(1), first.curTime]).toEqual([true, 0]);
});

it('shares skills of awakened heroes with awakened heroes of another job, and with their roles', () => {
  const skill = { skillId: 7, skillType: SkillType.ability, isShared: 1, job: '3' };
  const battle = new TestBattle([
    { id: 1, job: 2, hero, skills: [skill] },
    { id: 2, job: 3, hero: { ...hero, defineId: 502 } },
    { id: 3, job: 3, hero: { ...hero, defineId: 503 } },
  ]);
  const { battleModel } = battle.scene;
  const heroes = battleModel.getModel('heroModel');
  for (const id of [501, 502]) heroes.awakeHero(id);
  new PveShareHeroSkillPlugin(battleModel).shareAmongDeployed();
  const hasSkill = [502, 503].map((id) => heroes.getHero(id)!.skillInfoCntlr.hasSkillId(7));
  expect(hasSkill).toEqual([true, false]);
  battle.tick();
  expect(battle.skills.getRoleSkillInfo(2, 7)).toBeDefined();
});

it('expands names of avatars and scripts to paths, and adds bonuses that can be serialized', () => {
  installTestTables({
    unitRepressionSetting: [{ id: 1, attackJob: '3', damageAdd: 500, type: '2#4', damageReduce: 100 }],
  });
  const role: RoleInfoRecord = createRoleRecord({
    id: 1,
    skills: [{ skillId: 1, timelinePath: 'attack' }],
    define: { avatarPath: 'knight' },
  });
  BattleGeneralUtils.fixRoleInfo(role);
  expect(role.defineData.avatarPath).toBe('res/battle/role/knight/knight.json');
  expect(role.skillInfo!.skillInfoList[0].timelinePath).toBe('res/battle/role/knight/attack.json');
  expect(JSON.parse(JSON.stringify(role)).defineData.repression).toEqual({
    job: 1,
    damageAdd: { 3: 500 },
    damageReduce: { 2: 100, 4: 100 },
  });
});

it('stores inputs of skills with a position, a target or both', () => {
  const skills = new SkillModel();
  const pos = { x: 120, y: 450 };
  for (const param of [{}, { pos }, { pos, targetId: 7 }, { targetId: 7 }])
    expect(skills.readSkillUseParamData(skills.writeSkillUseParam(3001, param.pos, param.targetId))).toEqual({
      skillId: 3001,
      param,
    });
});

it('stores the chosen speed for later battles', () => {
  const settings = new Map<number, number>();
  setBattleSettings(() => ({
    getOrDefault: (key, fallback) => settings.get(key) ?? fallback,
    updateSetting: (key, value) => void settings.set(key, value),
  }));
  const getInfoModel = (): InfoModel => new TestBattle([{ id: 1 }]).scene.battleModel.getModel('infoModel');
  const infoModel = getInfoModel();
  expect(infoModel.getSpeedUpState()).toBe(1);
  infoModel.setSpeedUpState(2);
  expect([infoModel, getInfoModel()].map((model) => model.getSpeedUpState())).toEqual([2, 2]);
  setBattleSettings(() => null);
});

describe('invalid battle configurations', () => {
  /** Deterministic random numbers, so that failures can be reproduced. */
  const createRandom = (seed: number) => () => {
    seed = (seed * 48271) % 2147483647;
    return seed / 2147483647;
  };
  const INVALID_VALUES = [
    undefined,
    null,
    Number.NaN,
    Number.POSITIVE_INFINITY,
    -1e300,
    'x',
    '',
    {},
    [],
    [null],
    true,
    0,
  ];

  /** Replaces a random field of the object, or of an object within it. */
  function corruptField(node: any, random: () => number): void {
    const keys = Object.keys(node);
    if (keys.length === 0) return;
    const key = keys[Math.floor(random() * keys.length)];
    const child = node[key];
    if (typeof child === 'object' && child !== null && random() < 0.85) corruptField(child, random);
    else node[key] = structuredClone(INVALID_VALUES[Math.floor(random() * INVALID_VALUES.length)]);
  }

  it('are rejected or repaired, and all properties stay finite', () => {
    const random = createRandom(7);
    let played = 0;
    for (let i = 0; i < 1500; i++) {
      const param = createBattleConfig([
        { id: 1, ai: AIType.walking, hero, x: 200, y: 300, skills: [{ skillId: 1, skillParams: '1#2' }] },
        {
          id: -1,
          camp: ENEMY_CAMP,
          ai: AIType.walking,
          x: 200,
          y: 200,
          define: { repression: { job: 1, damageAdd: { 1: 5 } } },
        },
      ]);
      Object.assign(param, { timeScale: 1, modeData: { chapterId: 5 }, specialRuleList: [] });
      for (let changes = 1 + Math.floor(random() * 4); changes > 0; changes--) corruptField(param, random);
      try {
        sanitizeBattleConfig(param);
      } catch {
        continue;
      }
      played++;
      const battle = new TestBattle(param).tick(6);
      for (const role of battle.roles.getRoles()) {
        const info = role.getInfo();
        const { x, y } = info.getPosition();
        const values = [x, y, info.speed, info.dir, info.maxSpeed, info.atk];
        info.forEachProp((_id, value) => void values.push(value));
        if (!values.every(Number.isFinite)) expect.fail(`${i}: ${values} of ${JSON.stringify(param)}`);
      }
      battle.scene.dispose();
    }
    expect(played).toBeGreaterThan(700);
  });
});
