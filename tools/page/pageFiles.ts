// What the page itself says of the game's files: their versions, and which of them are on their way before a script
// runs.

import type { HtmlTagDescriptor, Plugin, ResolvedConfig, Rolldown } from 'vite';
import { fileVersionOf } from '../../server/pageVersions.ts';
import { getUrlWithVersion } from '../../src/framework/utils/urlVersion.ts';
import { DEFERRED_CLASS, LOADING_CLASS, LOBBY_CLASS } from '../../src/page/preload.ts';
import { matchFiles } from '../content/paths.ts';
import { archiveGameFiles } from './oldFiles.ts';
import { PRELOAD_BATCHES } from './preloadBatches.ts';
import { type GameFile, gameFile, readGameFiles, rulesVersion } from './versions.ts';

const RESOURCE_LIST = 'resource/default.res.json';
/** Tells the version of every other file. */
const VERSIONS = 'versions.json';

/** A plugin "naming" may offer it: then the files themselves are written too, under these names. */
export interface FileNaming {
  nameOf(name: string): string;
}

function withImports(bundle: Rolldown.OutputBundle, name: string): string[] {
  const chunk = bundle[name] as Rolldown.OutputChunk;
  return [name, ...chunk.imports.flatMap((each) => withImports(bundle, each))];
}

/** `src/page/preload.ts` waits for what these links bring. */
const linksTo = (addresses: string[], attrs: HtmlTagDescriptor['attrs']): HtmlTagDescriptor[] =>
  [...new Set(addresses)].map((href) => {
    // No "modulepreload": Firefox never asks again for a script that it lost so, and older iPhones don't know it.
    const as = href.endsWith('.js') ? 'script' : 'fetch';
    const kind = { rel: 'preload', as, crossorigin: true };
    return { tag: 'link', injectTo: 'head', attrs: { ...kind, href, class: LOADING_CLASS, ...attrs } };
  });

/** `folder` holds the game's files. */
export function pageFiles(folder: string): Plugin {
  let config: ResolvedConfig;
  let naming: FileNaming | undefined;
  let files = new Map<string, GameFile>();
  const nameOf = (name: string): string => naming?.nameOf(name) ?? name;
  return {
    name: 'page-files',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
      naming = config.plugins.find(({ name }) => name === 'naming')?.api;
    },
    buildStart() {
      const emit = (name: string, { data, version }: GameFile): void => {
        const fileName = naming ? getUrlWithVersion(nameOf(name), version) : name;
        this.emitFile({ type: 'asset', fileName, source: data });
      };
      files = readGameFiles(folder);
      if (naming) for (const [name, file] of files) emit(name, file);
      else archiveGameFiles(folder, files);
      const versions = [...files].map(([name, { version }]) => [nameOf(name), version]);
      const list = gameFile(JSON.stringify(Object.fromEntries(versions)));
      files.set(VERSIONS, list);
      emit(VERSIONS, list);
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const built = Object.values(bundle!);
        // Several homes: the game draws one for each file.
        const [home, ...others] = (config.env.VITE_CDN ?? '').split(',');
        const versioned = (name: string, published = name): string =>
          getUrlWithVersion(published, files.get(name)!.version);
        const sizeOf = (name: string): number => files.get(name)!.data.length;
        // The largest files are asked for first: the small ones come one after the other beside them.
        const addressesOf = (patterns: string): string[] =>
          matchFiles([...files.keys()], patterns)
            .filter(() => others.length === 0)
            .sort((a, b) => sizeOf(b) - sizeOf(a))
            .map((name) => home + versioned(name, nameOf(name)));
        const scriptsOf = (names: string[]): string[] =>
          built
            .filter((file) => file.type === 'chunk' && names.includes(file.name))
            .flatMap(({ fileName }) => withImports(bundle!, fileName))
            .filter((name) => !html.includes(name))
            .map((name) => config.base + name);
        const turns = PRELOAD_BATCHES.map(
          ({ scripts = [], files, isLate, isOfLobby }, i): HtmlTagDescriptor[] => {
            const addresses = [...scriptsOf(scripts), ...files.flatMap(addressesOf)];
            if (i === 0) return linksTo(addresses, {});
            const children = linksTo(addresses, { fetchpriority: 'low' });
            const classes = [isLate && DEFERRED_CLASS, isOfLobby && LOBBY_CLASS].filter(Boolean).join(' ');
            return [
              { tag: 'template', injectTo: 'head', attrs: classes ? { class: classes } : {}, children },
            ];
          },
        );
        const verFile = versioned(VERSIONS);
        const vars = JSON.stringify({
          loginVersion: { res: versioned(RESOURCE_LIST), verFile },
          rulesVersion: rulesVersion(),
          // The page names its scripts, and the list of versions everything else.
          buildVersion: fileVersionOf(html + verFile),
        });
        const host = `window.game_js_vars = Object.assign(window.game_js_vars || {}, ${vars});`;
        const tags = [...turns.flat(), { tag: 'script', children: host, injectTo: 'body-prepend' as const }];
        // Indentation and comments stay here.
        return { html: html.replace(/\n\s*(\/\/.*|<!--.*-->)?/g, '\n'), tags };
      },
    },
  };
}
