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

/** The game's files, by the names that the code uses. */
type GameFiles = Map<string, VersionedFile>;

/** Adds a script and all scripts that it imports. Scripts can import each other. */
function addScriptWithImports(fileNames: Set<string>, bundle: Rolldown.OutputBundle, fileName: string): void {
  if (fileNames.has(fileName)) return;
  fileNames.add(fileName);
  const { imports } = bundle[fileName] as Rolldown.OutputChunk;
  for (const importedName of imports) addScriptWithImports(fileNames, bundle, importedName);
}

/** Returns the file names of built scripts, and of all scripts that they import. */
function listScripts(bundle: Rolldown.OutputBundle, names: string[]): string[] {
  const fileNames = new Set<string>();
  for (const file of Object.values(bundle))
    if (file.type === 'chunk' && names.includes(file.name))
      addScriptWithImports(fileNames, bundle, file.fileName);
  return [...fileNames];
}

/** Returns the files that match the patterns. The largest are first, so that the small ones load at the same time. */
function listGameFiles(files: GameFiles, patterns: string): string[] {
  const sizeOf = (name: string): number => files.get(name)!.data.length;
  return matchFiles([...files.keys()], patterns).sort((a, b) => sizeOf(b) - sizeOf(a));
}

/** Creates links for `src/page/preload.ts`, which starts the next batch when their files have loaded. */
const createLinks = (urls: string[], attrs: HtmlTagDescriptor['attrs'] = {}): HtmlTagDescriptor[] =>
  [...new Set(urls)].map((href) => {
    // Not "modulepreload", because Firefox never retries a script that it failed to load this way, and older iPhones
    // don't support it.
    const as = href.endsWith('.js') ? 'script' : 'fetch';
    const attributes = { rel: 'preload', as, crossorigin: true };
    return { tag: 'link', injectTo: 'head', attrs: { ...attributes, href, class: LOADING_CLASS, ...attrs } };
  });

/** Creates a template with the links of a later batch. They load when `src/page/preload.ts` adds them to the page. */
function createTemplate(batch: PreloadBatch, urls: string[]): HtmlTagDescriptor {
  const classes: string[] = [];
  if (batch.isAfterTitleScreen) classes.push(DEFERRED_CLASS);
  if (batch.isLobbyOnly) classes.push(LOBBY_CLASS);
  return {
    tag: 'template',
    injectTo: 'head',
    attrs: classes.length > 0 ? { class: classes.join(' ') } : {},
    children: createLinks(urls, { fetchpriority: 'low' }),
  };
}

/** Creates the script that passes the versions of this build to the game. */
function createVersionScript(html: string, files: GameFiles): HtmlTagDescriptor {
  // Not the published names: the client converts these two itself.
  const [resourceList, versionsFile] = [RESOURCE_LIST, VERSIONS_FILE].map((name) =>
    getUrlWithVersion(name, files.get(name)!.version),
  );
  const vars = JSON.stringify({
    loginVersion: { res: resourceList, verFile: versionsFile },
    rulesVersion: getRulesVersion(),
    // Covers all files: the page contains the names of the scripts, and the version file lists everything else.
    buildVersion: fileVersionOf(html + versionsFile),
  });
  return {
    tag: 'script',
    injectTo: 'body-prepend',
    children: `window.game_js_vars = Object.assign(window.game_js_vars || {}, ${vars});`,
  };
}

const removeIndentationAndComments = (html: string): string =>
  html.replace(/\n\s*(\/\/.*|<!--.*-->)?/g, '\n');

/** Vite plugin for the page. `folder` contains the game's files. */
export function pageFiles(folder: string): Plugin {
  let config: ResolvedConfig;
  /** Missing in builds for the project's own server, which delivers the files of `folder` under their own names. */
  let fileNaming: FileNaming | undefined;
  let files: GameFiles = new Map();
  const publishedNameOf = (name: string): string => fileNaming?.nameOf(name) ?? name;
  const publishedPathOf = (name: string): string =>
    getUrlWithVersion(publishedNameOf(name), files.get(name)!.version);
  return {
    name: 'page-files',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
      fileNaming = config.plugins.find(({ name }) => name === 'naming')?.api;
    },
    buildStart() {
      files = readGameFiles(folder);
      const versions = [...files].map(([name, { version }]) => [publishedNameOf(name), version]);
      const versionsFile = createVersionedFile(JSON.stringify(Object.fromEntries(versions)));
      files.set(VERSIONS_FILE, versionsFile);
      if (fileNaming)
        for (const [name, { data }] of files)
          this.emitFile({ type: 'asset', fileName: publishedPathOf(name), source: data });
      else this.emitFile({ type: 'asset', fileName: VERSIONS_FILE, source: versionsFile.data });
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const [cdn, ...otherCdns] = (config.env.VITE_CDN ?? '').split(',');
        const listUrls = (batch: PreloadBatch): string[] => {
          const scripts = listScripts(bundle!, batch.scripts ?? []);
          // The page already loads some scripts.
          const scriptUrls = scripts.filter((name) => !html.includes(name)).map((name) => config.base + name);
          const gameFiles = batch.files.flatMap((patterns) => listGameFiles(files, patterns));
          // With several CDNs, the game selects one at random for each file, so files can't be preloaded.
          if (otherCdns.length > 0) return scriptUrls;
          return [...scriptUrls, ...gameFiles.map((name) => cdn + publishedPathOf(name))];
        };
        const [firstBatch, ...laterBatches] = PRELOAD_BATCHES;
        return {
          html: removeIndentationAndComments(html),
          tags: [
            ...createLinks(listUrls(firstBatch)),
            ...laterBatches.map((batch) => createTemplate(batch, listUrls(batch))),
            createVersionScript(html, files),
          ],
        };
      },
    },
  };
}
