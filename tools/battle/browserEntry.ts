import type { BattleContent } from './content';
import { installContent } from './install';
import { playRandomBattles } from './random';

const functions = {
  randomHashes(content: BattleContent, count: number, seed: number): string[] {
    installContent(content);
    return playRandomBattles(count, seed, /* verify */ false).hashes;
  },
};
export type BrowserFunctions = typeof functions;
Object.assign(globalThis, functions);
