// File system of mini-game hosts. Browsers have none, and load everything over the network.

/** `code` is 0 on success, and the other values are only set then. */
type DownloadCallback = (code: number, unused1?: unknown, unused2?: unknown, localPath?: string) => void;

interface PlatformFiles {
  unzip(
    zip: string,
    folder: string,
    version: string,
    callback: (code: number, folder?: string, names?: string[]) => void,
  ): void;
  readPkgFile(
    path: string,
    asText: boolean,
    callback: (code: number, data?: string | Uint8Array) => void,
  ): void;
  loadFont?(path: string, callback: (code: number, family?: string) => void): void;
}

let platform: (PlatformFiles & { download(path: string, callback: DownloadCallback): void }) | null = null;

export const MiniFsSystem = {
  /** Sets the host's file system before the game starts. Unused so far: for platforms with a custom one. */
  setPlatform(files: typeof platform): void {
    platform = files;
  },
  isEnable(): boolean {
    return platform !== null;
  },
  download(path: string, callback: DownloadCallback): void {
    if (platform) platform.download(path, callback);
    else callback(-1);
  },
  getPlatformApi(): PlatformFiles | null {
    return platform;
  },
};
