import { AssetManager } from '../../framework/assets/assetManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from './environment';
import { hashedName } from './hashedName';

interface VersionEntry {
  /** Relative URL with the version. */
  url: string;
  /** URL on the CDN. Same as `url` for packaged files and absolute URLs. */
  cdnUrl: string;
}

/** Maps file paths to URLs, with the version, the hashed name and the CDN of the file. */
export class ResVersionManager {
  static readonly instance = new ResVersionManager();
  useHashedUrl = false;
  /** By path or hashed name, with or without the version. */
  private readonly _entries = new Map<string, VersionEntry>();
  /** Paths and hashed names, with and without the version. */
  private readonly _packagedFiles = new Set<string>();
  private readonly _hashedNames = new Map<string, string>();
  private _cdnUrls: string[] = [];

  init(): void {
    AssetManager.instance.setUrlFormatter((path) => this.getVirtualUrl(path));
  }

  /** Registers files of the installed application, which are never loaded from the CDN. */
  setupPkgFiles(files: [string, string][] | null): void {
    for (const [path, version] of files ?? []) {
      const names = this.useHashedUrl ? [this.getHashedUrl(path), path] : [path];
      for (const name of names) this._packagedFiles.add(name).add(UrlUtils.getUrlWithVersion(name, version));
    }
  }

  /** Must be called before files are added, because each file gets its CDN then. */
  setupCdn(cdn: string | string[]): void {
    this._cdnUrls = typeof cdn === 'string' ? [cdn] : cdn;
  }
  /** Returns a random CDN, so that all of them get the same load. */
  getCdn(): string | null {
    return this._cdnUrls[Math.floor(Math.random() * this._cdnUrls.length)] ?? null;
  }

  getHashedUrl(path: string): string {
    let hashedFileName = this._hashedNames.get(path);
    if (!hashedFileName) {
      hashedFileName = hashedName(path, HostEnvironment.getVar('resNameSalt') ?? '');
      this._hashedNames.set(path, hashedFileName);
    }
    return hashedFileName;
  }

  /** Adds a file by a path with its version: "res/12~list.json". Hashes the name only with `useHashedUrl`. */
  addHashedVersionCfg(versionedPath: string): void {
    const { url: unversionedPath, version } = UrlUtils.getVersionUrlInfo(versionedPath);
    const name = this.useHashedUrl ? this.getHashedUrl(unversionedPath) : unversionedPath;
    const url = UrlUtils.getUrlWithVersion(name, version);
    const entry = this.createEntry(unversionedPath, url);
    // Callers use the original or the hashed path, with or without the version.
    for (const key of [unversionedPath, versionedPath, name, url]) this._entries.set(key, entry);
  }

  /** Adds the content of a version file, which maps paths or hashed names to versions: { "res/a.json": 12 }. */
  addVersionConfig(versions: Record<string, string | number>): void {
    for (const [path, version] of Object.entries(versions)) {
      this._entries.set(path, this.createEntry(path, UrlUtils.getUrlWithVersion(path, version)));
    }
  }

  /** Returns the URL from which a file is loaded. Unknown paths stay as they are. */
  getVirtualUrl(path: string, useCdn = true): string {
    const entry = this.findEntry(path);
    if (!entry) return path;
    return useCdn ? entry.cdnUrl : entry.url;
  }

  isContainUrl(path: string): boolean {
    return this.findEntry(path) !== undefined;
  }

  private findEntry(path: string): VersionEntry | undefined {
    const hashedEntry = this.useHashedUrl ? this._entries.get(this.getHashedUrl(path)) : undefined;
    return hashedEntry ?? this._entries.get(path);
  }

  private createEntry(path: string, url: string): VersionEntry {
    const isAbsolute = url.includes(':');
    const usesCdn = !isAbsolute && !this._packagedFiles.has(path);
    return { url, cdnUrl: usesCdn ? (this.getCdn() ?? '') + url : url };
  }
}
