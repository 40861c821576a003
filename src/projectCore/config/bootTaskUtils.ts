import { GzipUtils } from '../../base/gzipUtils';
import { reportError } from '../../base/report';
import { waitForAll } from '../../base/waitForAll';
import { ConfigParser } from '../../data/configParser';
import type { Tables } from '../../data/rows';
import { fontSettings } from '../../engine/text/fonts';
import { CacheManager } from '../../framework/assets/assetManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { type ClientCfg, UserInfo } from '../../protocol/records/userInfo';
import { HttpUtils } from '../net/httpUtils';
import { HostEnvironment, type MainVersion } from '../starter/environment';
import { ResVersionManager } from '../starter/resVersionManager';
import { type ResourceList, UIResHelper } from '../starter/uiResHelper';
import { loadTTFFont } from '../ui/ttfFont';
import { loadCompressedText, loadOptionalText } from './compressedData';
import { loadAssetData, loadText } from './loadAssetData';
import { loadPackageBundle } from './uiPackages';

type Callback = () => void;
/** For example ["res/battle/a.json", { speed: 3 }]. */
type CachedFile = [path: string, content: unknown];

/**
 * Settings for one version of the client. `verFile` applies to both builds of the main code, `verFileA` and `verFileB`
 * only to the first or second one. `ClientCfg.useVersionB` selects the build.
 */
interface VersionCfg extends Partial<Record<(typeof OVERRIDABLE_SETTINGS)[number], string>> {
  verFile?: string;
  verFileA?: string;
  verFileB?: string;
  clientCfg?: ClientCfg;
}
interface ServerCfg {
  versionCfg?: Record<string, VersionCfg>;
  onlineVer?: string;
  onlineVerCfg?: VersionCfg;
  newerVerCfg?: VersionCfg;
  olderVerCfg?: VersionCfg;
}

/**
 * Settings of the host page that the server configuration can replace. `cdnList` doesn't change the URLs of files, because
 * the CDN was set up earlier.
 */
const OVERRIDABLE_SETTINGS = [
  'websocketProtocol',
  'gatewayHost',
  'webProtocol',
  'webHost',
  'webRelativePath',
  'cdnList',
] as const;

/** Compares dotted version numbers: 1.0 < 1.0.9 < 1.0.11. A missing part is less than any number. */
function compareVersions(a: string, b: string): number {
  const partsA = a.split('.').map(Number);
  const partsB = b.split('.').map(Number);
  for (let i = 0; i < Math.max(partsA.length, partsB.length); i++) {
    if (partsA[i] === partsB[i]) continue;
    const isLess = partsA[i] === undefined || partsA[i] < partsB[i];
    return isLess ? -1 : 1;
  }
  return 0;
}

/** Returns the configuration for this version. Versions without one share those for older, online or newer clients. */
function pickVersionCfg(cfg: ServerCfg, version: string): VersionCfg | undefined {
  const versionCfg = cfg.versionCfg?.[version];
  if (versionCfg || !cfg.onlineVer) return versionCfg;
  if (version === cfg.onlineVer) return cfg.onlineVerCfg;
  return compareVersions(version, cfg.onlineVer) > 0 ? cfg.newerVerCfg : cfg.olderVerCfg;
}

/** Parses a version file such as {"res/config.data":"12"}, which is JSON, or Base64 of gzipped JSON. */
export function readVersionFile(text: string): Record<string, string> {
  const isJson = text.startsWith('{');
  return JSON.parse(isJson ? text : GzipUtils.decompressStr2Str(text));
}

/** Loads a patch. Passes null if the file is missing or corrupt. */
function loadPatch(path: string, callback: (tables: Partial<Tables> | null) => void): void {
  if (path.endsWith('.json')) loadAssetData(path, 'json', callback);
  else if (path.endsWith('.bin'))
    loadOptionalText(path, (text) => callback(text ? parsePatch(path, text) : null));
  else {
    // Neither JSON nor a compressed file.
    reportError("can't find json patch file!");
    callback(null);
  }
}
function parsePatch(path: string, text: string): Partial<Tables> | null {
  try {
    return JSON.parse(text);
  } catch (error) {
    reportError(`patch ${path} is no JSON`, error);
    return null;
  }
}

type MainEntryClass = new () => { main(content: object): void };

/** Loads the data files that are needed before the lobby opens. */
export const BootTaskUtils = {
  /** Loads the tables of the game, and patches that replace some of them. */
  parseConfigData(callback: Callback, path = 'res/config.data'): void {
    const parser = new ConfigParser();
    const patches = UserInfo.clientCfg.cfgPatch ?? [];
    const onPartLoaded = waitForAll(1 + patches.length, callback);
    loadCompressedText(path, (text) => {
      // Patches may arrive earlier: the parser keeps them apart from these tables.
      parser.buildFromString(text);
      ConfigParser.mainConfigParser = parser;
      onPartLoaded();
    });
    for (const patch of patches) {
      loadPatch(patch, (tables) => {
        if (tables) parser.addPatchCfg(tables);
        onPartLoaded();
      });
    }
  },

  /** Battle scripts. The main code takes them when it starts. */
  battleFiles: [] as CachedFile[],
  /** Loads all battle scripts, and the avatars of their roles. */
  loadBattleCfgData(
    callback: Callback,
    paths = ['res/battle/battlecfg.data', 'res/battle/avatars.data'],
  ): void {
    const onPartLoaded = waitForAll(paths.length, callback);
    for (const path of paths)
      BootTaskUtils.loadCachedData(
        path,
        (loadedFiles) => {
          BootTaskUtils.battleFiles.push(...loadedFiles);
          onPartLoaded();
        },
        /* isPermanent */ true,
      );
  },
  /** Loads a bundle of small files. Later loads of their paths are served from memory. */
  loadCachedData(path: string, callback: (files: CachedFile[]) => void, isPermanent = false): void {
    loadCompressedText(path, (text) => {
      const files: CachedFile[] = JSON.parse(text);
      for (const [name, content] of files) {
        CacheManager.instance.cache(name, 'json', content);
        if (isPermanent) CacheManager.instance.markAssetAlwaysKeep(name);
      }
      callback(files);
    });
  },

  loadFGuiPkg(callback: Callback, path = 'res/ui/fguipkg.bin'): void {
    loadPackageBundle(path, callback);
  },

  /** Loads the settings of the server, if the host page names their file. */
  getServerCfgData(callback: Callback): void {
    const path = HostEnvironment.getVar('webCfgFullPath');
    if (!path) {
      callback();
      return;
    }
    HttpUtils.send(
      path,
      {},
      (cfg: ServerCfg) => {
        applyServerCfg(cfg);
        callback();
      },
      /* usesPost */ false,
    );
  },

  /** Returns the class of the main entry, or null if its script isn't loaded. */
  getMainCls(): MainEntryClass | null {
    return (globalThis as { MainEntry?: MainEntryClass }).MainEntry ?? null;
  },

  // All below is unused so far, meant for a start with packed atlases, a custom font, or several builds of the main
  // code.
  loadAtlasData(callback: Callback, path = 'resource/assets/atlas.data'): void {
    BootTaskUtils.loadCachedData(path, callback);
  },

  /** Loads the default font for all texts. */
  loadTTFData(callback: Callback, path = 'res/defaultFont.ttf'): void {
    loadTTFFont(path, (code, family) => {
      if (code === 0 && family) fontSettings.defaultFont = family;
      callback();
    });
  },

  loadMain(callback: Callback): void {
    loadMainBuild(UserInfo.clientCfg.useVersionB ? 'b' : 'a', callback);
  },
};

let loadMainCode: (() => Promise<unknown>) | null = null;

/** Sets the loader for main code that is part of the page. It is used if the host names no build. */
export function setMainLoader(load: () => Promise<unknown>): void {
  loadMainCode = load;
}

/** Loads a build of the main code, or the code that is part of the page if the host names no such build. */
export function loadMainBuild(build: 'a' | 'b', callback: Callback): void {
  const [buildA, buildB] = HostEnvironment.getVar('mainVersion') ?? [];
  const version = build === 'a' ? buildA : buildB;
  if (version) loadMainVersion(version, callback);
  else loadBundledMain(callback);
}

function loadBundledMain(callback: Callback): void {
  if (BootTaskUtils.getMainCls()) callback();
  else if (!loadMainCode) reportError('加载main失败!');
  else loadMainCode().then(callback, (error) => reportError('加载main失败!', error));
}

/** Loads the version file and resource list of a build, then its scripts unless the page already contains them. */
function loadMainVersion(version: MainVersion, callback: Callback): void {
  const versions = ResVersionManager.instance;
  const onPartLoaded = waitForAll(2, () => {
    if (BootTaskUtils.getMainCls()) callback();
    else UrlUtils.loadExtraJsList(version.js, callback, (url) => reportError(`加载main失败!${url}`));
  });
  if (version.res) {
    versions.addHashedVersionCfg(version.res);
    loadAssetData(version.res, 'json', (list: ResourceList | null) => {
      UIResHelper.instance.parseResourceInfo(list);
      onPartLoaded();
    });
  } else onPartLoaded();
  if (!version.verFile) {
    onPartLoaded();
    return;
  }
  versions.addHashedVersionCfg(version.verFile);
  const parseVersions = (text: string): void => versions.addVersionConfig(readVersionFile(text));
  loadText(version.verFile, parseVersions, onPartLoaded, { isRequired: false });
}

function applyServerCfg(cfg: ServerCfg): void {
  const version = HostEnvironment.getVar('gameVersion');
  const versionCfg = version ? pickVersionCfg(cfg, version) : undefined;
  if (!versionCfg) return;
  for (const name of OVERRIDABLE_SETTINGS)
    if (versionCfg[name]) HostEnvironment.updateVar(name, versionCfg[name]);
  const mainVersions = HostEnvironment.getVar('mainVersion') ?? [];
  const [buildA, buildB] = mainVersions;
  const { verFile, verFileA, verFileB, clientCfg } = versionCfg;
  if (verFile) for (const mainVersion of mainVersions) mainVersion.verFile = verFile;
  if (buildA && verFileA) buildA.verFile = verFileA;
  if (buildB && verFileB) buildB.verFile = verFileB;
  if (clientCfg) UserInfo.clientCfg = clientCfg;
}
