// A player who waits for nothing, on a network where nothing comes in time. A seed decides what he presses and how late
// everything is; afterwards every place of the lobby must still open.

import type { Page, WebSocketRoute } from 'playwright-core';
import { RandomUtil } from '../src/base/randomUtil';
import { Level } from '../src/data/cells';
import type { StageObject } from '../src/login/environment/testHandle';
import { Player } from './player';

const PRESSES = 30;
const LATEST_MS = 2500;
/** The server's answer to somebody who pays twice with the same gold. That is no fault. */
const TOO_FAST = /error-3\b/;
/** How often the player looks for a window that comes or closes by itself. */
const MOST_LOOKS = 150;

/** Main components of the lobby's places, from the left. */
const PLACES = ['ShopMain', 'HeroRootMain', 'RoleRootMain', 'ChallengeMain', 'CastleMain', 'AdventureMain'];
const HOME = 3;

const PRESSABLE = /Button|Btn|Entry|Cell|Item|Tab|Box/;
const WAY_OUT = /\/(btn_(close|quite|yes|cancel|confirm|back)|img_bg)$/;

type Chance = () => number;
export const chances = (seed: number): Chance => {
  const random = new RandomUtil(1_103_515_245, 12_345, 2 ** 31, seed);
  return () => random.nextFloat();
};

/**
 * Delays pictures and answers, each by a time of its own; repeats answers, and loses one together with its connection.
 */
class LateNetwork {
  isLate = false;
  private _loses = false;

  constructor(private readonly _chance: Chance) {}

  private get delay(): number {
    return this.isLate ? this._chance() * LATEST_MS : 0;
  }
  loseNext(): void {
    this._loses = true;
  }
  async install(page: Page): Promise<void> {
    await page.route(/\/res\//, async (route) => {
      if (this.isLate) await new Promise((done) => setTimeout(done, this.delay));
      // The page may be gone by then.
      await route.continue().catch(() => {});
    });
    await page.routeWebSocket(/websocket/, (socket) => this.carry(socket));
  }
  private carry(socket: WebSocketRoute): void {
    const server = socket.connectToServer();
    /** Answers keep their order. */
    let last = 0;
    let isOpen = true;
    server.onMessage((message) => {
      if (this._loses) {
        this._loses = false;
        isOpen = false;
        // The page must hear of it first, or it would still send.
        void socket.close().then(() => server.close());
        return;
      }
      last = Math.max(last, Date.now() + this.delay);
      const times = this.isLate && this._chance() < 0.1 ? 2 : 1;
      setTimeout(() => {
        for (let time = 0; time < times && isOpen; time++) socket.send(message);
      }, last - Date.now());
    });
  }
}

/** A phone whose screen is off asks for no frames. */
function withScreenSwitch(): void {
  const request = globalThis.requestAnimationFrame.bind(globalThis);
  const waiting: FrameRequestCallback[] = [];
  let hidden = false;
  Object.defineProperty(document, 'hidden', { get: () => hidden });
  Object.defineProperty(document, 'visibilityState', { get: () => (hidden ? 'hidden' : 'visible') });
  globalThis.requestAnimationFrame = (frame) => (hidden ? -waiting.push(frame) : request(frame));
  Object.assign(globalThis, {
    setHidden(next: boolean) {
      hidden = next;
      document.dispatchEvent(new Event('visibilitychange'));
      if (!hidden) for (const frame of waiting.splice(0)) request(frame);
    },
  });
}
declare const setHidden: (hidden: boolean) => void;

const outermost = (seen: StageObject[]): string[] =>
  seen.map(({ path }) => path).filter((path) => !path.includes('/'));

export class ImpatientPlayer {
  /** What was pressed, for whoever looks for a fault. */
  readonly log: string[] = [];

  private constructor(
    readonly player: Player,
    private readonly _network: LateNetwork,
    private readonly _chance: Chance,
  ) {}

  static async start(seed: number): Promise<ImpatientPlayer> {
    // The network has chances of its own: what it does depends on the machine's pace, the presses don't.
    const network = new LateNetwork(chances(seed + 2 ** 30));
    const player = await Player.start({
      name: `impatient, seed ${seed}`,
      query: 'ads=short',
      expected: TOO_FAST,
      async prepare(page) {
        await page.addInitScript(withScreenSwitch);
        await network.install(page);
      },
    });
    await player.findLobby();
    player.change((context) => context.player.set(Level.passed, 30));
    await player.find('mc_sd');
    return new ImpatientPlayer(player, network, chances(seed));
  }

  // ---- Haste.

  async play(): Promise<void> {
    this._network.isLate = true;
    for (let press = 0; press < PRESSES; press++) {
      await this.act();
      this.check(await this.player.tree());
      await this.player.page.waitForTimeout(this._chance() ** 2 * 800);
    }
    this._network.isLate = false;
  }
  private async act(): Promise<void> {
    const chance = this._chance();
    if (chance < 0.02) {
      this.log.push('connection lost');
      this._network.loseNext();
    } else if (chance < 0.06) await this.turnScreenOff(this._chance() * 2000);
    else await this.pressSomething(chance);
  }
  private async turnScreenOff(ms: number): Promise<void> {
    this.log.push(`screen off for ${Math.round(ms)} ms`);
    const { page } = this.player;
    await page.evaluate(() => setHidden(true));
    await page.waitForTimeout(ms);
    await page.evaluate(() => setHidden(false));
  }
  private async pressSomething(chance: number): Promise<void> {
    if (await this.pressHost()) return;
    const seen = await this.player.tree();
    const places = seen.find(({ path }) => path.endsWith('/group_menu'));
    if (chance < 0.35 && places) {
      const place = Math.floor(this._chance() * PLACES.length);
      await this.press(places, (place + 0.5) / PLACES.length);
      return;
    }
    const start = seen.find(({ path }) => path.endsWith('/btn_fight'));
    const ways = seen.filter(({ path }) => WAY_OUT.test(path));
    const all = seen.filter(({ path, class: name }) => PRESSABLE.test(name) || /\/btn_\w+$/.test(path));
    const some = chance < 0.5 && start ? [start] : chance < 0.7 && ways.length > 0 ? ways : all;
    const one = some[Math.floor(this._chance() * some.length)];
    if (!one) return;
    await this.press(one);
    if (this._chance() < 0.3) await this.press(one);
  }
  private async press(seen: StageObject, across?: number): Promise<void> {
    this.log.push(across === undefined ? seen.path : `${seen.path} at ${across.toFixed(2)}`);
    await this.player.pressAt(seen, across);
  }
  /** Small windows of the publishing platform lie over the game. */
  private async pressHost(): Promise<boolean> {
    const buttons = await this.player.page.locator('.host-panel button').all();
    const button = buttons[Math.floor(this._chance() * buttons.length)];
    // A video's button changes when it is over.
    await button?.click({ timeout: 1000 }).catch(() => {});
    return Boolean(button);
  }

  // ---- What must hold at any time, and in the end.

  private check(seen: StageObject[]): void {
    const roots = outermost(seen);
    const battles = roots.filter((root) => root === 'B_BattleUIMain').length;
    if (battles > 1) throw new Error(`${battles} battles at once`);
    if (battles > 0 && roots.includes('LobbyMain')) throw new Error('the lobby lies over a battle');
    const pages = seen.filter(({ path }) => /^LobbyMain\/panel_container\/\w+$/.test(path));
    if (pages.length > 1) throw new Error(`two pages at once: ${pages.map(({ path }) => path)}`);
  }

  /** Leaves the battle and closes all windows, as a patient player does. */
  async comeHome(): Promise<void> {
    let roots: string[] = [];
    for (let look = 0; look < MOST_LOOKS; look++) {
      const seen = await this.player.tree();
      this.check(seen);
      roots = outermost(seen);
      if (roots.join() === 'LobbyMain' && !(await this.pressHost())) return;
      await this.leave(seen, roots, look);
      await this.player.pause(300);
    }
    throw new Error(`stays open: ${roots}`);
  }
  private async leave(seen: StageObject[], roots: string[], look: number): Promise<void> {
    if (await this.pressHost()) return;
    const top = roots.findLast((root) => root !== 'LobbyMain' && root !== 'LoadingPanelSkin') ?? '';
    const inside = (name: RegExp): StageObject | undefined =>
      seen.findLast(({ path }) => path.startsWith(`${top}/`) && name.test(path));
    const out =
      inside(/\/btn_quit$/) ??
      inside(/\/btn_pause$/) ??
      inside(/\/(btn_(close|quite|yes|ok|confirm|cancel)|btnBack)$/) ??
      inside(/\/B_BattleRoguelikeItem$/);
    // Some windows close by a press beside them, some by a press on them.
    const beside = look % 4 < 3;
    if (out && look % 3 < 2) await this.press(out);
    else await this.player.page.mouse.click(beside ? 5 : 160, beside ? 5 : 284);
  }

  async visitAllPlaces(): Promise<void> {
    for (const place of [...PLACES.keys(), HOME]) {
      const main = `LobbyMain/panel_container/${PLACES[place]}`;
      await this.reach(PLACES[place], 'group_menu', (place + 0.5) / PLACES.length, (seen) =>
        seen.some(({ path }) => path === main),
      );
    }
  }
  /** Ends in a battle, or in a word about what it lacks: heroes, or strength. */
  startBattle(): Promise<void> {
    const answer = /^ConfirmMain|HeroRootMain$|comp_titleCopy\/txt_time$/;
    return this.reach('a battle', 'btn_fight', 0.5, (seen) => seen.some(({ path }) => answer.test(path)));
  }
  /** Offers, and a battle from before, may still come over a press. */
  private async reach(
    what: string,
    button: string,
    across: number,
    isThere: (seen: StageObject[]) => boolean,
  ): Promise<void> {
    for (let attempt = 0; attempt < 5; attempt++) {
      await this.comeHome();
      await this.player.press(button, across);
      for (let look = 0; look < MOST_LOOKS / 5; look++) {
        const seen = await this.player.tree();
        this.check(seen);
        if (isThere(seen)) return;
        await this.player.pause(50);
      }
    }
    throw new Error(`${what} doesn't open`);
  }
}
