// The file system of mini-game hosts. A browser has none: everything is loaded from the web.

type FileCallback = (code: number, ...values: any[]) => void;

interface PlatformFiles {
  unzip(zip: string, folder: string, version: string, callback: FileCallback): void;
  readPkgFile(path: string, asText: boolean, callback: FileCallback): void;
  loadFont?(path: string, callback: FileCallback): void;
}

let platform: (PlatformFiles & { download(path: string, callback: FileCallback): void }) | null = null;

export const MiniFsSystem = {
  /** A host with files of its own plugs them in before the start. */
  use(files: typeof platform): void {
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
