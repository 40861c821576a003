import { it } from 'vitest';
import { ImpatientPlayer } from './impatientPlayer';
import { readSeeds } from './seeds';
import { createRandomInterruptions, playTutorial } from './tutorialPlayer';

const seeds = readSeeds(5);

// Concurrent, because these tests spend most of their time waiting.
it.concurrent.for(seeds)(
  'seed %i: the lobby still works after random clicks on a slow network',
  async (seed) => {
    const impatient = await ImpatientPlayer.start(seed);
    try {
      await impatient.play();
      await impatient.returnToLobby();
      await impatient.openAllPages();
      await impatient.startBattle();
      await impatient.player.stop();
    } catch (error) {
      await impatient.player.saveScreenshot().catch(() => {});
      await impatient.player.stop().catch(() => {});
      throw new Error(`${(error as Error).message}\n${impatient.log.join('\n')}`, { cause: error });
    }
  },
);

/** Runs only with explicit seeds, because the whole tutorial takes minutes. */
it.for(process.env.SEEDS ? seeds : [])(
  'seed %i: a new player completes the tutorial despite random interruptions',
  (seed) =>
    playTutorial(createRandomInterruptions(seed), {
      name: `tutorialPlayer, seed ${seed}`,
      playsAllGroups: true,
    }),
);
