// Adds to the page: the versions of the game's files, and links that preload some of them before a script runs.

import type { HtmlTagDescriptor, Plugin, ResolvedConfig, Rolldown } from 'vite';
import { fileVersionOf } from '../../server/pageVersions.ts';
import { getUrlWithVersion } from '../../src/framework/utils/urlVersion.ts';
import { DEFERRED_CLASS, LOADING_CLASS, LOBBY_CLASS } from '../../src/page/preload.ts';
import { matchFiles } from '../content/paths.ts';
import { PRELOAD_BATCHES } from './preloadBatches.ts';
import { createVersionedFile, getRulesVersion, readGameFiles, type VersionedFile } from './versions.ts';

const RESOURCE_LIST = 'resource/default.res.json';
/** Contains the versions of all other files. */
const VERSIONS_FILE = 'versions.json';

/** API of an optional plugin "naming". With it, the build also writes the game's files, under these names. */
export interface FileNaming {
  nameOf(name: string): string;
}

/** Returns the file name of a chunk, and those of all chunks that it imports. Chunks can import each other. */
function getChunkWithImports(
  bundle: Rolldown.OutputBundle,
  name: string,
  names = new Set<string>(),
): Set<string> {
  if (names.has(name)) return names;
  names.add(name);
  for (const importedName of (bundle[name] as Rolldown.OutputChunk).imports)
    getChunkWithImports(bundle, importedName, names);
  return names;
}

/** Creates links for `src/page/preload.ts`, which starts the next batch when their files have loaded. */
const createLinks = (urls: string[], attrs: HtmlTagDescriptor['attrs']): HtmlTagDescriptor[] =>
  [...new Set(urls)].map((href) => {
    // Not "modulepreload", because Firefox never retries a script that it failed to load this way, and older iPhones
    // don't support it.
    const as = href.endsWith('.js') ? 'script' : 'fetch';
    const attributes = { rel: 'preload', as, crossorigin: true };
    return { tag: 'link', injectTo: 'head', attrs: { ...attributes, href, class: LOADING_CLASS, ...attrs } };
  });

/** Vite plugin for the page. `folder` contains the game's files. */
export function pageFiles(folder: string): Plugin {
  let config: ResolvedConfig;
  let fileNaming: FileNaming | undefined;
  let files = new Map<string, VersionedFile>();
  const nameOf = (name: string): string => fileNaming?.nameOf(name) ?? name;
  return {
    name: 'page-files',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
      fileNaming = config.plugins.find(({ name }) => name === 'naming')?.api;
    },
    buildStart() {
      const emitGameFile = (name: string, { data, version }: VersionedFile): void => {
        const fileName = fileNaming ? getUrlWithVersion(nameOf(name), version) : name;
        this.emitFile({ type: 'asset', fileName, source: data });
      };
      files = readGameFiles(folder);
      if (fileNaming) for (const [name, file] of files) emitGameFile(name, file);
      const versions = [...files].map(([name, { version }]) => [nameOf(name), version]);
      const versionFile = createVersionedFile(JSON.stringify(Object.fromEntries(versions)));
      files.set(VERSIONS_FILE, versionFile);
      emitGameFile(VERSIONS_FILE, versionFile);
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const outputFiles = Object.values(bundle!);
        // With several CDNs, the game selects one at random for each file, so files can't be preloaded.
        const [cdn, ...otherCdns] = (config.env.VITE_CDN ?? '').split(',');
        const getVersionedName = (name: string, publishedName = name): string =>
          getUrlWithVersion(publishedName, files.get(name)!.version);
        const getSize = (name: string): number => files.get(name)!.data.length;
        // Request the largest files first, so that the small ones load at the same time.
        const getFileUrls = (patterns: string): string[] =>
          matchFiles([...files.keys()], patterns)
            .filter(() => otherCdns.length === 0)
            .sort((a, b) => getSize(b) - getSize(a))
            .map((name) => cdn + getVersionedName(name, nameOf(name)));
        const getScriptUrls = (names: string[]): string[] =>
          outputFiles
            .filter((file) => file.type === 'chunk' && names.includes(file.name))
            .flatMap(({ fileName }) => [...getChunkWithImports(bundle!, fileName)])
            .filter((name) => !html.includes(name))
            .map((name) => config.base + name);
        const batches = PRELOAD_BATCHES.map(
          ({ scripts = [], files, isAfterTitleScreen, isLobbyOnly }, i): HtmlTagDescriptor[] => {
            const urls = [...getScriptUrls(scripts), ...files.flatMap(getFileUrls)];
            if (i === 0) return createLinks(urls, {});
            const children = createLinks(urls, { fetchpriority: 'low' });
            const classes = [isAfterTitleScreen && DEFERRED_CLASS, isLobbyOnly && LOBBY_CLASS]
              .filter(Boolean)
              .join(' ');
            return [
              { tag: 'template', injectTo: 'head', attrs: classes ? { class: classes } : {}, children },
            ];
          },
        );
        const verFile = getVersionedName(VERSIONS_FILE);
        const vars = JSON.stringify({
          loginVersion: { res: getVersionedName(RESOURCE_LIST), verFile },
          rulesVersion: getRulesVersion(),
          // Covers all files: the page contains the names of the scripts, and the version file lists everything else.
          buildVersion: fileVersionOf(html + verFile),
        });
        const hostScript = `window.game_js_vars = Object.assign(window.game_js_vars || {}, ${vars});`;
        const tags = [
          ...batches.flat(),
          { tag: 'script', children: hostScript, injectTo: 'body-prepend' as const },
        ];
        // Removes indentation and comments.
        return { html: html.replace(/\n\s*(\/\/.*|<!--.*-->)?/g, '\n'), tags };
      },
    },
  };
}
