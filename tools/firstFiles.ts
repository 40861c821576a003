// What the page itself says of the game's files: their versions, so that a browser keeps them for the next visit, and
// which of them every start needs, so that all of these are on their way before a script runs.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite';

const RESOURCE_LIST = 'resource/default.res.json';
const TITLE =
  /^resource\/default\.res\.json$|^res\/(font\/first\.json|login\/uipkg\.bin|ui\/skin\/Login_|fguibg\/login\/BeiJing)/;
const LOBBY =
  /^res\/(config\.data|ui\/fguipkg\.bin|proto\.json|battle\/\w+\.data|login\/(randnames|badwords)\.bin|font\/(Maoken\w+-names|Noto\w+-lobby-7)\S+|ui\/skin\/(Common_lobby|Lobby|Challenge)|fguibg\/(lobby\/lobby_bg|challenge\/ZhuoZi)|img\/(funicon\/800|material\/(gold\/small\/(coin|gem-stone)|gold\/middle\/gem-stone|basic\/small\/high-voltage|head\/middle\/101|headframe\/middle\/201|itemframe\/item_[15]))\.png)/;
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
        const linksTo = (pattern: RegExp, scripts: string[], attrs = {}): HtmlTagDescriptor[] => {
          const files = [...versions.keys()].filter((name) => pattern.test(name)).map(address);
          const chunks = built
            .filter((file) => file.type === 'chunk' && scripts.includes(file.name))
            .flatMap(({ fileName }) => withImports(bundle!, fileName))
            .filter((name) => !html.includes(name));
          return [...new Set([...chunks, ...files])].map((name) => {
            const as = name.includes('.woff2') ? 'font' : 'fetch';
            const kind = name.endsWith('.js') ? { rel: 'modulepreload' } : { rel: 'preload', as };
            return {
              tag: 'link',
              injectTo: 'head',
              attrs: { ...kind, crossorigin: true, href: `/${name}`, ...attrs },
            };
          });
        };
        const loginVersion = JSON.stringify({ res: address(RESOURCE_LIST), verFile: list });
        const host = `(window.game_js_vars = window.game_js_vars || {}).loginVersion = ${loginVersion};`;
        return [
          ...linksTo(TITLE, ['developmentHost']),
          {
            tag: 'link',
            injectTo: 'head',
            attrs: { rel: 'preload', as: 'fetch', crossorigin: true, href: `/${list}` },
          },
          // The first script puts them into the page.
          { tag: 'template', injectTo: 'head', children: linksTo(LOBBY, ['main'], { fetchpriority: 'low' }) },
          { tag: 'script', children: host, injectTo: 'body-prepend' },
        ];
      },
    },
  };
}
