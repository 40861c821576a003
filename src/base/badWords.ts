// Words that names and chat lines may not hold; one word a line. Case, spaces and full-width forms don't hide one.

interface TrieNode {
  next: Map<string, TrieNode>;
  end: boolean;
}

let root: TrieNode = { next: new Map(), end: false };

const IGNORED = /[\s\p{P}\p{S}]/u;
const normalize = (char: string): string => char.normalize('NFKC').toLowerCase();

/** Places (in characters) behind the longest listed word that begins at `at`; -1 when none does. */
function matchEnd(chars: string[], at: number): number {
  let branch: TrieNode | undefined = root;
  let end = -1;
  for (let i = at; i < chars.length; i++) {
    if (i > at && IGNORED.test(chars[i])) continue;
    branch = branch.next.get(normalize(chars[i]));
    if (!branch) break;
    if (branch.end) end = i + 1;
  }
  return end;
}

export const BadWordChecker = {
  init(words: string): void {
    root = { next: new Map(), end: false };
    for (const word of words.split(/\r?\n/)) {
      let branch = root;
      for (const char of word.trim()) {
        const key = normalize(char);
        let next = branch.next.get(key);
        if (!next) branch.next.set(key, (next = { next: new Map(), end: false }));
        branch = next;
      }
      if (branch !== root) branch.end = true;
    }
  },

  /** True when the text holds no listed word. */
  validate(text: string): boolean {
    const chars = [...text];
    return chars.every((_, at) => matchEnd(chars, at) < 0);
  },

  replace(text: string, mark = '*'): string {
    const chars = [...text];
    for (let at = 0; at < chars.length; at++) {
      const end = matchEnd(chars, at);
      for (; at < end; at++) chars[at] = mark;
    }
    return chars.join('');
  },
};
