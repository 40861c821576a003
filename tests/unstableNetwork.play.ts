import { expect, it } from 'vitest';
import { RandomUtil } from '../src/base/randomUtil';
import { Player } from './player';
import { type NetworkConditions, UnstableNetwork } from './unstableNetwork';

/** Shorter than the timeout of the test, so that the error contains the log. */
const BATTLE_TIMEOUT_MS = 240_000;
const CHECK_MS = 300;

/** Confirms every dialog until the first battle has loaded. */
async function reachBattle(player: Player, log: string[]): Promise<void> {
  const { page } = player;
  const deadline = Date.now() + BATTLE_TIMEOUT_MS;
  while (Date.now() < deadline) {
    await page.waitForTimeout(CHECK_MS);
    const dialog = page.locator('.page-dialog');
    if (await dialog.count()) {
      log.push(`dialog: ${await dialog.textContent({ timeout: 1000 }).catch(() => 'closed')}`);
      await dialog
        .locator('.main')
        .click({ timeout: 1000 })
        .catch(() => {});
      continue;
    }
    // Fails while the page reloads.
    const objects = await player.listObjects().catch(() => []);
    const isVisible = (name: RegExp): boolean => objects.some(({ path }) => name.test(path));
    const button = objects.find(({ path }) => /\/(btn_startGame|btn_confirm)$/.test(path));
    if (button) {
      log.push(`clicks ${button.path}`);
      await player.clickObject(button).catch(() => {});
    } else if (isVisible(/comp_titleCopy\/txt_time$/) && !isVisible(/^LoadingPanelSkin$/)) return;
  }
  throw new Error('did not reach the battle');
}

/** Speeds up the page's timers, so that retries and timeouts don't slow down the tests. */
const TIMER_SPEED = 4;
const speedUpTimers = (speed: number): void => {
  const { setInterval, setTimeout } = window;
  Object.assign(window, {
    setInterval: (callback: () => void, ms = 0, ...rest: []) => setInterval(callback, ms / speed, ...rest),
    setTimeout: (callback: () => void, ms = 0, ...rest: []) => setTimeout(callback, ms / speed, ...rest),
  });
};

async function playOnNetwork(
  name: string,
  conditions: NetworkConditions,
  speed = 1,
  afterBattleStart = async (_player: Player, _log: string[]): Promise<void> => {},
): Promise<void> {
  const network = await UnstableNetwork.open(conditions);
  const player = await Player.start({
    name,
    clientUrl: network.url,
    query: 'guide=1',
    async prepare(page, { port }) {
      await page.addInitScript(speedUpTimers, speed);
      await network.connect(page, port);
    },
  });
  try {
    await reachBattle(player, network.log);
    await afterBattleStart(player, network.log);
  } catch (error) {
    await player.saveScreenshot().catch(() => {});
    throw new Error([(error as Error).message, ...network.log, ...player.errors].join('\n'), {
      cause: error,
    });
  } finally {
    // The simulated failures cause errors.
    player.errors.length = 0;
    await player.stop();
    network.close();
  }
}

// Concurrent, because these tests spend most of their time waiting.
it.concurrent('a new player reaches the first battle although files are lost and connections break', async () => {
  // One of each kind: first script, other code, account, data, font, image.
  const remainingPatterns = [
    /\/index-.*js/,
    /\/main-/,
    /host\/guest/,
    /config\.data/,
    /first\.json/,
    /BattleCore_atlas0/,
  ];
  const isDropped = (url: string): boolean => {
    const index = remainingPatterns.findIndex((pattern) => pattern.test(url));
    return index >= 0 && remainingPatterns.splice(index, 1).length > 0;
  };
  await playOnNetwork(
    'lost files',
    { getBreakDelay: () => 8000, isDropped, bitsPerSecond: 2e7 },
    TIMER_SPEED,
  );
  expect(remainingPatterns).toEqual([]);
});

it.concurrent('files that were truncated at the first visit are complete at the next one', async () => {
  const truncatedUrls = new Set<string>();
  let isFirstVisit = true;
  /** Truncates the first response for each file but the first script, without which the page only shows a message. */
  const isTruncated = (url: string): boolean => {
    const isGameFile = /^\/(js\/(?!index|rolldown)|res|\w+~versions)/.test(url);
    if (!isFirstVisit || !isGameFile || truncatedUrls.has(url)) return false;
    truncatedUrls.add(url);
    return true;
  };
  const conditions = {
    getBreakDelay: () => 600_000,
    isDropped: () => false,
    isTruncated,
    bitsPerSecond: 2e7,
  };
  await playOnNetwork('truncated files', conditions, TIMER_SPEED, async (player, log) => {
    isFirstVisit = false;
    await player.page.reload();
    player.errors.length = 0;
    await reachBattle(player, log);
    expect(player.errors.filter((error) => /can't|fail/.test(error))).toEqual([]);
  });
  expect(truncatedUrls.size).toBeGreaterThan(50);
});

/** Tests to run, for example `SEEDS=1-20`. None by default, because each takes a minute. */
const [first, last = first] = (process.env.SEEDS ?? '1-0').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

// Connections break every 5 to 20 s, and 5 % of the requests are dropped.
it.for(seeds)('seed %i: a new player on a bad network reaches the first battle', (seed) => {
  const random = new RandomUtil(1_103_515_245, 12_345, 2 ** 31, seed);
  const getBreakDelay = (): number => 5000 + 15_000 * random.nextFloat();
  return playOnNetwork(`bad network, seed ${seed}`, {
    getBreakDelay,
    isDropped: () => random.nextFloat() < 0.05,
    bitsPerSecond: 4e6,
  });
});
