import { expect, it } from 'vitest';
import { DAY_MS } from '../../src/base/dateUtil';
import { ModuleOpenData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { ChallengeAbyssData } from '../../src/data/levelData';
import { PaidCardType } from '../../src/data/products';
import { FriendOp } from '../../src/data/social';
import { Level, PaidCards } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { badges, type LeafName } from '../../src/game/badges/badges';
import { screenTable } from '../../src/game/registry/screenTable';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { isFeatureUnlocked } from '../../src/game/services/moduleOpenService';
import { countOf, grant, pay } from '../rules/common/materials';
import { BADGE_ACTIONS, getBadgeLeaves, isLit } from '../testing/badges';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';

const game = createTestGame();
const client = startClient(game);

/** Number of levels to play. Every third one starts a new day. */
const STEPS = 60;
/** Money, materials for all camps, an equipment item and a gem. */
const ITEMS = '1:1:100000#1:2:10000#2:101:500#2:102:500#2:103:500#2:104:500#2:105:500#10:15:1#11:11:1';
const MAX_ROUNDS = 40;
/** Badges that this player never sees, that need several actions, or that another action clears first. */
const NOT_CLEARED: LeafName[] = [
  'MINECAVE_BTN_ITEM',
  'FIRST_PAY',
  'TODAY_SIGN_IN',
  'PERMITS_PHYSICAL',
  'HERO_TACTICS',
  'CHALLENGEABYSS',
  'BATTLE_ROGUE_SKILL',
  'GEM_INLAY',
  'FRIENDPHYSICAL',
  'CHAT',
];

it('shown badges lead to actions that the server grants, through the campaign', () => {
  const leaves = getBadgeLeaves();
  game.join('requester').ask('FriendOperate', { userId: game.uid, opType: FriendOp.apply });
  game.change(({ player, now }) =>
    player.set(PaidCards.byId(PaidCardType.month), { endTime: now + 30 * DAY_MS, lastTakeRewardTime: 0 }),
  );
  const faults: string[] = [];
  for (const { rogueSkillId } of rowsOf('scriptSetting'))
    serviceOf('BattleRogueSkillService').SecretScriptRogueEventPick(Number(rogueSkillId));
  const shouldBeLit = ({ name, item, badge }: (typeof leaves)[number]): boolean => {
    const path = typeof badge.path === 'function' ? badge.path(item ?? 0) : badge.path;
    return (
      (path.every((id) => isFeatureUnlocked(id)) && badge.isActive!(item ?? 0)) ||
      leaves.some(
        (each) =>
          each.badge.parent === name &&
          each.badge.parentInstanceId?.(each.item ?? 0) === item &&
          shouldBeLit(each),
      )
    );
  };
  const clearedBadges = new Set<string>();
  const checkBadges = (step: number): void => {
    for (const leaf of leaves) {
      const { name, item } = leaf;
      const expected = shouldBeLit(leaf);
      if (expected !== isLit(name, item))
        faults.push(`level ${step}: ${name} ${item ?? ''} should be ${expected}`);
    }
  };
  for (let step = 0; step <= STEPS; step++) {
    const level = Math.round((step * getLastLevel()) / STEPS);
    game.change((context) => {
      context.player.set(Level.lastWonLevel, level);
      grant(context, ITEMS);
    });
    client.wait(step % 3 === 2 ? DAY_MS : 0);
    checkBadges(level);
    for (const { name, item } of leaves) {
      if (!isLit(name, item)) continue;
      client.rejected.length = 0;
      BADGE_ACTIONS[name](item ?? 0);
      client.frames(1);
      if (!isLit(name, item)) clearedBadges.add(name);
      if (client.rejected.length > 0) faults.push(`level ${level}: ${name} ${item ?? ''} is rejected`);
    }
    client.wait();
    checkBadges(level);
  }
  expect(faults).toEqual([]);
  const otherBadges = leaves.filter(({ name }) => !clearedBadges.has(name)).map(({ name }) => name);
  expect([...new Set(otherBadges)]).toEqual(NOT_CLEARED);

  // Use up tools and tower tickets, because their badges only disappear then.
  const usedItems = `${[7, 8, 9, 10].map((tool) => `2:${tool}`).join('#')}#${ChallengeAbyssData.constantCfg.item}`;
  const useUp = (): void =>
    game.change((context) => {
      for (const [type, id] of usedItems.split('#').map((text) => text.split(':').map(Number)))
        if (countOf(context.player, type, id) > 0)
          pay(context, `${type}:${id}:${countOf(context.player, type, id)}`);
    });
  const getShownBadges = () => leaves.filter(({ name, item }) => isLit(name, item));
  for (let round = 0; round < MAX_ROUNDS && getShownBadges().length > 0; round++) {
    for (const { name, item } of getShownBadges()) BADGE_ACTIONS[name](item ?? 0);
    useUp();
    client.wait();
  }
  expect(getShownBadges().map(({ name }) => name)).toEqual([]);
});

it('a screen unlocks together with its first page, and all badge IDs exist', () => {
  const levelOf = (id: FeatureId): number =>
    Number(ModuleOpenData.getInfoById(id)?.conditions.split(':')[1] ?? 0);
  const hosts = new Set(
    screenTable.flatMap(({ parent }) => (parent && parent !== FeatureId.Lobby ? parent : [])),
  );
  const lateScreens = [...hosts].flatMap((host) => {
    const first = screenTable.find(({ parent }) => parent === host)!;
    return levelOf(first.id) > levelOf(host) ? `${first.name} opens later than its screen` : [];
  });
  const unknownBadges = ModuleOpenData.getAllModuleList().flatMap(({ redId }) =>
    redId && !(redId in badges) ? `${redId} is no badge` : [],
  );
  expect([...lateScreens, ...unknownBadges]).toEqual([]);
});
