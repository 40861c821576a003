import type { BattleContent } from './content';
import { installContent } from './install';
import { playRandomBattles } from './random';

function hashRandomBattles(content: BattleContent, count: number, seed: number): string[] {
  installContent(content);
  return playRandomBattles(count, seed, /* verify */ false).hashes;
}

declare global {
  interface Window {
    hashRandomBattles: typeof hashRandomBattles;
  }
}
window.hashRandomBattles = hashRandomBattles;
