import type { BattleContent } from './content';
import { install } from './install';
import { playRandomBattles } from './random';

Object.assign(globalThis, {
  randomHashes(content: BattleContent, count: number, seed: number): string[] {
    install(content);
    return playRandomBattles(count, seed, /* verify */ false).hashes;
  },
});
