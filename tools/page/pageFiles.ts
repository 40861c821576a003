// Adds to the page: the versions of the game's files, and links that preload some of them before a script runs.

import type { HtmlTagDescriptor, Plugin, ResolvedConfig, Rolldown } from 'vite';
import { fileVersionOf } from '../../server/pageVersions.ts';
import { getUrlWithVersion } from '../../src/framework/utils/urlVersion.ts';
import { DEFERRED_CLASS, LOADING_CLASS, LOBBY_CLASS } from '../../src/page/preload.ts';
import { matchFiles } from '../content/paths.ts';
import { PRELOAD_BATCHES, type PreloadBatch } from './preloadBatches.ts';
import { createVersionedFile, getRulesVersion, readGameFiles, type VersionedFile } from './versions.ts';

const RESOURCE_LIST = 'resource/default.res.json';
/** Contains the versions of all other files. */
const VERSIONS_FILE = 'versions.json';

/** API of an optional plugin "naming". With it, the build also writes the game's files, under these names. */
export interface FileNaming {
  nameOf(name: string): string;
}

/** Returns the file name of a script, and those of all scripts that it imports. Scripts can import each other. */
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
  /** The game's files, by the names that the code uses. */
  let files = new Map<string, VersionedFile>();
  const publishedNameOf = (name: string): string => fileNaming?.nameOf(name) ?? name;
  return {
    name: 'page-files',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
      fileNaming = config.plugins.find(({ name }) => name === 'naming')?.api;
    },
    buildStart() {
      const emitGameFile = (name: string, { data, version }: VersionedFile): void => {
        const fileName = fileNaming ? getUrlWithVersion(publishedNameOf(name), version) : name;
        this.emitFile({ type: 'asset', fileName, source: data });
      };
      files = readGameFiles(folder);
      if (fileNaming) for (const [name, file] of files) emitGameFile(name, file);
      const versions = [...files].map(([name, { version }]) => [publishedNameOf(name), version]);
      const versionFile = createVersionedFile(JSON.stringify(Object.fromEntries(versions)));
      files.set(VERSIONS_FILE, versionFile);
      emitGameFile(VERSIONS_FILE, versionFile);
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const [cdn, ...otherCdns] = (config.env.VITE_CDN ?? '').split(',');
        const versionOf = (name: string): string => files.get(name)!.version;
        const getSize = (name: string): number => files.get(name)!.data.length;
        const getFileUrls = (patterns: string): string[] => {
          const names = matchFiles([...files.keys()], patterns);
          // With several CDNs, the game selects one at random for each file, so files can't be preloaded.
          if (otherCdns.length > 0) return [];
          // Request the largest files first, so that the small ones load at the same time.
          names.sort((a, b) => getSize(b) - getSize(a));
          return names.map((name) => cdn + getUrlWithVersion(publishedNameOf(name), versionOf(name)));
        };
        const getScriptUrls = (names: string[]): string[] =>
          Object.values(bundle!)
            .filter((file) => file.type === 'chunk' && names.includes(file.name))
            .flatMap(({ fileName }) => [...getChunkWithImports(bundle!, fileName)])
            // The page already loads some scripts.
            .filter((fileName) => !html.includes(fileName))
            .map((fileName) => config.base + fileName);
        const createBatch = (batch: PreloadBatch, i: number): HtmlTagDescriptor[] => {
          const urls = [...getScriptUrls(batch.scripts ?? []), ...batch.files.flatMap(getFileUrls)];
          // The links of the first batch load immediately, those in templates when `src/page/preload.ts` adds them.
          if (i === 0) return createLinks(urls, {});
          const classes: string[] = [];
          if (batch.isAfterTitleScreen) classes.push(DEFERRED_CLASS);
          if (batch.isLobbyOnly) classes.push(LOBBY_CLASS);
          const attrs: HtmlTagDescriptor['attrs'] = classes.length > 0 ? { class: classes.join(' ') } : {};
          const children = createLinks(urls, { fetchpriority: 'low' });
          return [{ tag: 'template', injectTo: 'head', attrs, children }];
        };
        // Not the published names: the client converts these two itself.
        const verFile = getUrlWithVersion(VERSIONS_FILE, versionOf(VERSIONS_FILE));
        const resourceList = getUrlWithVersion(RESOURCE_LIST, versionOf(RESOURCE_LIST));
        const vars = JSON.stringify({
          loginVersion: { res: resourceList, verFile },
          rulesVersion: getRulesVersion(),
          // Covers all files: the page contains the names of the scripts, and the version file lists everything else.
          buildVersion: fileVersionOf(html + verFile),
        });
        const hostScript = `window.game_js_vars = Object.assign(window.game_js_vars || {}, ${vars});`;
        const tags = [
          ...PRELOAD_BATCHES.flatMap(createBatch),
          { tag: 'script', children: hostScript, injectTo: 'body-prepend' as const },
        ];
        // Removes indentation and comments.
        return { html: html.replace(/\n\s*(\/\/.*|<!--.*-->)?/g, '\n'), tags };
      },
    },
  };
}
