// Compares summaries of some battles with a reviewed snapshot, testing/battleSummaries.txt, and the waves, cards and
// heroes of a level and a tower floor with testing/progress.txt. The battles use stored content,
// testing/battleSummaries.data, so that only changed rules affect them. After an intended change: npx vitest run
// tools/battle/battleSummaries.test.ts -u. To update the content, delete battleSummaries.data first.

import fs from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'fflate';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { AppEvent } from '../../src/base/events';
import { gunzipText } from '../../src/base/gzipUtils';
import type { CampId } from '../../src/base/ids';
import type { BattleEvents } from '../../src/battle/core/scene/battleDispatcher';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { setClientVersion } from '../../src/battle/model/recordModel';
import { BattleTranscript } from '../../src/battle/testing/transcript';
import { installBuiltContent } from './content';
import { installContent } from './install';
import { play } from './play';
import { createLevelParam, RANDOM_PLAYER, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { createDuelParam } from './testing/duel';
import { createTowerParam } from './tower';

const FOLDER = path.join(import.meta.dirname, 'testing');
const CONTENT_FILE = path.join(FOLDER, 'battleSummaries.data');
const BATTLE_TABLES =
  /attribute|battlePt|barrier|chapter|monster|tower|rogue|skill|unit|hero|building|dungeon|constant|initialize/i;
const SLICE_MS = 20_000;
const MAX_TICKS = 1500;

if (!fs.existsSync(CONTENT_FILE)) {
  const { tables, scripts } = installBuiltContent();
  const battleTables = Object.fromEntries(
    Object.entries(tables).filter(([name]) => BATTLE_TABLES.test(name)),
  );
  const text = JSON.stringify({ tables: battleTables, scripts });
  fs.writeFileSync(CONTENT_FILE, gzipSync(new TextEncoder().encode(text), { level: 9, mtime: 0 }));
}
installContent(JSON.parse(gunzipText(fs.readFileSync(CONTENT_FILE))));
beforeAll(() => setClientVersion(() => '1.2.3'));
afterAll(() => setClientVersion(() => '0.0.0'));

/** Counts by name, the most frequent first. */
class Counter {
  private readonly _counts = new Map<string | number, number>();
  add(name: string | number, count = 1): void {
    this._counts.set(name, (this._counts.get(name) ?? 0) + count);
  }
  toString(): string {
    const sortedCounts = [...this._counts].sort(([a, x], [b, y]) => y - x || (a < b ? -1 : 1));
    return sortedCounts.map(([name, count]) => `${name}×${Math.round(count)}`).join(' ');
  }
}

/** Matches all events except those of waves, cards, heroes, tactics and the end of the battle. */
const IGNORED_EVENTS =
  /^(?!RE_addRoleByRole|RME|SE_(use|add|change|reset)|Battle|battle|BG_|PME|BUCE_triggerBtnSucc|BRE|RDE_gene)/;

/** Records the progress of a battle, and each new role. */
function recordProgress(scene: BattleScene, transcript: BattleTranscript): void {
  const { battleModel: model, dispatcher } = scene;
  transcript.attach(scene, IGNORED_EVENTS);
  const lastStats = new Map<number, string>();
  dispatcher.on('RE_roleAdded', ({ data }) => {
    const info = data.sceneRole.getInfo();
    const { x, y } = info.getPosition();
    const stats = [info.getDefineInfo()!.avatarPath];
    info.forEachProp((id, value) => void (value && stats.push(`${id}:${Math.round(value)}`)));
    for (const { skillId, skillLevel, skillAwaken, skillParams } of info.skillInfoCntlr.getSkillInfoList())
      stats.push(`skill ${skillId} ${skillLevel}/${skillAwaken} ${skillParams}`);
    const text = stats.join(', ');
    const unit = info.getDefineId();
    const time = model.getModel('clockModel').getLogicTime() / 1000;
    // Most units have the same values as before.
    transcript.write(`${time} s:`, unit, 'at', x, y, lastStats.get(unit) === text ? '' : text);
    lastStats.set(unit, text);
  });
  for (const event of [
    'BattleRogueEvent_trigger_rouge',
    'battlerogueevent_trigger_rouge_refresh_card',
  ] as const)
    dispatcher.on(event, () => {
      const cards = model.getModel('cardModel').getCards();
      transcript.write('offered', ...cards.map((card) => card?.id ?? 0));
    });
}

/** Returns the number of a camp's roles and the sum of their hit points. */
function summarizeCamp({ battleModel }: BattleScene, camp: CampId): string {
  const roles = battleModel.getModel('roleModel').aliveRolesOfCamp(camp);
  const totalHp = roles.reduce((sum, role) => sum + role.getInfo().hp, 0);
  return `${roles.length} with ${Math.round(totalHp)} HP`;
}

/** What happens in `SLICE_MS`. */
const createSlice = () => ({
  arrivals: new Counter(),
  hits: 0,
  crits: 0,
  misses: 0,
  cards: [] as number[],
});

function summarizeBattle(
  title: string,
  param: BattleConfig,
  seed: number,
  transcript?: BattleTranscript,
): string {
  const lines = [`# ${title}`];
  const player = new SimulatedPlayer(seed, RANDOM_PLAYER);
  const skills = new Counter();
  const buffs = new Counter();
  const damage = new Counter();
  const heals = new Counter();
  const deaths = new Counter();
  let slice = createSlice();
  const listen = (scene: BattleScene): void => {
    if (transcript) recordProgress(scene, transcript);
    const { dispatcher } = scene;
    const on = <K extends keyof BattleEvents>(type: K, callback: (data: BattleEvents[K]) => void): void =>
      dispatcher.on(type, ({ data }: AppEvent<any>) => callback(data));
    on('RE_roleAdded', ({ sceneRole }) => slice.arrivals.add(sceneRole.getInfo().getDefineId()));
    on('RE_roleDead', ({ sceneRole }) => deaths.add(sceneRole.getInfo().getDefineId()));
    on('RE_roleDamage', ({ deltHp, isCritical, sourceRole }) => {
      slice.hits++;
      if (isCritical) slice.crits++;
      damage.add(sourceRole?.getInfo().getDefineId() ?? 'nobody', -deltHp);
    });
    on('RE_heal', ({ deltHp, sourceRole }) =>
      heals.add(sourceRole?.getInfo().getDefineId() ?? 'nobody', deltHp),
    );
    on('RDE_damageMiss', () => void slice.misses++);
    on('SE_roleUseSkill', ({ skillInfo }) => skills.add(skillInfo.skillId));
    on('BE_onBuffAdd', ({ battleBuff }) => buffs.add(battleBuff.getBuffInfo()!.effectType));
    on('BG_rogue', ({ id }) => void slice.cards.push(id));
  };
  let reportedMs = 0;
  const outcome = play(param, {
    maxTicks: MAX_TICKS,
    player: {
      act(scene, tick) {
        if (tick === 1) listen(scene);
        player.act(scene, tick);
        const time = scene.battleModel.getModel('clockModel').getLogicTime();
        if (time < reportedMs + SLICE_MS) return;
        reportedMs += SLICE_MS;
        const camps = `${summarizeCamp(scene, PLAYER_CAMP)} against ${summarizeCamp(scene, ENEMY_CAMP)}`;
        const { arrivals, hits, crits, misses, cards } = slice;
        slice = createSlice();
        lines.push(
          `${reportedMs / 1000} s: ${camps}; ${hits} hits, ${crits} critical, ${misses} missed; came ${arrivals}; cards ${cards.join(' ') || 'none'}`,
        );
      },
    },
  });
  const { winCamp, battleMs, verifiedResult, errors } = outcome;
  expect(errors).toEqual([]);
  lines.push(
    `skills ${skills}`,
    `buffs ${buffs}`,
    `damage by ${damage}`,
    `healed by ${heals}`,
    `died ${deaths}`,
    `${winCamp ? `camp ${winCamp} wins` : 'nobody has won'} after ${battleMs / 1000} s`,
  );
  if (verifiedResult) {
    // Omits the recorded inputs, which don't depend on the rules.
    const { userCtlData, ...result } = verifiedResult;
    lines.push(`told the server ${JSON.stringify(result)}`);
  }
  return lines.join('\n');
}

it('battles match the reviewed summaries', async () => {
  const team = (level: number, ...heroes: number[]): Team => ({ heroes, level, star: 16 });
  const [levelTranscript, floorTranscript] = [new BattleTranscript(), new BattleTranscript()];
  // More offers at the start, more refreshes, and heals when a boss appears.
  const level = {
    ...createLevelParam(team(30, 106, 201, 304, 402, 503), { level: 20, seed: 2 }),
    specialRuleList: [2, 4, 6],
  };
  const floor = createTowerParam(team(20, 103, 204, 301, 405, 502), { floor: 7, clearedFloors: 3, seed: 3 });
  // Adds a skill, its upgrade, another attack and a copy of the hero.
  floor.campInfo[PLAYER_CAMP]!.pickedRogueEventList!.push(2102, 2103, 2104, 2107);
  const summaries = [
    summarizeBattle('level 4', createLevelParam(team(14, 101, 202, 303, 404, 505), { level: 4, seed: 1 }), 1),
    summarizeBattle('level 20', level, 2, levelTranscript),
    summarizeBattle('floor 7 of the tower', floor, 3, floorTranscript),
    summarizeBattle(
      'swords and pikes',
      createDuelParam([team(20, 102, 104, 105), team(20, 203, 205, 206)], 4),
      4,
    ),
    summarizeBattle(
      'bows and riders',
      createDuelParam([team(20, 302, 305, 306), team(20, 401, 403, 406)], 5),
      5,
    ),
    summarizeBattle(
      'mages and bosses',
      createDuelParam([team(20, 501, 504, 506), team(20, 3001, 3005, 2011)], 6),
      6,
    ),
  ];
  const progress = ['# level 20', ...levelTranscript.lines, '', '# floor 7', ...floorTranscript.lines];
  await expect(`${progress.join('\n')}\n`).toMatchFileSnapshot(path.join(FOLDER, 'progress.txt'));
  await expect(`${summaries.join('\n\n')}\n`).toMatchFileSnapshot(path.join(FOLDER, 'battleSummaries.txt'));
});
