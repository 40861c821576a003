import { afterEach, expect, it } from 'vitest';
import { Settings } from '../src/data/cells';
import { rowsOf } from '../src/data/tables';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** The words write themselves. */
const hears = (text: string) =>
  expect.poll(async () => (await player.find('sp_tips/txt_tips')).text).toBe(text);

it('a new player is led by the hand: a card, a hero on another way, then the battle goes on', async () => {
  player = await Player.start({ width: 320, height: 568, query: 'guide=1' });
  const said = rowsOf('guideSetting').filter(({ group, dialogue }) => group === 101 && dialogue);
  const [choose, move, ...talk] = said.map(({ dialogue }) => dialogue);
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
