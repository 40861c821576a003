import fs from 'node:fs';
import { expect, it } from 'vitest';
import { Player } from './player';
import { createRandom, readSeeds } from './seeds';
import { type Loss, type NetworkConditions, UnstableNetwork } from './unstableNetwork';

/** Shorter than the timeout of the test, so that the error contains the log. */
const BATTLE_TIMEOUT_MS = 900_000;
const CHECK_MS = 300;

/** Confirms every message, and starts a battle if the lobby opens. Returns when the battle has loaded. */
async function reachBattle(player: Player, log: string[]): Promise<void> {
  const { page } = player;
  const deadline = Date.now() + BATTLE_TIMEOUT_MS;
  while (Date.now() < deadline) {
    await page.waitForTimeout(CHECK_MS);
    const message = page.locator('.page-dialog, .has-message');
    if (await message.count()) {
      log.push(`message: ${await message.textContent({ timeout: 1000 }).catch(() => 'closed')}`);
      await page
        .locator('.page-dialog .main, .has-message')
        .click({ timeout: 1000 })
        .catch(() => {});
      continue;
    }
    // Fails while the page reloads.
    const objects = await player.listObjects().catch(() => []);
    const isVisible = (name: RegExp): boolean => objects.some(({ path }) => name.test(path));
    const button = objects.find(({ path }) => /\/(btn_startGame|btn_confirm|btn_fight)$/.test(path));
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
  {
    speed = 1,
    query = 'guide=1',
    afterBattleStart = async (_player: Player, _log: string[]): Promise<void> => {},
  } = {},
): Promise<void> {
  const network = await UnstableNetwork.open(conditions);
  const player = await Player.start({
    name,
    clientUrl: network.url,
    query,
    isOutdated: () => false,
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
  const findLoss = (url: string): Loss | undefined => {
    const index = remainingPatterns.findIndex((pattern) => pattern.test(url));
    if (index < 0) return undefined;
    remainingPatterns.splice(index, 1);
    return 'no response';
  };
  await playOnNetwork(
    'lost files',
    { getBreakDelay: () => 8000, findLoss, bitsPerSecond: 2e7 },
    { speed: TIMER_SPEED },
  );
  expect(remainingPatterns).toEqual([]);
});

it.concurrent('files that were truncated at the first visit are complete at the next one', async () => {
  const truncatedUrls = new Set<string>();
  let isFirstVisit = true;
  /** Truncates the first response for each file but the first script, without which the page only shows a message. */
  const findLoss = (url: string): Loss | undefined => {
    const isGameFile = /^\/(js\/(?!index|rolldown)|res|\w+~versions)/.test(url);
    if (!isFirstVisit || !isGameFile || truncatedUrls.has(url)) return undefined;
    truncatedUrls.add(url);
    return 'truncated';
  };
  const afterBattleStart = async (player: Player, log: string[]): Promise<void> => {
    isFirstVisit = false;
    await player.page.reload();
    player.errors.length = 0;
    await reachBattle(player, log);
    expect(player.errors.filter((error) => /can't|fail/.test(error))).toEqual([]);
  };
  await playOnNetwork(
    'truncated files',
    { findLoss, bitsPerSecond: 2e7 },
    { speed: TIMER_SPEED, afterBattleStart },
  );
  expect(truncatedUrls.size).toBeGreaterThan(50);
});

it.concurrent.each<{ script: string; loss: Loss }>([
  { script: 'index', loss: 'cut off' },
  { script: 'index', loss: 'truncated' },
  { script: 'sendHelpers', loss: 'missing' },
  { script: 'main', loss: 'connection reset' },
  { script: 'main', loss: 'empty' },
  { script: 'deferredModules', loss: 'no response' },
])('a battle opens from the lobby although the script $script is lost: $loss', async ({ script, loss }) => {
  const requests: string[] = [];
  const findLoss = (url: string): Loss | undefined => {
    if (!url.startsWith(`/js/${script}-`)) return undefined;
    requests.push(url);
    return requests.length === 1 ? loss : undefined;
  };
  await playOnNetwork(
    `${script} ${loss}`,
    { findLoss, bitsPerSecond: 2e7 },
    { speed: TIMER_SPEED, query: '' },
  );
  expect(requests.length).toBeGreaterThan(1);
});

it.concurrent('the game starts although connections break before two large scripts can arrive together', async () => {
  const scriptSizes = fs.readdirSync('dist/js').map((name) => fs.statSync(`dist/js/${name}`).size);
  const lostUrls = new Set<string>();
  /** Loses two scripts at first, so that the page has to fetch both. */
  const findLoss = (url: string): Loss | undefined => {
    if (!/^\/js\/(main|deferredModules)-/.test(url) || lostUrls.has(url)) return undefined;
    lostUrls.add(url);
    return 'missing';
  };
  await playOnNetwork(
    'breaking connection',
    { findLoss, bytesPerBreak: 1.05 * Math.max(...scriptSizes), bitsPerSecond: 2e7 },
    { speed: TIMER_SPEED, query: '' },
  );
});

// Connections break every 5 to 20 s, and 5 % of the requests are dropped. Runs only with explicit seeds, because each test
// takes a minute.
it.for(readSeeds(0))('seed %i: a new player on a bad network reaches the first battle', (seed) => {
  const random = createRandom(seed);
  const getBreakDelay = (): number => 5000 + 15_000 * random();
  return playOnNetwork(`bad network, seed ${seed}`, {
    getBreakDelay,
    findLoss: () => (random() < 0.05 ? 'no response' : undefined),
    bitsPerSecond: 4e6,
  });
});
