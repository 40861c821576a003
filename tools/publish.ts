// npm run publish -- https://play.example: writes the page and all its files into a folder that any file server can
// hand out.

import path from 'node:path';
import { parseArgs } from 'node:util';
import { build, loadEnv } from 'vite';
import { hashedName } from '../src/projectCore/starter/hashedName';
import { buildContent } from './content/build';
import { ROOT } from './content/paths';
import type { Naming } from './firstFiles';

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
  const [, protocol, host] = /^http(s?):\/\/([^/]+)\/?$/.exec(positionals[0]) ?? [];
  if (!host)
    throw new Error('It needs the address of the game server: npm run publish -- https://play.example');
  // Several homes stand between commas.
  const homes = values.files?.split(',').map((home) => home.replace(/\/*$/, '/'));
  const { VITE_RES_SALT } = loadEnv('production', ROOT);
  const api: Naming = { nameOf: (name) => hashedName(name, VITE_RES_SALT) };
  Object.assign(process.env, {
    VITE_GATEWAY_HOST: host,
    VITE_SOCKET_PROTOCOL: `ws${protocol}`,
    VITE_WEB_HOST: host,
    VITE_WEB_PROTOCOL: `http${protocol}`,
    VITE_HASHED_RES: '1',
    VITE_PRIVACY_URL: (homes?.[0] ?? '') + api.nameOf('res/login/documents.json'),
    ...(homes && { VITE_CDN: homes.join(',') }),
  });
  await buildContent();
  const outDir = path.resolve(values.out);
  await build({
    root: ROOT,
    mode: values.platform ? 'platform' : 'production',
    logLevel: 'warn',
    plugins: [{ name: 'naming', api }],
    build: { outDir, emptyOutDir: true },
  });
  console.log(outDir);
}

main().catch((error) => {
  console.error(error.message);
  process.exitCode = 1;
});
