import path from 'node:path';
import * as esbuild from 'esbuild';
import type { Plugin, ResolvedConfig } from 'vite';
import { ROOT_DIR } from '../content/paths.ts';

const SCRIPT_TAG = /<script type="module" src="\/(src\/page\/\w+\.ts)"><\/script>/;

/** Vite plugin that inlines a script into the page, so that it runs even if other files are lost. */
export function inlineCode(): Plugin {
  let config: ResolvedConfig;
  return {
    name: 'inline-code',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(html) {
        const [tag, source] = SCRIPT_TAG.exec(html) ?? [];
        if (!tag) return html;
        const { outputFiles } = await esbuild.build({
          entryPoints: [path.join(ROOT_DIR, source)],
          bundle: true,
          minify: true,
          format: 'iife',
          charset: 'utf8',
          target: config.build.target || undefined,
          // Builds have no live reload.
          define: { 'import.meta.hot': 'undefined' },
          write: false,
        });
        return html.replace(tag, () => `<script>${outputFiles[0].text.trim()}</script>`);
      },
    },
  };
}
