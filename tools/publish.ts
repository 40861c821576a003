// `npm run publish -- https://play.example` writes the page and all its files to a folder, which any web server can
// deliver.

import fs from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { build, loadEnv } from 'vite';
import { getUrlWithVersion } from '../src/framework/utils/urlVersion';
import { hashedName } from '../src/projectCore/starter/hashedName';
import { checkOptions } from './cliArguments';
import { RES_DIR, ROOT_DIR } from './content/paths';
import type { FileNaming } from './page/pageFiles';
import { createVersionedFile } from './page/versions';

const HELP = `npm run publish -- https://play.example    URL of the game server
  --out FOLDER       output folder, default published
  --cdn URLS         URLs of CDNs for the assets, separated by commas
  --platform FILE    builds the client for a publishing platform. FILE contains the HTML tags that load its SDK`;

async function main(): Promise<void> {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      out: { type: 'string', default: 'published' },
      cdn: { type: 'string' },
      platform: { type: 'string' },
      help: { type: 'boolean' },
    },
  });
  if (values.help) {
    console.log(HELP);
    return;
  }
  // `secure` is "s" for HTTPS, else empty. WebSockets have the same suffix.
  const [, secure, host] = /^http(s?):\/\/([^/\s]+)\/?$/.exec(positionals.join(' ')) ?? [];
  if (!host) throw new Error(`Expected one argument, the URL of the game server:\n${HELP}`);
  const cdnUrls = values.cdn?.split(',').map((url) => url.replace(/\/*$/, '/'));
  const sdkTags = values.platform ? fs.readFileSync(values.platform, 'utf8') : '';
  const { VITE_RES_SALT } = loadEnv('production', ROOT_DIR);
  const fileNaming: FileNaming = { nameOf: (name) => hashedName(name, VITE_RES_SALT) };
  // Vite passes these variables to the client.
  Object.assign(process.env, {
    VITE_GATEWAY_HOST: host,
    VITE_SOCKET_PROTOCOL: `ws${secure}`,
    VITE_WEB_HOST: host,
    VITE_WEB_PROTOCOL: `http${secure}`,
    VITE_HASHED_RES: '1',
    ...(cdnUrls && { VITE_CDN: cdnUrls.join(',') }),
  });
  // Imported after `checkOptions`: if npm has consumed "--platform", it sets `npm_config_platform`, which breaks the
  // import of sharp.
  const { buildContent, withSlowBuildNotice } = await import('./content/build');
  await buildContent();
  const { version } = createVersionedFile(fs.readFileSync(path.join(RES_DIR, 'login/documents.json')));
  const documentsUrl = getUrlWithVersion(fileNaming.nameOf('res/login/documents.json'), version);
  process.env.VITE_PRIVACY_URL = (cdnUrls?.[0] ?? '') + documentsUrl;
  const outDir = path.resolve(values.out);
  await withSlowBuildNotice(() =>
    build({
      root: ROOT_DIR,
      mode: values.platform ? 'platform' : 'production',
      logLevel: 'warn',
      plugins: [
        { name: 'naming', api: fileNaming },
        // The game's script runs after these tags, because it is a module.
        { name: 'sdk', transformIndexHtml: (html) => html.replace('</body>', () => `${sdkTags}</body>`) },
      ],
      build: { outDir, emptyOutDir: true },
    }),
  );
  console.log(outDir);
}

checkOptions(HELP);
main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
