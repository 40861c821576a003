import { expect, it } from 'vitest';
import { RandomUtil } from '../src/base/randomUtil';
import { BadLine, type Weather } from './badLine';
import { Player } from './player';

/** How often the player looks at the screen; in the end he is held. */
const MOST_LOOKS = 400;
const LOOK_MS = 300;

/** Presses what is asked, as a new player does who only wants to go on. */
async function reachBattle(player: Player, log: string[]): Promise<void> {
  const { page } = player;
  for (let look = 0; look < MOST_LOOKS; look++) {
    await page.waitForTimeout(LOOK_MS);
    const panel = page.locator('.host-panel');
    if (await panel.count()) {
      log.push(`reads ${await panel.textContent({ timeout: 1000 }).catch(() => 'nothing more')}`);
      await panel
        .locator('.main')
        .click({ timeout: 1000 })
        .catch(() => {});
      continue;
    }
    // The page may be loading anew.
    const seen = await player.tree().catch(() => []);
    const isSeen = (name: RegExp): boolean => seen.some(({ path }) => name.test(path));
    const asked = seen.find(({ path }) => /\/(btn_startGame|btn_confirm)$/.test(path));
    if (asked) {
      log.push(`presses ${asked.path}`);
      await player.pressAt(asked).catch(() => {});
    } else if (isSeen(/comp_titleCopy\/txt_time$/) && !isSeen(/\/sp_bar$|^LoadingPanelSkin$/)) return;
  }
  throw new Error('is held');
}

/** How many times as fast the page's own clocks run. */
const HASTE = 4;
const inHaste = (haste: number): void => {
  const { setInterval, setTimeout } = window;
  Object.assign(window, {
    setInterval: (call: () => void, ms = 0, ...rest: []) => setInterval(call, ms / haste, ...rest),
    setTimeout: (call: () => void, ms = 0, ...rest: []) => setTimeout(call, ms / haste, ...rest),
  });
};

async function play(
  name: string,
  weather: Weather,
  haste = 1,
  next = async (_player: Player, _log: string[]): Promise<void> => {},
): Promise<void> {
  const line = await BadLine.open(weather);
  const player = await Player.start({
    name,
    home: line.home,
    query: 'guide=1',
    async prepare(page, { port }) {
      await page.addInitScript(inHaste, haste);
      await line.join(page, port);
    },
  });
  try {
    await reachBattle(player, line.log);
    await next(player, line.log);
  } catch (error) {
    await player.keepPicture().catch(() => {});
    throw new Error([(error as Error).message, ...line.log, ...player.errors].join('\n'), { cause: error });
  } finally {
    // Errors that the bad line has caused are no fault.
    player.errors.length = 0;
    await player.stop();
    line.close();
  }
}

// They wait most of the time.
it.concurrent('files that never come and a connection that breaks keep no new player from his first battle', async () => {
  // One of each kind: the account, code, data, letters, a picture.
  const lost = [/host\/guest/, /\/main-/, /config\.data/, /first\.json/, /BattleCore_atlas0/];
  const isLost = (url: string): boolean => {
    const found = lost.findIndex((each) => each.test(url));
    return found >= 0 && lost.splice(found, 1).length > 0;
  };
  // Connections break until all of these have been lost.
  const pause = (): number => (lost.length > 0 ? 8000 : 600_000);
  await play('lost files', { pause, isLost, speed: 2e7 }, HASTE);
  expect(lost).toEqual([]);
});

it.concurrent('what came damaged at the first visit is whole at the next one', async () => {
  /** Every file, at the first time that it is asked for. */
  const damaged = new Set<string>();
  let isFirst = true;
  const isDamaged = (url: string): boolean =>
    isFirst && /^\/(js|res|resource|versions)\b/.test(url) && damaged.size < damaged.add(url).size;
  const weather = { pause: () => 600_000, isLost: () => false, isDamaged, speed: 2e7 };
  await play('damaged files', weather, HASTE, async (player, log) => {
    isFirst = false;
    await player.page.reload();
    player.errors.length = 0;
    await reachBattle(player, log);
    expect(player.errors.filter((error) => /can't|fail/.test(error))).toEqual([]);
  });
  expect(damaged.size).toBeGreaterThan(50);
});

/** "1-20" plays by seeds: a break every 5 to 20 s, and every twentieth request is lost. */
const [first, last = first] = (process.env.SEEDS ?? '1-0').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

it.for(seeds)('seed %i: a new player on a bad line reaches his first battle', (seed) => {
  const random = new RandomUtil(1_103_515_245, 12_345, 2 ** 31, seed);
  const pause = (): number => 5000 + 15_000 * random.nextFloat();
  return play(`bad line, seed ${seed}`, { pause, isLost: () => random.nextFloat() < 0.05, speed: 4e6 });
});
