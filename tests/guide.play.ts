import { afterEach, expect, it } from 'vitest';
import { Level, Settings, TaskProgress, Teams } from '../src/data/cells';
import { rowsOf } from '../src/data/tables';
import { TaskType } from '../src/data/taskTypes';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Waits for words of the guide, which are written letter by letter. */
const hears = (text: string) =>
  expect.poll(async () => (await player.find('sp_tips/txt_tips')).text).toBe(text);

const saidBy = (group: number): string[] =>
  rowsOf('guideSetting').flatMap((row) => (row.group === group && row.dialogue) || []);

it('a new player is led by the hand: a card, a hero on another way, then the battle goes on', async () => {
  player = await Player.start({ width: 320, height: 568, query: 'guide=1' });
  const [choose, move, ...talk] = saidBy(101);
  await hears(choose);
  await player.press('GuideMain/img_light');
  await hears(move);
  const cards = (await player.tree()).filter(({ path }) => path.endsWith('list_card/B_BattleCardComp'));
  const [left, middle] = [cards[1], cards[2]].map(({ x, y, width, height }) => [
    (x + width / 2) / 2,
    (y + height / 2) / 2,
  ]);
  const { mouse } = player.page;
  await mouse.move(middle[0], middle[1]);
  await mouse.down();
  await mouse.move(left[0], left[1], { steps: 6 });
  await mouse.up();
  await hears(talk[0]);
  // Only the card of a hero tells a level.
  const hero = async () =>
    (await player.tree()).find(
      ({ path, text }) => path.endsWith('B_BattleCardComp/comp_level/txt_lv') && Number(text) > 0,
    );
  await expect.poll(async () => (await hero())?.x).toBeLessThan(cards[2].x);
  for (const text of talk) {
    await hears(text);
    await player.page.mouse.click(160, 150);
  }
  await expect.poll(() => String(player.data(Settings.guide))).toContain('101:999');
});

it('whoever has come far enough is led to the first tactic, and takes it along', async () => {
  player = await Player.start({ query: 'guide=1' });
  await hears(saidBy(101)[0]);
  player.change((context) => {
    context.player.set(Level.passed, 10);
    context.player.set(TaskProgress.at(TaskType.winLevels), 10);
    context.player.set(Settings.guide, [101, 102, 103, 104, 105].map((group) => `${group}:999`).join('#'));
  });
  await player.page.reload();
  await player.press('btn_startGame');
  const seen = async (part: RegExp) => (await player.tree()).findLast(({ path }) => part.test(path));
  // News and offers come first.
  while (!(await seen(/^GuideMain\/img_light/))) {
    const close = await seen(/Main\/btn_close$/);
    if (close) await player.pressAt(close);
    await player.pause(500);
  }
  for (const text of saidBy(107).slice(0, -1)) {
    await hears(text);
    // A press beside the light closes nothing.
    await player.page.mouse.click(160, 8);
    await player.press('GuideMain/img_light');
  }
  await expect.poll(() => player.data(Teams.at(0)).skillList).toContain(9001);
});
