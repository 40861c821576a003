// Prints the memory usage of loaded files, by group.

import { AssetManager } from '../../framework/assets/assetManager';

interface AssetGroup {
  name: string;
  /** Part of the path that all files of the group have in common. */
  url: string;
}
const OTHER_GROUP = 'OtheAssets';
const MB = 2 ** 20;

let groups: AssetGroup[] = [];

export const MemoryUtil = {
  register(list: AssetGroup[]): void {
    groups = list;
  },
  /** `listsFiles`: also prints each file. */
  memory(listsFiles = true): void {
    const assets = AssetManager.instance.usingAssets();
    const findGroupName = (path: string): string =>
      groups.find(({ url }) => path.includes(url))?.name ?? OTHER_GROUP;
    const printSummary = (name: string, list: typeof assets): void => {
      const size = list.reduce((sum, asset) => sum + asset.size, 0);
      console.log(`${name}: ${list.length} files, ${(size / MB).toFixed(1)} MB`);
    };
    for (const name of [...groups.map((group) => group.name), OTHER_GROUP]) {
      const groupAssets = assets.filter(({ url }) => findGroupName(url) === name);
      printSummary(name, groupAssets);
      if (listsFiles) console.table(groupAssets.map(({ url, size }) => ({ url, size })));
    }
    printSummary('all', assets);
  },
};
