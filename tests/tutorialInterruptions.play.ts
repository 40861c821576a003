import { it } from 'vitest';
import { type Interruption, playTutorial } from './tutorialPlayer';

const INTERRUPTION_BY_STEP: Record<string, Interruption> = {
  '101_0': 'offline',
  '101_1': 'reload',
  '101_2': 'offline',
  '101_3': 'outsideClicks',
};

it('a new player completes the first battle of the tutorial despite interruptions', () =>
  playTutorial((step) => INTERRUPTION_BY_STEP[step] ?? 'none'));
