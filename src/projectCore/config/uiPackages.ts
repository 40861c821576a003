// Loads UI packages: many at once from the bundle, or one by name.

import { UIPackage } from '../../engine/ui/uiPackage';
import { AssetManager } from '../../framework/assets/assetManager';
import { ByteReader } from '../../framework/base/bytes';
import { reportError } from '../../framework/base/report';
import { loadCompressedData } from './compressedData';

export interface PkgEntry {
  uiPkg: UIPackage | null;
  /** Files of its atlases, each once. */
  atlasList: string[];
  cbList: { callback: (entry: PkgEntry) => void; target: unknown }[];
}

const entries = new Map<string, PkgEntry>();
const decoder = new TextDecoder();

function entryOf(path: string): PkgEntry {
  let entry = entries.get(path);
  if (!entry) entries.set(path, (entry = { uiPkg: null, atlasList: [], cbList: [] }));
  return entry;
}

export const FGuiUIPackageLoadHelper = {
  getPkgPath(name: string): string {
    return name.includes('/') ? name : `res/ui/skin/${name}.bin`;
  },

  loadPkg(name: string, callback: (entry: PkgEntry) => void, target: unknown = null): void {
    const path = FGuiUIPackageLoadHelper.getPkgPath(name);
    const first = !entries.has(path);
    const entry = entryOf(path);
    if (entry.uiPkg) {
      callback.call(target, entry);
      return;
    }
    entry.cbList.push({ callback, target });
    if (!first) return;
    AssetManager.instance.loadAsset(
      path,
      () => {
        const wrapper = AssetManager.instance.getAssetWrapper<Uint8Array | null>(path);
        const bytes = wrapper.data;
        wrapper.dispose();
        if (bytes) FGuiUIPackageLoadHelper.parseUIPkg(path, bytes);
        // What could not be loaded may be asked for again.
        else entries.delete(path);
      },
      null,
      'binary',
    );
  },

  parseUIPkg(name: string, bytes: Uint8Array): void {
    const path = FGuiUIPackageLoadHelper.getPkgPath(name);
    const entry = entryOf(path);
    if (entry.uiPkg) return;
    const data = JSON.parse(decoder.decode(bytes));
    entry.uiPkg = UIPackage.addPackage(data);
    entry.atlasList = [...new Set<string>(data.atlases.map((atlas: { file: string }) => atlas.file))];
    for (const { callback, target } of entry.cbList.splice(0)) {
      try {
        callback.call(target, entry);
      } catch (error) {
        reportError(`fgui uipkg cb fail!${path}`, error);
      }
    }
  },
};

/** A count, then name, length and data of each package. */
export function loadPackageBundle(path: string, callback: () => void): void {
  loadCompressedData(path, (bytes: Uint8Array) => {
    const reader = new ByteReader(bytes);
    for (let left = reader.readShort(); left > 0; left--) {
      const name = reader.readUTF();
      FGuiUIPackageLoadHelper.parseUIPkg(name, reader.readBytes(reader.readInt()));
    }
    callback();
  });
}
