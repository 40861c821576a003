// The game with live reload: a changed source of code or content is on the screen a moment later.

import fs from 'node:fs';
import { createServer } from 'vite';
import { startServer } from '../server/server';
import { readSettings } from '../server/settings';
import { buildContent } from './content/build';
import { ContentError } from './content/report';

const GATHER_MS = 60;

const say = (error: unknown): void => console.error(error instanceof ContentError ? error.message : error);
await buildContent().catch(say);

const vite = await createServer({
  appType: 'spa',
  server: { middlewareMode: true, watch: { ignored: ['**/res/**', '**/data/**', '**/.cache/**'] } },
});
const { port } = await startServer({ ...readSettings(), developer: true }, (request, response) =>
  vite.middlewares(request, response),
);

const changed = new Set<string>();
let timer: NodeJS.Timeout | undefined;
let building = Promise.resolve();
fs.watch('content', { recursive: true }, (_event, name) => {
  if (!name) return;
  changed.add(`content/${name.replaceAll('\\', '/')}`);
  clearTimeout(timer);
  timer = setTimeout(() => {
    const files = [...changed];
    changed.clear();
    building = building.then(async () => {
      const start = performance.now();
      await buildContent(files).catch(say);
      vite.ws.send({ type: 'full-reload' });
      console.log(`${files.join(', ')}: ${Math.round(performance.now() - start)} ms`);
    });
  }, GATHER_MS);
});
console.log(`http://localhost:${port}/`);
