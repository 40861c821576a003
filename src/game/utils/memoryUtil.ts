// Writes into the console how much memory the loaded files take, by their kind.

import { AssetManager } from '../../framework/assets/assetManager';

interface AssetGroup {
  name: string;
  /** What all paths of this group have in them. */
  url: string;
}
const OTHERS = 'OtheAssets';
const MB = 2 ** 20;

let groups: AssetGroup[] = [];

export const MemoryUtil = {
  register(list: AssetGroup[]): void {
    groups = list;
  },
  /** With `files` every file is listed too. */
  memory(files = true): void {
    const assets = AssetManager.instance.usingAssets();
    const groupOf = (path: string): string => groups.find(({ url }) => path.includes(url))?.name ?? OTHERS;
    const say = (name: string, list: typeof assets): void => {
      const size = list.reduce((sum, asset) => sum + asset.size, 0);
      console.log(`${name}: ${list.length} files, ${(size / MB).toFixed(1)} MB`);
    };
    for (const name of [...groups.map((group) => group.name), OTHERS]) {
      const own = assets.filter(({ url }) => groupOf(url) === name);
      say(name, own);
      if (files) console.table(own.map(({ url, size }) => ({ url, size })));
    }
    say('all', assets);
  },
};
