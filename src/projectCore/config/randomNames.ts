import { HostEnvironment } from '../starter/environment';
import { loadCompressedData } from './compressedData';

const SECTION = '!split!\n';
let parts: string[][] = [];
let free: string[] = [];
const pick = (list: string[]): string => list[Math.floor(Math.random() * list.length)];

export const RandomNameUtils = {
  initRandomName(path: string, callback: () => void): void {
    loadCompressedData(
      path,
      (text: string) => {
        parts = text
          .split(SECTION)
          .filter(Boolean)
          .map((section) => section.split('\n').filter(Boolean));
        callback();
      },
      true,
      false,
    );
  },
  /** Names that nobody has, as the server knows. From now on they are offered in turn. */
  offer(names: string[]): void {
    free = names;
  },
  getRandomName(): string {
    const name = free.shift();
    if (name) {
      free.push(name);
      return name;
    }
    if (parts.length === 0) return `rand${Math.floor(Math.random() * 100000)}`;
    return parts.slice(0, 2).map(pick).join('');
  },
  /** Kind 1 nickname, 4 chat message. Code 0: the text may be used. */
  checkMsgValid(text: string, kind: number, callback: (code: number, text?: string) => void): void {
    if (HostEnvironment.getVar('funcCheckMsgValid'))
      HostEnvironment.callFunc('funcCheckMsgValid', text, kind, callback);
    else callback(0, text);
  },
};
