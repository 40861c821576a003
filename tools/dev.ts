// The game with live reload: a changed source of code or content is on the screen a moment later.

import fs from 'node:fs';
import { createServer, normalizePath, type ViteDevServer } from 'vite';
import { startServer } from '../server/server';
import { readSettings } from '../server/settings';
import { buildContent } from './content/build';
import { ContentError } from './content/report';
import { buildScreens } from './content/screens';

const GATHER_MS = 40;

const say = (error: unknown): string[] => {
  console.error(error instanceof ContentError ? error.message : error);
  return [];
};
await buildContent().catch(say);

let begin: (vite: ViteDevServer) => void;
const ready = new Promise<ViteDevServer>((resolve) => {
  begin = resolve;
});
const { addresses, http } = await startServer({ ...readSettings(), developer: true }, (request, response) => {
  // Vite would answer with the page.
  if (/^\/res(ource)?\//.test(request.url ?? '')) response.writeHead(404).end();
  else void ready.then(({ middlewares }) => middlewares(request, response));
}).catch((error) => {
  console.error(error.message);
  process.exit(1);
});
const vite = await createServer({
  appType: 'spa',
  server: {
    middlewareMode: true,
    // One port for all: several games run side by side, and phones reach them.
    hmr: { server: http },
    // Only these: code has a folder `data` too.
    watch: { ignored: [`${normalizePath(process.cwd())}/{res,data,.cache}/**`] },
  },
});
begin!(vite);

let timer: NodeJS.Timeout | undefined;
// Once for nothing: the first change needn't wait until icons and fonts are read.
let building: Promise<unknown> = buildScreens().catch(() => {});
const rebuild = async (): Promise<void> => {
  const start = performance.now();
  const built = await buildContent().catch(say);
  if (built.length === 0) return;
  vite.ws.send({ type: 'full-reload' });
  console.log(`${built.join(', ')}: ${Math.round(performance.now() - start)} ms`);
};
// Some content reads code too: the letters of the first screens, the columns of tables.
for (const folder of ['content', 'src']) {
  fs.watch(folder, { recursive: true }, () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      building = building.then(rebuild);
    }, GATHER_MS);
  });
}
console.log(addresses[0]);
