// File system of mini-game hosts. Browsers have none, and load everything over the network.

type FileCallback = (code: number, ...values: any[]) => void;

interface PlatformFiles {
  unzip(zip: string, folder: string, version: string, callback: FileCallback): void;
  readPkgFile(path: string, asText: boolean, callback: FileCallback): void;
  loadFont?(path: string, callback: FileCallback): void;
}

let platform: (PlatformFiles & { download(path: string, callback: FileCallback): void }) | null = null;

export const MiniFsSystem = {
  /** Sets the host's file system. Must be called before the game starts. */
  setPlatform(files: typeof platform): void {
    platform = files;
  },
  isEnable(): boolean {
    return platform !== null;
  },
  download(path: string, callback: FileCallback): void {
    if (platform) platform.download(path, callback);
    else callback(-1);
  },
  getPlatformApi(): PlatformFiles | null {
    return platform;
  },
};
