// A new player who does what the guide shows him. At each step something may come between, and he must get on.

import type { Page, WebSocketRoute } from 'playwright-core';
import { grant } from '../server/rules/common/materials';
import { Level, TaskProgress } from '../src/data/cells';
import { TaskType } from '../src/data/taskTypes';
import type { StageObject } from '../src/login/environment/testHandle';
import { chances } from './impatientPlayer';
import { Player } from './player';

/** What can come between. `done`: the player has already done what the guide asks for. */
const TROUBLES = ['lost', 'reload', 'window', 'elsewhere', 'done', 'none'] as const;
type Trouble = (typeof TROUBLES)[number];

/** What the page may say of a line that was cut. */
const EXPECTED = /net::ERR_|network error|Failed to fetch|no data from the server|timed out at/i;
const BEGUN = /执行引导,(\d+),(\d+)/;
const FINISHED = /当前组引导完成 ,(\d+)/;
/** After so many looks at nothing new, the player is held. */
const MOST_LOOKS = 250;
const LOOK_MS = 150;
const BLANK = 100;
/** Windows that came by themselves are read first. */
const READING = 8;
const CARD = /\/B_BattleRoguelikeItem$/;
const WAY_OUT = /\/btn_(close|ok|yes|cancel)$/;
const OUTFIT = '9:2:1';
/** What is seen over the lobby and the battle without being a window. */
const NO_WINDOW = /^(LobbyMain|LoadingPanelSkin|B_BattleUIMain|GuideMain|PowerNumChangeUI|(Float|Tips).*)$/;
/** Levels, and the groups of the guide's steps that begin there. */
const LATER = [
  [1, 102],
  [2, 103],
  [3, 104],
  [9, 105],
  [10, 107],
  [20, 106],
];
/** The tasks for which these groups ask. */
const DEEDS: Record<string, number> = { 103: TaskType.trainCamps, 104: TaskType.recruit };

const rootOf = ({ path }: StageObject): string => path.split('/')[0];
/** The middle of an object in points of the page, which are twice as large as the game's units. */
const middleOf = ({ x, y, width, height }: StageObject): [x: number, y: number] => [
  (x + width / 2) / 2,
  (y + height / 2) / 2,
];

class Line {
  private _isCut = false;
  private readonly _sockets = new Set<WebSocketRoute>();

  async install(page: Page): Promise<void> {
    await page.route(/^http/, (route) => (this._isCut ? route.abort() : route.continue()).catch(() => {}));
    await page.routeWebSocket(/websocket/, (socket) => {
      if (this._isCut) void socket.close();
      else {
        socket.connectToServer();
        this._sockets.add(socket);
      }
    });
  }
  async cut(ms: number): Promise<void> {
    this._isCut = true;
    for (const socket of this._sockets) void socket.close();
    this._sockets.clear();
    await new Promise((done) => setTimeout(done, ms));
    this._isCut = false;
  }
}

class Newcomer {
  /** What he did, for whoever looks for a fault. */
  readonly log: string[] = [];
  /** The step of the guide, such as "101_2". Empty before the guide begins. */
  private _step = '';
  private readonly _finished = new Set<number>();
  private readonly _troubled = new Set<string>();

  private constructor(
    readonly player: Player,
    private readonly _line: Line,
    private readonly _troubleAt: (step: string) => Trouble,
    private readonly _lostMs: number,
  ) {
    player.page.on('console', (message) => {
      const [, group, step] = BEGUN.exec(message.text()) ?? [];
      if (group) this.log.push((this._step = `${group}_${step}`));
      this._finished.add(Number(FINISHED.exec(message.text())?.[1]));
    });
  }
  static async start(troubleAt: (step: string) => Trouble, lostMs: number, name?: string): Promise<Newcomer> {
    const line = new Line();
    const prepare = (page: Page): Promise<void> => line.install(page);
    const player = await Player.start({ name, query: 'guide=1', expected: EXPECTED, prepare });
    return new Newcomer(player, line, troubleAt, lostMs);
  }

  /** Plays until this group of steps has ended, or waits for a battle. */
  async follow(group: number): Promise<void> {
    const known = new Set<string>();
    let roots = '';
    for (let still = 0; still < MOST_LOOKS; still++) {
      if (this._finished.has(group) || (group === 107 && this._step === '107_4')) return;
      // While the page loads there is nothing to see.
      const seen = await this.player.tree().catch(() => []);
      roots = [...new Set(seen.map(rootOf))].join();
      if (!known.has(this._step + roots)) still = 0;
      known.add(this._step + roots);
      // Without a line the browser shows a page of its own.
      if (still === BLANK && roots === '') await this.player.page.reload().catch(() => {});
      else if (!(await this.isTroubled(seen))) await this.act(seen, still);
      await this.player.page.waitForTimeout(LOOK_MS);
    }
    throw new Error(`held at ${this._step}, sees ${roots}`);
  }
  /** Stores for him what he would have if he had played up to this level. */
  async reach(level: number): Promise<void> {
    const { game } = this.player.server;
    while (game.onlineUids.length === 0) await this.player.page.waitForTimeout(LOOK_MS);
    this.player.change(({ player }) => {
      player.set(Level.stars, Array(level).fill(3));
      player.set(TaskProgress.at(TaskType.winLevels), level);
      player.set(Level.passed, level);
    });
  }

  // ---- What he does.

  private async act(seen: StageObject[], still: number): Promise<void> {
    const { mouse } = this.player.page;
    const find = (part: RegExp): StageObject | undefined => seen.findLast(({ path }) => part.test(path));
    const press = (one: StageObject): Promise<void> => mouse.click(...middleOf(one));
    const host = this.player.page.locator('.host-panel button').last();
    if (await host.isVisible()) await host.click({ timeout: 1000 }).catch(() => {});
    const button = find(/(^|\/)btn_startGame$|^ConfirmMain\/btn_confirm$/);
    const hole = find(/^GuideMain\/img_light$/);
    if (button) await press(button);
    else if (this._step === '101_2' && hole) await this.drag(seen);
    else if (hole?.width && find(/^GuideMain\/sp_hand$/)) await press(hole);
    else if (find(/^GuideMain$/)) await mouse.click(160, 150);
    else if (find(CARD)) await press(find(CARD)!);
    else if (still > READING) await this.goHome(seen, still);
  }
  /** Closes what came by itself; then he looks for the next battle. */
  private async goHome(seen: StageObject[], still: number): Promise<void> {
    const top = seen.map(rootOf).findLast((root) => !NO_WINDOW.test(root));
    const out = seen.findLast((one) => rootOf(one) === top && WAY_OUT.test(one.path));
    const menu = seen.find(({ path }) => path.endsWith('/group_menu'));
    const { mouse } = this.player.page;
    if (out && still % 3 < 2) await mouse.click(...middleOf(out));
    else if (top) await mouse.click(5, 5);
    else if (menu) await mouse.click(...middleOf({ ...menu, x: menu.x + menu.width / 12 }));
  }
  /** Drags the hero to the place beside him. Only his card tells a level. */
  private async drag(seen: StageObject[], inTheAir = async (): Promise<void> => {}): Promise<void> {
    const level = seen.find(({ path, text }) => /B_BattleCardComp\/.*txt_lv$/.test(path) && Number(text) > 0);
    const cards = seen.filter(({ path }) => path.endsWith('list_card/B_BattleCardComp'));
    const at = cards.findIndex(({ x, width }) => level && level.x >= x && level.x < x + width);
    if (at < 0) return;
    const { mouse } = this.player.page;
    await mouse.move(...middleOf(cards[at]));
    await mouse.down();
    await mouse.move(...middleOf(cards[at > 0 ? at - 1 : 1]), { steps: 5 });
    await inTheAir();
    await mouse.up();
  }

  // ---- What comes between, once at each step, as soon as he reads it.

  private async isTroubled(seen: StageObject[]): Promise<boolean> {
    const { _step: step, player } = this;
    const isShown = seen.some(({ path }) => path === 'GuideMain') || ['', '101_0'].includes(step);
    if (!isShown || this._troubled.has(step)) return false;
    this._troubled.add(step);
    const trouble = this._troubleAt(step);
    this.log.push(`  ${trouble}`);
    const lose = (): Promise<void> => this._line.cut(this._lostMs);
    const isOnline = player.server.game.onlineUids.length > 0;
    const deed = DEEDS[step.split('_')[0]];
    if (trouble === 'lost' && step === '101_2') await this.drag(seen, lose);
    else if (trouble === 'lost') await lose();
    else if (trouble === 'reload') await player.page.reload();
    else if (trouble === 'elsewhere')
      for (const y of [5, 200, 400, 563]) for (const x of [5, 160, 315]) await player.page.mouse.click(x, y);
    else if (trouble === 'window' && isOnline) player.change((context) => grant(context, OUTFIT));
    else if (trouble === 'done' && isOnline && deed)
      player.change((context) => context.player.set(TaskProgress.at(deed), 1));
    return trouble !== 'none';
  }
}

/** Plays through the first battle or, with `isWhole`, to the last thing that the guide shows. */
export async function playAsNewcomer(
  troubleAt: (step: string) => Trouble,
  { name, isWhole = false, lostMs = 3000 }: { name?: string; isWhole?: boolean; lostMs?: number } = {},
): Promise<void> {
  const newcomer = await Newcomer.start(troubleAt, lostMs, name);
  const { player, log } = newcomer;
  try {
    await newcomer.follow(101);
    for (const [level, group] of isWhole ? LATER : []) {
      await newcomer.reach(level);
      // Loaded anew, as after a battle, the lobby tells what is new.
      await player.page.reload();
      await newcomer.follow(group);
    }
    await player.stop();
  } catch (error) {
    await player.keepPicture().catch(() => {});
    await player.stop().catch(() => {});
    throw new Error(`${(error as Error).message}\n${log.join('\n')}`, { cause: error });
  }
}
/** Chooses what comes between at random, but the same for each seed. */
export function troublesOf(seed: number): (step: string) => Trouble {
  const chance = chances(seed);
  return () => TROUBLES[Math.floor(chance() * TROUBLES.length)];
}
