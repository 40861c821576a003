import type { BattleContent } from './content';
import { installContent } from './install';
import { playRandomBattles } from './random';

Object.assign(globalThis, {
  randomHashes(content: BattleContent, count: number, seed: number): string[] {
    installContent(content);
    return playRandomBattles(count, seed, /* verify */ false).hashes;
  },
});
