// npm run publish -- https://play.example: writes the page and all its files into a folder that any file server can
// hand out.

import fs from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { build, loadEnv } from 'vite';
import { getUrlWithVersion } from '../src/framework/utils/urlVersion';
import { hashedName } from '../src/projectCore/starter/hashedName';
import { checkOptions } from './cliArguments';
import { RES, ROOT } from './content/paths';
import type { FileNaming } from './page/pageFiles';
import { gameFile } from './page/versions';

const HELP = `npm run publish -- https://play.example    the address of the game server
  --out FOLDER       where the page and its files are written, default online
  --files ADDRESS    another home for the game's files; several stand between commas
  --platform         accounts and payments are those of a publishing platform`;

async function main(): Promise<void> {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      out: { type: 'string', default: 'online' },
      files: { type: 'string' },
      platform: { type: 'boolean' },
      help: { type: 'boolean' },
    },
  });
  if (values.help) {
    console.log(HELP);
    return;
  }
  const [, protocol, host] = /^http(s?):\/\/([^/\s]+)\/?$/.exec(positionals.join(' ')) ?? [];
  if (!host) throw new Error(`It needs the address of the game server, and nothing beside it:\n${HELP}`);
  // Several homes stand between commas.
  const homes = values.files?.split(',').map((home) => home.replace(/\/*$/, '/'));
  const { VITE_RES_SALT } = loadEnv('production', ROOT);
  const api: FileNaming = { nameOf: (name) => hashedName(name, VITE_RES_SALT) };
  Object.assign(process.env, {
    VITE_GATEWAY_HOST: host,
    VITE_SOCKET_PROTOCOL: `ws${protocol}`,
    VITE_WEB_HOST: host,
    VITE_WEB_PROTOCOL: `http${protocol}`,
    VITE_HASHED_RES: '1',
    ...(homes && { VITE_CDN: homes.join(',') }),
  });
  // Loads a part that reads npm's setting "platform", too.
  const { buildContent, withNotice } = await import('./content/build');
  await buildContent();
  const { version } = gameFile(fs.readFileSync(path.join(RES, 'login/documents.json')));
  const documents = getUrlWithVersion(api.nameOf('res/login/documents.json'), version);
  process.env.VITE_PRIVACY_URL = (homes?.[0] ?? '') + documents;
  const outDir = path.resolve(values.out);
  await withNotice(() =>
    build({
      root: ROOT,
      mode: values.platform ? 'platform' : 'production',
      logLevel: 'warn',
      plugins: [{ name: 'naming', api }],
      build: { outDir, emptyOutDir: true },
    }),
  );
  console.log(outDir);
}

checkOptions(HELP);
main().catch((error) => {
  console.error(error.message);
  process.exitCode = 1;
});
