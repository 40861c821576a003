import { it } from 'vitest';
import { ImpatientPlayer } from './impatientPlayer';
import { playAsNewcomer, troublesOf } from './newcomer';

/** "3" or "1-200", see `npm run impatient`. */
const [first, last = first] = (process.env.SEEDS ?? '1-5').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

// They wait most of the time.
it.concurrent.for(seeds)(
  'seed %i: whatever is pressed while everything is late, the lobby lives on',
  async (seed) => {
    const hasty = await ImpatientPlayer.start(seed);
    try {
      await hasty.play();
      await hasty.comeHome();
      await hasty.visitAllPlaces();
      await hasty.startBattle();
      await hasty.player.stop();
    } catch (error) {
      await hasty.player.keepPicture().catch(() => {});
      await hasty.player.stop().catch(() => {});
      throw new Error(`${(error as Error).message}\n${hasty.log.join('\n')}`, { cause: error });
    }
  },
);

/** Only for seeds that are asked for: the whole guide takes minutes. */
it.for(process.env.SEEDS ? seeds : [])(
  'seed %i: a newcomer sees all that there is, whatever comes between',
  (seed) => playAsNewcomer(troublesOf(seed), { name: `newcomer, seed ${seed}`, isWhole: true }),
);
