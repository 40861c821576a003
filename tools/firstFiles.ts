// What the page itself says of the game's files: their versions, so that a browser keeps them for the next visit, and
// which of them every start needs, so that all of these are on their way before a script runs.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import type { HtmlTagDescriptor, Plugin, ResolvedConfig, Rolldown } from 'vite';
import { KEPT } from '../server/web/files.ts';
import { hashOf, named, ROOT } from './content/paths.ts';
import { filesIn } from './content/trace.ts';

const RESOURCE_LIST = 'resource/default.res.json';
const VERSIONS = 'versions.json';
/** What a start needs is asked for in turns, so that nothing takes the way from what is needed before it. */
const FIRST = 'versions.json resource/default.res.json res/login/uipkg.bin';
const TITLE = `res/font/first.json res/login/randnames.bin res/login/badwords.bin
  res/ui/skin/Login_* res/fguibg/login/BeiJing*`;
/** The lobby opens with its pages; what lies on them may come a moment later. */
const LOBBY = [
  'res/config.data res/ui/fguipkg.bin res/proto.json res/battle/*.data',
  'res/ui/skin/Common_lobby* res/ui/skin/Lobby* res/ui/skin/Challenge*',
  `res/fguibg/lobby/lobby_bg* res/fguibg/challenge/ZhuoZi*
  res/font/*-lobby-[479]* res/font/*-names-[47]* res/font/Noto*-talk-7*`,
  `res/img/funicon/800.* res/img/material/gold/small/* res/img/material/gold/middle/gem-stone.*
  res/img/material/basic/small/high-voltage.* res/img/material/head/middle/101.*
  res/img/material/headframe/middle/201.* res/img/material/itemframe/item_[15].*`,
];
/** Battles and other screens. */
const REST = 'res/ui/screens.bin';
/**
 * Each turn waits in a template until the files before it have come or are lost. The window hears nothing of a link's
 * "load". Whoever has them from the last visit sees the title first: reading the others would hold it up.
 */
const NEXT_TURN = `const isKept = ({ href }) => {
  const [{ transferSize, responseStart } = {}] = performance.getEntriesByName(href);
  return transferSize === 0 && responseStart > 0;
};
const takeTurn = (mayWait) => {
  const next = document.querySelector('.coming') ? null : document.querySelector('template');
  if (!next) return;
  if (mayWait && next.className === 'late' && !document.querySelector('.stage:not(.blank)')) {
    setTimeout(takeTurn, 100, true);
    return;
  }
  document.head.append(next.content);
  next.remove();
};
const onEnd = ({ target }) => {
  if (target.className !== 'coming') return;
  target.className = '';
  takeTurn(isKept(target));
};
document.addEventListener('load', onEnd, true);
document.addEventListener('error', onEnd, true);`;
/** Of the digest by which the server knows a file. */
const DIGITS = 6;
const versionOf = (data: string | Uint8Array): string =>
  createHash('sha1').update(data).digest('hex').slice(0, DIGITS);
const HOUR_MS = 3_600_000;

/** What page and server must have in common: the rules of battles, their scripts, the tables, and how the two talk. */
export const sharedFiles = (): string[] =>
  [
    'src/base',
    'src/protocol',
    'src/data',
    'src/battle',
    'content/battle',
    'content/tables',
    'content/world',
  ].flatMap((folder) => filesIn(path.join(ROOT, folder), /\.(ts|json)$/));

/** Every file of the game, by the path under which the game knows it. */
function filesOf(folder: string): Map<string, Buffer> {
  const files = fs.readdirSync(folder, { recursive: true, withFileTypes: true });
  const found = files
    .filter((file) => file.isFile())
    .map((file): [string, Buffer] => {
      const whole = path.join(file.parentPath, file.name);
      const name = path.relative(folder, whole).replaceAll(path.sep, '/');
      return [name.startsWith('resource/') ? name : `res/${name}`, fs.readFileSync(whole)];
    });
  return new Map(found.sort());
}

/**
 * Pages that are open know where each picture lay in yesterday's file: it stays for an hour. The next build puts another
 * file in its place, and the second name under which it lies here is then its only one, and has a new date.
 */
function keep(folder: string, versions: Map<string, string>): void {
  const today = new Map(
    [...versions].map(([name, version]) => [`${version}-${path.basename(name)}`, name.replace(/^res\//, '')]),
  );
  fs.mkdirSync(KEPT, { recursive: true });
  for (const name of fs.readdirSync(KEPT)) {
    const { nlink, ctimeMs } = fs.statSync(path.join(KEPT, name));
    // After an update that was taken back the same file is part of the build again, and its hour hasn't begun.
    if (nlink === 1 && (today.has(name) || ctimeMs < Date.now() - HOUR_MS)) fs.rmSync(path.join(KEPT, name));
  }
  try {
    for (const [name, file] of today) {
      const kept = path.join(KEPT, name);
      if (!fs.existsSync(kept)) fs.linkSync(path.join(folder, file), kept);
    }
  } catch {
    // Some disks know no second names: there old pages get today's files.
  }
}

function withImports(bundle: Rolldown.OutputBundle, name: string): string[] {
  const chunk = bundle[name] as Rolldown.OutputChunk;
  return [name, ...chunk.imports.flatMap((each) => withImports(bundle, each))];
}

/** A plugin "naming" may offer it: then the files themselves are written too, under these names. */
export interface Naming {
  nameOf(name: string): string;
}

export function firstFiles(folder: string): Plugin {
  let config: ResolvedConfig;
  let naming: Naming | undefined;
  const versions = new Map<string, string>();
  let files = new Map<string, Buffer>();
  const nameOf = (name: string): string => naming?.nameOf(name) ?? name;
  return {
    name: 'first-files',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
      naming = config.plugins.find(({ name }) => name === 'naming')?.api;
    },
    buildStart() {
      const emit = (name: string, source: string | Uint8Array): void => {
        this.emitFile({ type: 'asset', fileName: nameOf(name), source });
      };
      files = filesOf(folder);
      for (const [name, data] of files) versions.set(name, versionOf(data));
      if (naming) for (const [name, data] of files) emit(name, data);
      else keep(folder, versions);
      const list = JSON.stringify(
        Object.fromEntries([...versions].map(([name, digest]) => [nameOf(name), digest])),
      );
      versions.set(VERSIONS, versionOf(list));
      emit(VERSIONS, list);
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const built = Object.values(bundle!);
        // Several homes: the game draws one for each file.
        const [home, ...others] = (config.env.VITE_CDN ?? '').split(',');
        const withVersion = (name: string): string => `${name}?v=${versions.get(name)}`;
        const sizeOf = (name: string): number => files.get(name)?.length ?? 0;
        // While the largest travel, the small ones come one after the other.
        const addressesOf = (patterns: string): string[] =>
          named([...versions.keys()], patterns)
            .filter(() => others.length === 0)
            .sort((a, b) => sizeOf(b) - sizeOf(a))
            .map((name) => `${home}${nameOf(name)}?v=${versions.get(name)}`);
        const scriptsOf = (...names: string[]): string[] =>
          built
            .filter((file) => file.type === 'chunk' && names.includes(file.name))
            .flatMap(({ fileName }) => withImports(bundle!, fileName))
            .filter((name) => !html.includes(name))
            .map((name) => config.base + name);
        const links = (addresses: string[], attrs = {}): HtmlTagDescriptor[] =>
          [...new Set(addresses)].map((href) => {
            // No "modulepreload": Firefox never asks again for a script that it lost so, and older iPhones don't know it.
            const as = href.endsWith('.js') ? 'script' : 'fetch';
            const kind = { rel: 'preload', as, crossorigin: true };
            return { tag: 'link', injectTo: 'head', attrs: { ...kind, href, class: 'coming', ...attrs } };
          });
        const later = (addresses: string[], attrs = {}): HtmlTagDescriptor => ({
          tag: 'template',
          injectTo: 'head',
          attrs,
          children: links(addresses, { fetchpriority: 'low' }),
        });
        const loginVersion = { res: withVersion(RESOURCE_LIST), verFile: withVersion(VERSIONS) };
        // Of what was written, not of what was built from it: that may differ in a last digit between two machines.
        const rules = hashOf(...sharedFiles().map((file) => fs.readFileSync(file)));
        // The page names its scripts, and the list of versions everything else.
        const build = versionOf(html + loginVersion.verFile);
        const vars = JSON.stringify({ loginVersion, rulesVersion: rules, buildVersion: build });
        const host = `window.game_js_vars = Object.assign(window.game_js_vars || {}, ${vars});`;
        const tags: HtmlTagDescriptor[] = [
          { tag: 'script', children: NEXT_TURN, injectTo: 'head' },
          ...links(addressesOf(FIRST)),
          later(addressesOf(TITLE)),
          later([...scriptsOf('main', 'lib'), ...LOBBY.flatMap(addressesOf)], { class: 'late' }),
          later([...scriptsOf('lateParts'), ...addressesOf(REST)], { class: 'late' }),
          { tag: 'script', children: host, injectTo: 'body-prepend' },
        ];
        // Indentation and comments stay here.
        return { html: html.replace(/\n\s*(\/\/.*)?/g, '\n'), tags };
      },
    },
  };
}
