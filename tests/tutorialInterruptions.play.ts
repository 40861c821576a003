import { it } from 'vitest';
import { playTutorial } from './tutorialPlayer';

it('a new player completes the first battle of the tutorial despite interruptions', () =>
  playTutorial(
    (step) =>
      (({ '101_0': 'offline', '101_1': 'reload', '101_2': 'offline', '101_3': 'outsideClicks' }) as const)[
        step
      ] ?? 'none',
  ));
