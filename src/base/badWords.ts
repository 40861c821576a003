interface TrieNode {
  children: Map<string, TrieNode>;
  /** True if a word ends here. */
  isWord: boolean;
}

const createNode = (): TrieNode => ({ children: new Map(), isWord: false });
/** The forbidden words, one character per level of the tree. */
let root = createNode();

const IGNORED_CHAR = /[\s\p{P}\p{S}]/u;
const normalize = (char: string): string => char.normalize('NFKC').toLowerCase();

function addWord(word: string): void {
  let node = root;
  for (const char of word) {
    // The search skips these characters, too.
    if (IGNORED_CHAR.test(char)) continue;
    const normalizedChar = normalize(char);
    const child = node.children.get(normalizedChar) ?? createNode();
    node.children.set(normalizedChar, child);
    node = child;
  }
  if (node !== root) node.isWord = true;
}

/** Returns the index after the longest forbidden word that begins at `start`, or -1. */
function findMatchEnd(chars: string[], start: number): number {
  let node: TrieNode | undefined = root;
  let end = -1;
  for (let i = start; i < chars.length; i++) {
    if (i > start && IGNORED_CHAR.test(chars[i])) continue;
    node = node.children.get(normalize(chars[i]));
    if (!node) break;
    if (node.isWord) end = i + 1;
  }
  return end;
}

/** Filter for forbidden words in names and chat. Ignores case, spaces, punctuation and full-width forms. */
export const BadWordChecker = {
  /** Sets the forbidden words, one per line. */
  init(words: string): void {
    root = createNode();
    for (const word of words.split(/\r?\n/)) addWord(word);
  },

  /** Returns true if the text contains no forbidden word. */
  validate(text: string): boolean {
    const chars = [...text];
    return chars.every((_, start) => findMatchEnd(chars, start) < 0);
  },

  replace(text: string, replacement = '*'): string {
    const chars = [...text];
    let start = 0;
    while (start < chars.length) {
      const end = findMatchEnd(chars, start);
      if (end < 0) start++;
      else {
        chars.fill(replacement, start, end);
        start = end;
      }
    }
    return chars.join('');
  },
};
