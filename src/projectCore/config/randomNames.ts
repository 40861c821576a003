import { HostEnvironment } from '../starter/environment';
import { loadCompressedText } from './compressedData';

const SECTION_SEPARATOR = '!split!\n';
/** First and second halves of names, for example [["big", "red"], ["bear", "fox"]]. */
let nameParts: string[][] = [];
/** Free names that the server proposes. */
let offeredNames: string[] = [];
const pickRandom = (list: string[]): string => list[Math.floor(Math.random() * list.length)];

/** Kind of text that the platform checks: nicknames. */
export const NICKNAME_CHECK = 1;

/** Suggests names for new players. */
export const RandomNameUtils = {
  initRandomName(path: string, callback: () => void): void {
    loadCompressedText(path, (text) => {
      const sections = text.split(SECTION_SEPARATOR).filter(Boolean);
      nameParts = sections.map((section) => section.split('\n').filter(Boolean));
      callback();
    });
  },
  /** Sets names that `getRandomName` returns in turn, instead of random ones. */
  setOfferedNames(names: string[]): void {
    offeredNames = names;
  },
  getRandomName(): string {
    const offeredName = offeredNames.shift();
    if (offeredName) {
      offeredNames.push(offeredName);
      return offeredName;
    }
    if (nameParts.length === 0) return `rand${Math.floor(Math.random() * 100000)}`;
    // A name consists of one part from each of the first two sections.
    return nameParts.slice(0, 2).map(pickRandom).join('');
  },
  /** Checks a text of a kind, such as `NICKNAME_CHECK`. Calls back with code 0 if it is allowed. */
  checkMsgValid(text: string, kind: number, callback: (code: number, text?: string) => void): void {
    if (HostEnvironment.getVar('funcCheckMsgValid'))
      HostEnvironment.callFunc('funcCheckMsgValid', text, kind, callback);
    else callback(0, text);
  },
};
