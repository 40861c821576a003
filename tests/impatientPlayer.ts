// Clicks random objects on a slow network. A seed determines the clicks and the delays. Afterwards, every page of the
// lobby must still open.

import type { Page, WebSocketRoute } from 'playwright-core';
import { Level } from '../src/data/storedValues';
import type { StageObject } from '../src/login/environment/testApi';
import { LOBBY_PAGES, Player } from './player';
import { createRandom, type RandomFunction } from './seeds';

const ACTION_COUNT = 30;
const MAX_DELAY_MS = 2500;
/** Error that the server returns if a double click spends the same gold twice. */
const TOO_FREQUENT_ERROR = /error-3\b/;
/** Checks of the screen until an expected dialog must have opened or closed. */
const MAX_CHECKS = 150;

/** Index of the page that the lobby opens first. */
const HOME_PAGE = LOBBY_PAGES.indexOf('ChallengeMain');

const CLICKABLE_CLASS = /Button|Btn|Entry|Cell|Item|Tab|Box/;
const CLOSE_BUTTON = /\/(btn_(close|quite|yes|cancel|confirm|back)|img_bg)$/;

/**
 * Actions, each with the upper limit of the random numbers that choose it. If its button isn't visible, the next action
 * is tried. Greater numbers click any object.
 */
const ActionLimit = {
  loseConnection: 0.02,
  turnScreenOff: 0.06,
  openPage: 0.35,
  startBattle: 0.5,
  closeScreen: 0.7,
};

/** Delays files and server messages randomly, duplicates some messages, and can break the connection. */
class SlowNetwork {
  isSlow = false;
  private _dropsNextMessage = false;

  constructor(private readonly _random: RandomFunction) {}

  private get delay(): number {
    return this.isSlow ? this._random() * MAX_DELAY_MS : 0;
  }
  disconnectAtNextMessage(): void {
    this._dropsNextMessage = true;
  }
  async install(page: Page): Promise<void> {
    await page.route(/\/res\//, async (route) => {
      if (this.isSlow) await new Promise((resolve) => setTimeout(resolve, this.delay));
      // Fails if the page has been closed or reloaded.
      await route.continue().catch(() => {});
    });
    await page.routeWebSocket(/websocket/, (socket) => this.forwardMessages(socket));
  }
  private forwardMessages(socket: WebSocketRoute): void {
    const server = socket.connectToServer();
    /** Send time of the previous message, because messages must keep their order. */
    let lastSendTime = 0;
    let isOpen = true;
    server.onMessage((message) => {
      if (this._dropsNextMessage) {
        this._dropsNextMessage = false;
        isOpen = false;
        // Close the page's side first, so that it doesn't send more messages.
        void socket.close().then(() => server.close());
        return;
      }
      lastSendTime = Math.max(lastSendTime, Date.now() + this.delay);
      const copies = this.isSlow && this._random() < 0.1 ? 2 : 1;
      setTimeout(() => {
        for (let copy = 0; copy < copies && isOpen; copy++) socket.send(message);
      }, lastSendTime - Date.now());
    });
  }
}

/** Adds `setHidden`, which stops animation frames like a phone with its screen off. */
function simulateScreenLock(): void {
  const requestFrame = globalThis.requestAnimationFrame.bind(globalThis);
  const pendingFrames: FrameRequestCallback[] = [];
  let isHidden = false;
  Object.defineProperty(document, 'hidden', { get: () => isHidden });
  Object.defineProperty(document, 'visibilityState', { get: () => (isHidden ? 'hidden' : 'visible') });
  globalThis.requestAnimationFrame = (callback) =>
    isHidden ? -pendingFrames.push(callback) : requestFrame(callback);
  Object.assign(globalThis, {
    setHidden(isNowHidden: boolean) {
      isHidden = isNowHidden;
      document.dispatchEvent(new Event('visibilitychange'));
      if (!isHidden) for (const callback of pendingFrames.splice(0)) requestFrame(callback);
    },
  });
}
declare const setHidden: (isHidden: boolean) => void;

const getScreenNames = (objects: StageObject[]): string[] =>
  objects.map(({ path }) => path).filter((path) => !path.includes('/'));

export class ImpatientPlayer {
  /** Clicks and simulated failures, printed if the test fails. */
  readonly log: string[] = [];

  private constructor(
    readonly player: Player,
    private readonly _network: SlowNetwork,
    private readonly _random: RandomFunction,
  ) {}

  static async start(seed: number): Promise<ImpatientPlayer> {
    // The network has a separate random sequence, because its calls depend on timing and would change the clicks.
    const network = new SlowNetwork(createRandom(seed + 2 ** 30));
    const player = await Player.start({
      name: `impatient, seed ${seed}`,
      query: 'ads=short',
      expectedErrors: TOO_FREQUENT_ERROR,
      async prepare(page) {
        await page.addInitScript(simulateScreenLock);
        await network.install(page);
      },
    });
    await player.waitForLobby();
    player.changeData((context) => context.player.set(Level.lastWonLevel, 30));
    await player.find('mc_sd');
    return new ImpatientPlayer(player, network, createRandom(seed));
  }

  async play(): Promise<void> {
    this._network.isSlow = true;
    for (let action = 0; action < ACTION_COUNT; action++) {
      await this.act();
      this.checkScreens(await this.player.listObjects());
      await this.player.page.waitForTimeout(this._random() ** 2 * 800);
    }
    this._network.isSlow = false;
  }
  private async act(): Promise<void> {
    const actionRoll = this._random();
    if (actionRoll < ActionLimit.loseConnection) {
      this.log.push('connection lost');
      this._network.disconnectAtNextMessage();
    } else if (actionRoll < ActionLimit.turnScreenOff) await this.turnScreenOff(this._random() * 2000);
    else await this.clickSomething(actionRoll);
  }
  private async turnScreenOff(ms: number): Promise<void> {
    this.log.push(`screen off for ${Math.round(ms)} ms`);
    const { page } = this.player;
    await page.evaluate(() => setHidden(true));
    await page.waitForTimeout(ms);
    await page.evaluate(() => setHidden(false));
  }
  private async clickSomething(actionRoll: number): Promise<void> {
    if (await this.clickPlatformDialog()) return;
    const objects = await this.player.listObjects();
    const menu = objects.find(({ path }) => path.endsWith('/group_menu'));
    if (actionRoll < ActionLimit.openPage && menu) {
      const page = Math.floor(this._random() * LOBBY_PAGES.length);
      await this.clickAndLog(menu, (page + 0.5) / LOBBY_PAGES.length);
      return;
    }
    const candidates = this.findCandidates(objects, actionRoll);
    const target = candidates[Math.floor(this._random() * candidates.length)];
    if (!target) return;
    await this.clickAndLog(target);
    if (this._random() < 0.3) await this.clickAndLog(target);
  }
  private findCandidates(objects: StageObject[], actionRoll: number): StageObject[] {
    const startButton = objects.find(({ path }) => path.endsWith('/btn_fight'));
    if (actionRoll < ActionLimit.startBattle && startButton) return [startButton];
    const closeButtons = objects.filter(({ path }) => CLOSE_BUTTON.test(path));
    if (actionRoll < ActionLimit.closeScreen && closeButtons.length > 0) return closeButtons;
    return objects.filter(({ path, class: name }) => CLICKABLE_CLASS.test(name) || /\/btn_\w+$/.test(path));
  }
  private async clickAndLog(object: StageObject, fraction?: number): Promise<void> {
    this.log.push(fraction === undefined ? object.path : `${object.path} at ${fraction.toFixed(2)}`);
    await this.player.clickObject(object, fraction);
  }
  /** Clicks a random button of the simulated publishing platform. Returns false if none of its dialogs is open. */
  private async clickPlatformDialog(): Promise<boolean> {
    const buttons = await this.player.page.locator('.page-dialog button').all();
    const button = buttons[Math.floor(this._random() * buttons.length)];
    // Fails if the button disappears, for example at the end of a rewarded ad.
    await button?.click({ timeout: 1000 }).catch(() => {});
    return Boolean(button);
  }

  private checkScreens(objects: StageObject[]): void {
    const screens = getScreenNames(objects);
    const battleCount = screens.filter((screen) => screen === 'B_BattleUIMain').length;
    if (battleCount > 1) throw new Error(`${battleCount} battles at once`);
    if (battleCount > 0 && screens.includes('LobbyMain')) throw new Error('the lobby covers a battle');
    const lobbyPages = objects.filter(({ path }) => /^LobbyMain\/panel_container\/\w+$/.test(path));
    if (lobbyPages.length > 1) throw new Error(`two pages at once: ${lobbyPages.map(({ path }) => path)}`);
  }

  /** Leaves the battle and closes all dialogs. */
  async returnToLobby(): Promise<void> {
    let screens: string[] = [];
    for (let check = 0; check < MAX_CHECKS; check++) {
      const objects = await this.player.listObjects();
      this.checkScreens(objects);
      screens = getScreenNames(objects);
      if (screens.join() === 'LobbyMain' && !(await this.clickPlatformDialog())) return;
      await this.closeTopScreen(objects, screens, check);
      await this.player.pause(300);
    }
    throw new Error(`doesn't close: ${screens}`);
  }
  private async closeTopScreen(objects: StageObject[], screens: string[], check: number): Promise<void> {
    if (await this.clickPlatformDialog()) return;
    const topScreen =
      screens.findLast((screen) => screen !== 'LobbyMain' && screen !== 'LoadingPanelSkin') ?? '';
    const findInTopScreen = (name: RegExp): StageObject | undefined =>
      objects.findLast(({ path }) => path.startsWith(`${topScreen}/`) && name.test(path));
    const closeButton =
      findInTopScreen(/\/btn_quit$/) ??
      findInTopScreen(/\/btn_pause$/) ??
      findInTopScreen(/\/(btn_(close|quite|yes|ok|confirm|cancel)|btnBack)$/) ??
      findInTopScreen(/\/B_BattleRoguelikeItem$/);
    if (closeButton && check % 3 < 2) {
      await this.clickAndLog(closeButton);
      return;
    }
    // Some dialogs close with a click outside, others with a click on them. The page has 320 × 568 pixels.
    const [x, y] = check % 4 < 3 ? [5, 5] : [160, 284];
    await this.player.page.mouse.click(x, y);
  }

  async openAllPages(): Promise<void> {
    for (const page of [...LOBBY_PAGES.keys(), HOME_PAGE]) {
      const pagePath = `LobbyMain/panel_container/${LOBBY_PAGES[page]}`;
      await this.openFromLobby(
        LOBBY_PAGES[page],
        'group_menu',
        (page + 0.5) / LOBBY_PAGES.length,
        (objects) => objects.some(({ path }) => path === pagePath),
      );
    }
  }
  /** Clicks the start button. A dialog about missing heroes or stamina is accepted, too. */
  startBattle(): Promise<void> {
    const expectedScreen = /^ConfirmMain|HeroRootMain$|comp_titleCopy\/txt_time$/;
    return this.openFromLobby('a battle', 'btn_fight', 0.5, (objects) =>
      objects.some(({ path }) => expectedScreen.test(path)),
    );
  }
  /** Retries, because late dialogs and battles may open over the button. */
  private async openFromLobby(
    description: string,
    button: string,
    fraction: number,
    isOpen: (objects: StageObject[]) => boolean,
  ): Promise<void> {
    for (let attempt = 0; attempt < 5; attempt++) {
      await this.returnToLobby();
      await this.player.click(button, fraction);
      for (let check = 0; check < MAX_CHECKS / 5; check++) {
        const objects = await this.player.listObjects();
        this.checkScreens(objects);
        if (isOpen(objects)) return;
        await this.player.pause(50);
      }
    }
    throw new Error(`${description} doesn't open`);
  }
}
