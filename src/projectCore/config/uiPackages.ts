// Loads UI packages: all of a bundle, or one by name.

import { ByteReader } from '../../base/bytes';
import { reportError } from '../../base/report';
import type { PackageData } from '../../engine/ui/format';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AssetManager } from '../../framework/assets/assetManager';
import { ResBackgroundLoader } from '../../framework/assets/backgroundLoader';
import { setPackageLoader } from '../../framework/panels/asyncPanels';
import { loadCompressedData } from './compressedData';

interface PkgEntry {
  /** Null until the package is loaded, or if that fails. */
  uiPkg: UIPackage | null;
  /** Paths of the atlas images, without duplicates. */
  atlasList: string[];
  cbList: { callback: (entry: PkgEntry) => void; thisArg: unknown }[];
}

const entries = new Map<string, PkgEntry>();
const decoder = new TextDecoder();

function getOrCreateEntry(path: string): PkgEntry {
  const entry = entries.get(path) ?? { uiPkg: null, atlasList: [], cbList: [] };
  entries.set(path, entry);
  return entry;
}

/** Loads UI packages by name, each once. */
export const FGuiUIPackageLoadHelper = {
  /** Returns the path of a package. All functions also accept a path instead of a name. */
  getPkgPath(name: string): string {
    return name.includes('/') ? name : `res/ui/skin/${name}.bin`;
  },

  loadPkg(name: string, callback: (entry: PkgEntry) => void, thisArg: unknown = null): void {
    const path = FGuiUIPackageLoadHelper.getPkgPath(name);
    const isNew = !entries.has(path);
    const entry = getOrCreateEntry(path);
    if (entry.uiPkg) {
      callback.call(thisArg, entry);
      return;
    }
    entry.cbList.push({ callback, thisArg });
    if (!isNew) return;
    const onLoaded = (): void => {
      const wrapper = AssetManager.instance.getAssetWrapper<Uint8Array | null>(path);
      const bytes = wrapper.data;
      wrapper.dispose();
      if (bytes) FGuiUIPackageLoadHelper.parseUIPkg(path, bytes);
      if (entry.uiPkg) return;
      // The callers continue without the package, and can request it again.
      entries.delete(path);
      runCallbacks(path, entry);
    };
    AssetManager.instance.loadAsset(path, onLoaded, /* thisArg */ null, 'binary');
  },

  parseUIPkg(name: string, bytes: Uint8Array): void {
    const path = FGuiUIPackageLoadHelper.getPkgPath(name);
    const entry = getOrCreateEntry(path);
    if (entry.uiPkg) return;
    let data: PackageData;
    try {
      data = JSON.parse(decoder.decode(bytes));
    } catch (error) {
      reportError(`ui package ${path} can't be read`, error);
      return;
    }
    entry.uiPkg = UIPackage.addPackage(data);
    entry.atlasList = [...new Set(data.atlases.map((atlas) => atlas.file))];
    ResBackgroundLoader.add(entry.atlasList);
    runCallbacks(path, entry);
  },
};

setPackageLoader((name, done) => FGuiUIPackageLoadHelper.loadPkg(name, done));

function runCallbacks(path: string, entry: PkgEntry): void {
  for (const { callback, thisArg } of entry.cbList.splice(0)) {
    try {
      callback.call(thisArg, entry);
    } catch (error) {
      reportError(`fgui uipkg cb fail!${path}`, error);
    }
  }
}

/** Loads a bundle of UI packages. Format: number of packages, then name, length and data of each. */
export function loadPackageBundle(path: string, callback: () => void): void {
  loadCompressedData(path, (bytes: Uint8Array) => {
    const reader = new ByteReader(bytes);
    for (let remaining = reader.readShort(); remaining > 0; remaining--) {
      const name = reader.readUTF();
      FGuiUIPackageLoadHelper.parseUIPkg(name, reader.readBytes(reader.readInt()));
    }
    callback();
  });
}
