// Starts the client for a returning player. snapshots/start.txt lists what it loads, sends and shows. After an intended
// change: npx vitest run tools/screens/start.test.ts -u, and review the difference.

import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { click } from '../../server/testing/screens';
import { WebRoutes } from '../../server/web/routes';
import { UIInput } from '../../src/engine/ui/uiInput';
import { playerSetups } from './players';
import { createLoggedPage, getFrontObject, getObject, START } from './testing/startLog';

/** Private member of `WebRoutes`. */
interface ZoneChooser {
  chooseZone(id: unknown): { zoneStatus: number } | undefined;
}

const { game, page, log, step, open, tap, tapOffer, answer } = createLoggedPage();

/** Taps the row of a list that contains this text. */
const choose = (text: string): Promise<void> =>
  step(`chooses ${text}`, () => click(getFrontObject(text, (object) => object.text === text).parent!));
const submitName = (name: string): Promise<void> =>
  step(
    `enters ${name}`,
    () => {
      getFrontObject('input field', (object) => object instanceof UIInput).text = name;
      click(getObject('btn_startGame'));
    },
    60,
  );
const goBack = (): Promise<void> => step('goes back', () => page.pressBack());

it('a returning player reaches the lobby, pays, and reconnects', async () => {
  const account = page.accounts.createGuest();
  page.storage.set('host_account_', JSON.stringify(account));
  game.game.store.createPlayer(account.username, 4, '小溪', START - 2000);
  game.game.store.createPlayer(account.username, 3, '小河', START - 1000);
  const uid = game.game.store.createPlayer(account.username, 1, '山风', START);
  game.game.runForPlayer(uid, 'test', playerSetups.midgame);
  page.setOnline(false);
  await open();
  await step('waits for the server', () => {}, 520);
  await step('is online again', () => page.setOnline(true), 100);
  await step('loses the graphics context', () => page.canvas.fire('webglcontextlost'), 100);
  await step('gets it back', () => page.canvas.fire('webglcontextrestored'));
  for (const button of ['btn_notice', 'btn_agreement0', 'btn_agreement1', 'btn_tips', 'btn_notice']) {
    // Long texts appear after the opening animation.
    await tap(button, 70);
    await tap('btn_close');
  }
  await tap('btn_changeZone');
  await choose('云端灯塔');
  await tap('btn_read2');
  await tap('btn_read2');
  await tap('btn_startGame');
  for (const link of ['img0', 'img1']) {
    await tap(link, 70);
    await tap('btn_close');
  }
  await step('makes the window taller', () => page.resize(640, 1400));
  for (const button of ['btn_disagree', 'btn_startGame', 'btn_agree']) await tap(button);

  const findByName = vi.spyOn(game.game.store, 'findByName').mockReturnValue({} as never);
  await tap('btn_changeZone');
  await choose('铃兰溪谷');
  await tap('btn_startGame');
  await tap('btn_change');
  await submitName('a_b');
  await submitName('微信');
  findByName.mockRestore();
  const chooseZone = vi.spyOn(WebRoutes.prototype as never as ZoneChooser, 'chooseZone');
  chooseZone.mockReturnValueOnce({ zoneStatus: 0 });
  await submitName('小树');

  await tap('btn_changeZone');
  await choose('最近登录');
  await choose('暖阳林地');
  // The login is retried every second.
  for (let i = 0; i < 3; i++) chooseZone.mockReturnValueOnce(undefined);
  // The opening animation has just begun.
  await tap('btn_tips', 3);
  await tap('btn_startGame');
  await step('waits for the lobby', () => {}, 200);
  await tapOffer();
  await tap('btn_pay');
  await goBack();
  await tap('btn_pay');
  page.setOnline(false);
  await answer('￥6');
  page.setOnline(true);
  await tap('btn_pay');
  await answer('￥6');
  await step('makes it lower again', () => page.resize(640, 1136));
  await tap('btn_confirm');
  await tap('btn_add');
  await tap('comp_ad');
  await step('watches the ad', () => {}, 200);
  await answer('领取奖励');
  for (let i = 0; i < 4; i++) await goBack();

  await step('loses the connection', () => page.loseConnection());
  await tap('btn_confirm');
  await step('logs in on another device', () => game.game.connect(uid, { send() {}, close() {} }));
  await tap('btn_confirm');
  await step('waits', () => {}, 200);
  await tap('btn_add');
  await tap('comp_ad');
  await step('loses the connection during the ad', () => page.loseConnection());
  await step('throws an uncaught error', () => window.onerror?.('no hero', 'game.js', 12, 34));
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'snapshots/start.txt'),
  );
});
