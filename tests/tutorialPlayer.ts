// Follows the tutorial. Each step can be interrupted, and must still be completed.

import type { Page, WebSocketRoute } from 'playwright-core';
import { grant } from '../server/rules/common/materials';
import { Level, PlayerValues, TaskProgress } from '../src/data/storedValues';
import { TaskType } from '../src/data/taskTypes';
import type { StageObject } from '../src/login/environment/testApi';
import { LOBBY_PAGES, Player } from './player';
import { createRandom } from './seeds';

/** `dialog`: a reward opens a dialog. `taskDone`: the player has already completed the task of the step. */
const INTERRUPTIONS = ['offline', 'reload', 'dialog', 'outsideClicks', 'taskDone', 'none'] as const;
export type Interruption = (typeof INTERRUPTIONS)[number];

/** Console errors that are expected while offline. */
const NETWORK_ERRORS = /net::ERR_|network error|Failed to fetch|no reply from the server|timed out at/i;
/** Log texts of the tutorial, with the IDs of group and step. */
const STEP_STARTED = /执行引导,(\d+),(\d+)/;
const GROUP_COMPLETED = /当前组引导完成 ,(\d+)/;
/** Checks without a new step or screen until the test fails. */
const MAX_UNCHANGED_CHECKS = 250;
const CHECK_MS = 150;
/** Checks until an empty page is reloaded. */
const BLANK_PAGE_CHECKS = 100;
/** Checks until a dialog without a tutorial step is closed. */
const DIALOG_DELAY_CHECKS = 8;
const CARD_PATH = /\/B_BattleRoguelikeItem$/;
const CLOSE_BUTTON = /\/btn_(close|ok|yes|cancel)$/;
/** Material text `type:id:count`. Receiving a costume opens a dialog. */
const COSTUME = '9:2:1';
/** Screens that the player doesn't need to close. */
const NOT_A_DIALOG =
  /^(LobbyMain|LoadingPanelSkin|B_BattleUIMain|GuideMain|PowerNumChangeUI|(Float|Tips).*)$/;
/** Completed levels, each with the group of tutorial steps that starts there. */
const LATER_GROUPS = [
  [1, 102],
  [2, 103],
  [3, 104],
  [9, 105],
  [10, 107],
  [20, 106],
];
/** Step that waits until the player opens the last tab of the lobby. All others start on its fourth tab. */
const LAST_TAB_STEP = '106_1';
/** Last step of group 107, which waits for the next battle. */
const FINAL_STEP = '107_4';
/** Types of the tasks that these groups require. */
const TASK_BY_GROUP: Record<string, number> = { 103: TaskType.upgradeBuildings, 104: TaskType.recruit };

const getScreenName = ({ path }: StageObject): string => path.split('/')[0];
/** Returns the centre of an object in page pixels. The stage has two units per pixel. */
const getCentre = ({ x, y, width, height }: StageObject): [x: number, y: number] => [
  (x + width / 2) / 2,
  (y + height / 2) / 2,
];

class Network {
  private _isDisconnected = false;
  private readonly _sockets = new Set<WebSocketRoute>();

  async install(page: Page): Promise<void> {
    await page.route(/^http/, (route) =>
      (this._isDisconnected ? route.abort() : route.continue()).catch(() => {}),
    );
    await page.routeWebSocket(/websocket/, (socket) => {
      if (this._isDisconnected) void socket.close();
      else {
        socket.connectToServer();
        this._sockets.add(socket);
      }
    });
  }
  async disconnect(ms: number): Promise<void> {
    this._isDisconnected = true;
    for (const socket of this._sockets) void socket.close();
    this._sockets.clear();
    await new Promise((resolve) => setTimeout(resolve, ms));
    this._isDisconnected = false;
  }
}

class TutorialPlayer {
  /** Steps and interruptions, printed if the test fails. */
  readonly log: string[] = [];
  /** Current tutorial step as `group_step`, for example "101_2". Empty before the first one. */
  private _step = '';
  private readonly _completedGroups = new Set<number>();
  private readonly _interruptedSteps = new Set<string>();

  private constructor(
    readonly player: Player,
    private readonly _network: Network,
    private readonly _getInterruption: (step: string) => Interruption,
    private readonly _offlineMs: number,
  ) {
    player.page.on('console', (message) => {
      const [, group, step] = STEP_STARTED.exec(message.text()) ?? [];
      if (group) {
        this._step = `${group}_${step}`;
        this.log.push(this._step);
      }
      const [, completedGroup] = GROUP_COMPLETED.exec(message.text()) ?? [];
      if (completedGroup) this._completedGroups.add(Number(completedGroup));
    });
  }
  static async start(
    getInterruption: (step: string) => Interruption,
    offlineMs: number,
    name?: string,
  ): Promise<TutorialPlayer> {
    const network = new Network();
    const prepare = (page: Page): Promise<void> => network.install(page);
    const player = await Player.start({ name, query: 'guide=1', expectedErrors: NETWORK_ERRORS, prepare });
    return new TutorialPlayer(player, network, getInterruption, offlineMs);
  }

  /** Plays until this group of steps is completed. */
  async completeGroup(group: number): Promise<void> {
    const seenStates = new Set<string>();
    let screens = '';
    for (let unchangedChecks = 0; unchangedChecks < MAX_UNCHANGED_CHECKS; unchangedChecks++) {
      if (this._completedGroups.has(group) || (group === 107 && this._step === FINAL_STEP)) return;
      // Fails while the page loads.
      const objects = await this.player.listObjects().catch(() => []);
      screens = [...new Set(objects.map(getScreenName))].join();
      if (!seenStates.has(this._step + screens)) unchangedChecks = 0;
      seenStates.add(this._step + screens);
      // The browser shows an error page if a reload failed while offline.
      if (unchangedChecks === BLANK_PAGE_CHECKS && screens === '')
        await this.player.page.reload().catch(() => {});
      else if (!(await this.interruptStep(objects))) await this.followStep(objects, unchangedChecks);
      await this.player.page.waitForTimeout(CHECK_MS);
    }
    throw new Error(`stuck at step ${this._step}, open screens: ${screens}`);
  }
  /** Stores all levels up to this one as won. */
  async unlockLevel(level: number): Promise<void> {
    const { game } = this.player.server;
    while (game.onlineUids.length === 0) await this.player.page.waitForTimeout(CHECK_MS);
    this.player.changeData(({ player }) => {
      player.set(Level.stars, Array(level).fill(3));
      player.set(TaskProgress.byId(TaskType.winLevels), level);
      player.set(Level.lastWonLevel, level);
      // Ends the battle, which a reload would resume.
      player.set(PlayerValues.runningBattle, 0);
    });
  }

  private async followStep(objects: StageObject[], unchangedChecks: number): Promise<void> {
    const { mouse } = this.player.page;
    const find = (pattern: RegExp): StageObject | undefined =>
      objects.findLast(({ path }) => pattern.test(path));
    const clickObject = (object: StageObject): Promise<void> => mouse.click(...getCentre(object));
    const platformButton = this.player.page.locator('.page-dialog button').last();
    if (await platformButton.isVisible()) await platformButton.click({ timeout: 1000 }).catch(() => {});
    const confirmButton = find(/(^|\/)btn_startGame$|^ConfirmMain\/btn_confirm$/);
    const highlight = find(/^GuideMain\/img_light$/);
    if (confirmButton) await clickObject(confirmButton);
    else if (this._step === '101_2' && highlight) await this.drag(objects);
    else if (highlight?.width && find(/^GuideMain\/sp_hand$/)) await clickObject(highlight);
    else if (find(/^GuideMain$/)) await mouse.click(160, 150);
    else if (find(CARD_PATH)) await clickObject(find(CARD_PATH)!);
    else if (unchangedChecks > DIALOG_DELAY_CHECKS) await this.openNextPage(objects, unchangedChecks);
  }
  /** Closes the top dialog, or opens the page of the lobby on which the tutorial continues. */
  private async openNextPage(objects: StageObject[], unchangedChecks: number): Promise<void> {
    const topScreen = objects.map(getScreenName).findLast((root) => !NOT_A_DIALOG.test(root));
    const closeButton = objects.findLast(
      (object) => getScreenName(object) === topScreen && CLOSE_BUTTON.test(object.path),
    );
    const menuBar = objects.find(({ path }) => path.endsWith('/group_menu'));
    const { mouse } = this.player.page;
    if (closeButton && unchangedChecks % 3 < 2) await mouse.click(...getCentre(closeButton));
    else if (topScreen) await mouse.click(5, 5);
    else if (menuBar) {
      const tabWidth = menuBar.width / LOBBY_PAGES.length;
      const tabIndex = this._step === LAST_TAB_STEP ? 5 : 3;
      const tab = { ...menuBar, x: menuBar.x + tabIndex * tabWidth, width: tabWidth };
      await mouse.click(...getCentre(tab));
    }
  }
  /** Drags the hero to a neighbouring slot. Only cards with a hero display a level. */
  private async drag(objects: StageObject[], beforeDrop = async (): Promise<void> => {}): Promise<void> {
    const level = objects.find(
      ({ path, text }) => /B_BattleCardComp\/.*txt_lv$/.test(path) && Number(text) > 0,
    );
    const cards = objects.filter(({ path }) => path.endsWith('list_card/B_BattleCardComp'));
    const cardIndex = cards.findIndex(({ x, width }) => level && level.x >= x && level.x < x + width);
    if (cardIndex < 0) return;
    const { mouse } = this.player.page;
    await mouse.move(...getCentre(cards[cardIndex]));
    await mouse.down();
    await mouse.move(...getCentre(cards[cardIndex > 0 ? cardIndex - 1 : 1]), { steps: 5 });
    await beforeDrop();
    await mouse.up();
  }

  /** Interrupts each step once, as soon as it is visible. Returns false without an interruption. */
  private async interruptStep(objects: StageObject[]): Promise<boolean> {
    const { _step: step, player } = this;
    const isStepVisible = objects.some(({ path }) => path === 'GuideMain') || ['', '101_0'].includes(step);
    if (!isStepVisible || this._interruptedSteps.has(step)) return false;
    this._interruptedSteps.add(step);
    const interruption = this._getInterruption(step);
    this.log.push(`  ${interruption}`);
    const disconnect = (): Promise<void> => this._network.disconnect(this._offlineMs);
    const isOnline = player.server.game.onlineUids.length > 0;
    const taskType = TASK_BY_GROUP[step.split('_')[0]];
    switch (interruption) {
      case 'none':
        return false;
      case 'offline':
        if (step === '101_2') await this.drag(objects, disconnect);
        else await disconnect();
        break;
      case 'reload':
        await player.page.reload();
        break;
      case 'outsideClicks':
        for (const y of [5, 200, 400, 563])
          for (const x of [5, 160, 315]) await player.page.mouse.click(x, y);
        break;
      case 'dialog':
        if (isOnline) player.changeData((context) => grant(context, COSTUME));
        break;
      case 'taskDone':
        if (isOnline && taskType)
          player.changeData((context) => context.player.set(TaskProgress.byId(taskType), 1));
        break;
    }
    return true;
  }
}

/** Plays the first battle of the tutorial or, with `playsAllGroups`, the whole tutorial. */
export async function playTutorial(
  getInterruption: (step: string) => Interruption,
  {
    name,
    playsAllGroups = false,
    offlineMs = 3000,
  }: { name?: string; playsAllGroups?: boolean; offlineMs?: number } = {},
): Promise<void> {
  const tutorialPlayer = await TutorialPlayer.start(getInterruption, offlineMs, name);
  const { player, log } = tutorialPlayer;
  try {
    await tutorialPlayer.completeGroup(101);
    for (const [level, group] of playsAllGroups ? LATER_GROUPS : []) {
      await tutorialPlayer.unlockLevel(level);
      // The lobby starts the next group when it opens, as after a battle.
      await player.page.reload();
      await tutorialPlayer.completeGroup(group);
    }
    await player.stop();
  } catch (error) {
    await player.saveScreenshot().catch(() => {});
    await player.stop().catch(() => {});
    throw new Error(`${(error as Error).message}\n${log.join('\n')}`, { cause: error });
  }
}
/** Chooses random interruptions. The same seed always returns the same ones. */
export function createRandomInterruptions(seed: number): (step: string) => Interruption {
  const random = createRandom(seed);
  return () => INTERRUPTIONS[Math.floor(random() * INTERRUPTIONS.length)];
}
