// Battles with random taps, pauses, lost connections and early exits are all accepted.
// `SEEDS=1-200 npx vitest run randomBattles` plays more.

import { expect, it, vi } from 'vitest';
import { DAY_MS } from '../../../src/base/dateUtil';
import { createSeededRandom } from '../../../src/base/randomUtil';
import { setErrorSink } from '../../../src/base/report';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import { InputType } from '../../../src/battle/mode/playerInputs';
import type { RecordModel } from '../../../src/battle/model/recordModel';
import { PaidCardType } from '../../../src/data/products';
import { PaidCards } from '../../../src/data/storedValues';
import type { UIObject } from '../../../src/engine/ui/uiObject';
import { AssetManager } from '../../../src/framework/assets/assetManager';
import { NetManager } from '../../../src/framework/net/netManager';
import { B_BattleUIMain } from '../../../src/game/battle/hud/mainScreen';
import { B_BattleRoguelikeItem } from '../../../src/game/battle/hud/offer';
import { registerModeFactory } from '../../../src/game/battle/modes';
import { GameModuleMgr } from '../../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../../src/game/registry/serviceMgr';
import { BattleHelperMain, BattlePauseMain } from '../../../src/game/ui/BattleUI';
import { installBuiltContent } from '../../../tools/battle/content';
import { playerSetups } from '../../../tools/screens/players';
import { startClient } from '../../testing/client';
import { createTestGame } from '../../testing/game';
import { click, openScreens, visibleObjectsIn } from '../../testing/screens';
import { isVerifying } from './verifyPool';

const [first, last = first] = (process.env.SEEDS ?? '1-4').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, i) => first + i);
const LEVELS = 60;
const FRAME_MS = 16;
/** Limit of iterations per battle. */
const MAX_STEPS = 100_000;

const faults: string[] = [];
/** Open pause and helper dialogs, the top one last. */
const panels: (BattlePauseMain | BattleHelperMain)[] = [];
installBuiltContent();
const game = createTestGame();
game.change((context) => {
  playerSetups.endgame(context);
  const speedCard = { endTime: context.now + DAY_MS, lastTakeRewardTime: 0 };
  context.player.set(PaidCards.byId(PaidCardType.privilege), speedCard);
});
const client = startClient(game);
openScreens(game);
registerModeFactory();
setErrorSink((title, error) => void faults.push(`${title} ${(error as Error)?.stack}`));
vi.spyOn(AssetManager.instance, 'loadAsset').mockImplementation((path, done, target) =>
  done.call(target, path),
);
for (const Panel of [BattlePauseMain, BattleHelperMain]) {
  const create = Panel.createInstance.bind(Panel);
  vi.spyOn(Panel, 'createInstance').mockImplementation((): any => panels[panels.push(create()!) - 1]);
}

function advanceFrames(frames: number): void {
  for (let i = 0; i < frames; i++) {
    client.frames(1);
    vi.advanceTimersByTime(FRAME_MS);
  }
}

/** Reconnects, which resends unanswered requests. */
function reconnect(): void {
  const net = NetManager.instance;
  net.connectToServer('');
  net.markLogin();
  net.markChatLogin();
  net.notifyReconnect(() => {});
}

function startBattle(level: number) {
  serviceOf('ChallengeService').startBattle(level);
  advanceFrames(1);
  const { battleModel: model } = serviceOf('BattleEventService').getCurBattleScene()!;
  return {
    clock: model.getModel('clockModel')!,
    record: model.getModel('recordModel')!,
    ui: model.getModel('uiModel')!.getBattleUI()!,
  };
}
/** Checks that the server has accepted the battle, and that the player returns to the lobby. */
async function checkEnd({ winCampId }: RecordModel): Promise<void> {
  advanceFrames(1);
  await expect.poll(() => isVerifying(game.uid)).toBe(false);
  expect(game.player.state.battle!.outcome?.winCamp).toBe(winCampId);
  advanceFrames(400);
  GameModuleMgr.me.closeModuleAll();
  advanceFrames(20);
  expect(serviceOf('BattleEventService').stage).toBe('none');
  expect(faults).toEqual([]);
}

it('players can leave while new cards are being dealt, and then no longer open panels', async () => {
  const { record, ui } = startBattle(1);
  advanceFrames(60);
  click(ui.comp_roguelike.btn_refresh);
  click(ui.btn_pause);
  click((panels.at(-1) as BattlePauseMain).btn_quit);
  advanceFrames(60);
  expect(record.hasBattleEnd).toBe(true);
  for (const button of [ui.btn_pause, ui.btn_helper]) click(button);
  expect(panels.at(-1)!.isDisposed).toBe(true);
  await checkEnd(record);
});

it("a rewarded ad for new cards that ends too late doesn't block the battle", async () => {
  const { clock, record, ui } = startBattle(2);
  const offer = ui.comp_roguelike;
  const pendingAds: (() => void)[] = [];
  const host = (globalThis as any).game_js_vars;
  vi.stubGlobal('game_js_vars', {
    ...host,
    funcPlayRewardAd: (finishAd: () => void) => pendingAds.push(finishAd),
  });
  const adFreeCard = vi.spyOn(serviceOf('ShopService'), 'hasBoughtAdFreeGift', 'get').mockReturnValue(false);
  advanceFrames(60);
  for (let refreshes = 0; offer.btn_refresh.visible; refreshes++) {
    expect(refreshes, 'free refreshes').toBeLessThan(20);
    click(offer.btn_refresh);
    advanceFrames(60);
  }
  for (let times = 0; times < 3; times++) click(offer.btn_ad);
  vi.stubGlobal('game_js_vars', host);
  adFreeCard.mockRestore();
  for (const finishAd of pendingAds) {
    finishAd();
    advanceFrames(60);
  }
  const tick = clock.getFrameIndex();
  advanceFrames(60);
  expect([pendingAds.length, offer.btn_ad.visible, clock.getFrameIndex()]).toEqual([3, false, tick]);
  click(visibleObjectsIn(offer).find((each) => each instanceof B_BattleRoguelikeItem)!);
  advanceFrames(60);
  expect(clock.getFrameIndex()).toBeGreaterThan(tick);
  click(ui.btn_pause);
  click((panels.at(-1) as BattlePauseMain).btn_quit);
  advanceFrames(60);
  await checkEnd(record);
});

it('a picked card and its battle are accepted even if hiding the other cards fails', async () => {
  const { record, ui } = startBattle(1);
  vi.spyOn(B_BattleUIMain.of(ui), 'hideRoguelike').mockImplementation(() => {
    throw new Error('no picture');
  });
  advanceFrames(60);
  click(visibleObjectsIn(ui.comp_roguelike).find((each) => each instanceof B_BattleRoguelikeItem)!);
  advanceFrames(60);
  expect(faults.splice(0).join()).toContain('no picture');
  expect(Object.values(record.getUserCtlRecord()!.userTriggerBtnInfo!)).toMatchObject([
    [{ btnType: InputType.pickCard }],
  ]);
  click(ui.btn_pause);
  click((panels.at(-1) as BattlePauseMain).btn_quit);
  advanceFrames(60);
  await checkEnd(record);
});

it.for(seeds)('battle %i is accepted', async (seed) => {
  const random = createSeededRandom(seed);
  const chance = (share: number): boolean => random.nextFloat() < share;
  const randomInt = (count: number): number => Math.floor(random.nextFloat() * count);
  const { clock, record, ui } = startBattle(1 + randomInt(LEVELS));
  const offer = ui.comp_roguelike;
  const pickProbability = [0.02, 0.2, 0.9][randomInt(3)];
  const maxFrames = [1, 4, 20][randomInt(3)];
  const leaveTick = chance(0.3) ? randomInt(1500) : Number.POSITIVE_INFINITY;
  let isOffline = false;

  const tapRandomButton = (): void => {
    const leaves = clock.getFrameIndex() >= leaveTick;
    const panel = panels.findLast((each) => !each.isDisposed);
    const buttons: UIObject[] = [];
    if (panel instanceof BattlePauseMain) buttons.push(leaves ? panel.btn_quit : panel.btn_goOn);
    else if (panel) buttons.push(panel.comp_panel.btn_close);
    else if (leaves || chance(0.01)) buttons.push(ui.btn_pause);
    else if (chance(0.02)) buttons.push(ui.btn_speed, ui.btn_helper);
    else if (chance(pickProbability)) {
      const cards = visibleObjectsIn(offer).filter((each) => each instanceof B_BattleRoguelikeItem);
      buttons.push(...cards, offer.btn_refresh, offer.btn_ad, ui.comp_dice);
    }
    if (buttons.length > 0) click(buttons[randomInt(buttons.length)]);
  };
  for (let steps = 0; !record.hasBattleEnd; steps++) {
    if (faults.length > 0) throw new Error(faults[0]);
    if (steps > MAX_STEPS) throw new Error(`it stands still at tick ${clock.getFrameIndex()}`);
    if (chance(isOffline ? 0.05 : 0.002)) {
      isOffline = !isOffline;
      if (isOffline) NetManager.instance.close();
      else reconnect();
    }
    for (let presses = randomInt(3); presses >= 0; presses--) tapRandomButton();
    if (chance(0.02))
      record.tryTriggerBtn(PLAYER_CAMP, InputType.leaderSkill, `9001#${randomInt(500)}_${randomInt(800)}`);
    if (chance(0.01)) record.tryTriggerBtn(PLAYER_CAMP, InputType.swapHeroes, randomInt(500));
    advanceFrames(1 + randomInt(maxFrames));
  }
  if (isOffline) reconnect();
  await checkEnd(record);
});
