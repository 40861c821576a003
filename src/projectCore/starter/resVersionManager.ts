// From the path of a file to the address it is loaded from: its version, its hashed name, and the CDN.

import { AssetManager } from '../../framework/assets/assetManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from './environment';
import { hashedName } from './hashedName';

interface VersionEntry {
  url: string;
  cdnUrl: string;
}

export class ResVersionManager {
  static readonly instance = new ResVersionManager();
  useHashedUrl = false;
  private readonly _entries = new Map<string, VersionEntry>();
  private readonly _packaged = new Set<string>();
  private readonly _hashed = new Map<string, string>();
  private _cdn: string[] = [];

  init(): void {
    AssetManager.instance.setUrlFormatter((path) => this.getVirtualUrl(path));
  }

  /** Files that come with the application are never taken from the CDN. */
  setupPkgFiles(files: [string, string][] | null): void {
    for (const [path, version] of files ?? []) {
      const names = this.useHashedUrl ? [this.getHashedUrl(path), path] : [path];
      for (const name of names) this._packaged.add(name).add(UrlUtils.getUrlWithVersion(name, version));
    }
  }

  setupCdn(cdn: string | string[]): void {
    this._cdn = typeof cdn === 'string' ? [cdn] : cdn;
  }
  getCdn(): string | null {
    return this._cdn[Math.floor(Math.random() * this._cdn.length)] ?? null;
  }

  getHashedUrl(path: string): string {
    let hashed = this._hashed.get(path);
    if (!hashed) {
      hashed = hashedName(path, HostEnvironment.getVar('resNameSalt') ?? '');
      this._hashed.set(path, hashed);
    }
    return hashed;
  }

  /** A version or list file that is itself named with its version. */
  addHashedVersionCfg(versioned: string): void {
    const { url: plain, version } = UrlUtils.getVersionUrlInfo(versioned);
    const name = this.useHashedUrl ? this.getHashedUrl(plain) : plain;
    const url = UrlUtils.getUrlWithVersion(name, version);
    const packaged = this._packaged.has(plain);
    if (packaged) this._packaged.add(versioned).add(name).add(url);
    const entry = { url, cdnUrl: packaged ? url : this.onCdn(url) };
    for (const key of [plain, versioned, name, url]) this._entries.set(key, entry);
  }

  /** The contents of a version file: path (or hashed name) to version. */
  addVersionConfig(versions: Record<string, string | number>): void {
    for (const [path, version] of Object.entries(versions)) {
      const url = UrlUtils.getUrlWithVersion(path, version);
      this._entries.set(path, { url, cdnUrl: this._packaged.has(path) ? url : this.onCdn(url) });
    }
  }

  getVirtualUrl(path: string, useCdn = true): string {
    const entry = this.find(path) ?? { url: path, cdnUrl: path };
    return useCdn && !this._packaged.has(path) && !entry.url.includes(':') ? entry.cdnUrl : entry.url;
  }

  isContainUrl(path: string): boolean {
    return this.find(path) !== undefined;
  }

  private find(path: string): VersionEntry | undefined {
    return (
      (this.useHashedUrl ? this._entries.get(this.getHashedUrl(path)) : undefined) ?? this._entries.get(path)
    );
  }

  private onCdn(url: string): string {
    return (this.getCdn() ?? '') + url;
  }
}
