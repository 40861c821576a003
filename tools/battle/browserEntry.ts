import type { FightingContent } from './content';
import { install } from './install';
import { playRandom } from './random';

Object.assign(globalThis, {
  randomHashes(content: FightingContent, count: number, seed: number): string[] {
    install(content);
    return playRandom(count, seed, false).hashes;
  },
});
