// What the page itself says of the game's files: their versions, so that a browser keeps them for the next visit, and
// which of them every start needs, so that all of these are on their way before a script runs.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite';

const RESOURCE_LIST = 'resource/default.res.json';
/** For the title, and then for the lobby. */
const FILES = [
  /^resource\/default\.res\.json$|^res\/(font\/(first|slices)\.json|login\/uipkg\.bin|ui\/skin\/Login_|fguibg\/login\/BeiJing)/,
  /^res\/(config\.data|ui\/fguipkg\.bin|proto\.json|battle\/\w+\.data|login\/(randnames|badwords)\.bin|font\/\w+-lobby-(?!500)\w+\.woff2|ui\/skin\/(Common_lobby|Lobby|Challenge))/,
];
const SCRIPTS = [['developmentHost'], ['main']];
/** Of the digest by which the server knows a file. */
const DIGITS = 6;

function versionsOf(folder: string): Map<string, string> {
  const files = fs.readdirSync(folder, { recursive: true, withFileTypes: true });
  const versions = files
    .filter((file) => file.isFile())
    .map((file): [string, string] => {
      const whole = path.join(file.parentPath, file.name);
      const name = path.relative(folder, whole).replaceAll(path.sep, '/');
      const digest = createHash('sha1').update(fs.readFileSync(whole)).digest('hex');
      return [name.startsWith('resource/') ? name : `res/${name}`, digest.slice(0, DIGITS)];
    });
  return new Map(versions.sort());
}

function withImports(bundle: Rolldown.OutputBundle, name: string): string[] {
  const chunk = bundle[name] as Rolldown.OutputChunk;
  return [name, ...chunk.imports.flatMap((each) => withImports(bundle, each))];
}

export function firstFiles(folder: string): Plugin {
  let versions = new Map<string, string>();
  return {
    name: 'first-files',
    apply: 'build',
    buildStart() {
      versions = versionsOf(folder);
      const source = JSON.stringify(Object.fromEntries(versions));
      this.emitFile({ type: 'asset', name: 'versions.json', source });
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const built = Object.values(bundle!);
        const list = built.find(({ fileName }) => fileName.includes('versions'))!.fileName;
        const address = (name: string): string => `${name}?v=${versions.get(name)}`;
        const known = new Set<string>();
        const tags = FILES.flatMap((pattern, later): HtmlTagDescriptor[] => {
          const priority = later ? { fetchpriority: 'low' } : {};
          const scripts = built
            .filter((file) => file.type === 'chunk' && SCRIPTS[later].includes(file.name))
            .flatMap(({ fileName }) => withImports(bundle!, fileName))
            .filter((name) => !html.includes(name) && !known.has(name) && known.add(name));
          const files = [...versions.keys()].filter((name) => pattern.test(name)).map(address);
          return [
            ...scripts.map((name) => ({
              rel: 'modulepreload',
              crossorigin: true,
              href: `/${name}`,
              ...priority,
            })),
            ...[later ? [] : list, files].flat().map((name) => ({
              rel: 'preload',
              as: name.includes('.woff2') ? 'font' : 'fetch',
              crossorigin: true,
              href: `/${name}`,
              ...priority,
            })),
          ].map((attrs) => ({ tag: 'link', attrs, injectTo: 'head' }));
        });
        const loginVersion = JSON.stringify({ res: address(RESOURCE_LIST), verFile: list });
        const host = `(window.game_js_vars = window.game_js_vars || {}).loginVersion = ${loginVersion};`;
        return [...tags, { tag: 'script', children: host, injectTo: 'body-prepend' }];
      },
    },
  };
}
