import { afterEach, expect, it } from 'vitest';
import { Level, PlayerValues, Settings, TaskProgress, Teams } from '../src/data/storedValues';
import { rowsOf } from '../src/data/tables';
import { TaskType } from '../src/data/taskTypes';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Waits for a text of the tutorial, which appears character by character. */
const waitForText = (text: string) =>
  expect.poll(async () => (await player.find('sp_tips/txt_tips')).text).toBe(text);

/** Returns the texts of a group of tutorial steps. */
const getDialogues = (group: number): string[] =>
  rowsOf('guideSetting').flatMap((row) => (row.group === group && row.dialogue) || []);

it('the tutorial has a new player pick a card and move a hero, then the battle continues', async () => {
  player = await Player.start({ width: 320, height: 568, query: 'guide=1' });
  const [chooseText, moveText, ...laterTexts] = getDialogues(101);
  await waitForText(chooseText);
  await player.click('GuideMain/img_light');
  await waitForText(moveText);
  const cards = (await player.listObjects()).filter(({ path }) =>
    path.endsWith('list_card/B_BattleCardComp'),
  );
  // The stage has two units per page pixel.
  const [leftPoint, middlePoint] = [cards[1], cards[2]].map(({ x, y, width, height }) => [
    (x + width / 2) / 2,
    (y + height / 2) / 2,
  ]);
  const { mouse } = player.page;
  await mouse.move(middlePoint[0], middlePoint[1]);
  await mouse.down();
  await mouse.move(leftPoint[0], leftPoint[1], { steps: 6 });
  await mouse.up();
  await waitForText(laterTexts[0]);
  // Empty cards have no level.
  const findHeroLevel = async () =>
    (await player.listObjects()).find(
      ({ path, text }) => path.endsWith('B_BattleCardComp/comp_level/txt_lv') && Number(text) > 0,
    );
  await expect.poll(async () => (await findHeroLevel())?.x).toBeLessThan(cards[2].x);
  for (const text of laterTexts) {
    await waitForText(text);
    await player.page.mouse.click(160, 150);
  }
  await expect.poll(() => String(player.getData(Settings.tutorialProgress))).toContain('101:999');
});

it('the tutorial after level 10 equips the first tactic', async () => {
  player = await Player.start({ query: 'guide=1' });
  await waitForText(getDialogues(101)[0]);
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 10);
    // Ends the battle, which a reload would resume.
    context.player.set(PlayerValues.runningBattle, 0);
    context.player.set(TaskProgress.byId(TaskType.winLevels), 10);
    // Step 999 marks a group as completed.
    context.player.set(
      Settings.tutorialProgress,
      [101, 102, 103, 104, 105].map((group) => `${group}:999`).join('#'),
    );
  });
  await player.page.reload();
  await player.click('btn_startGame');
  const findVisible = async (pattern: RegExp) =>
    (await player.listObjects()).findLast(({ path }) => pattern.test(path));
  // Announcements and offers open before the tutorial.
  while (!(await findVisible(/^GuideMain\/img_light/))) {
    const closeButton = await findVisible(/Main\/btn_close$/);
    if (closeButton) await player.clickObject(closeButton);
    await player.pause(500);
  }
  for (const text of getDialogues(107).slice(0, -1)) {
    await waitForText(text);
    // A click outside the highlighted area must not close the dialog.
    await player.page.mouse.click(160, 8);
    await player.click('GuideMain/img_light');
  }
  await expect.poll(() => player.getData(Teams.byId(0)).skillList).toContain(9001);
});
