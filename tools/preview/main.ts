// npm run preview -- <Component> [page or child=value …] [--size 720x1656] [--out file.png]

import path from 'node:path';
import { createServer } from 'vite';
import { openBrowser } from '../browser';
import { readContract } from '../content/contract';
import { CACHE, ROOT } from '../content/paths';

function findComponent(name: string): { pkg: string; name: string } {
  if (name.includes('/')) {
    const [pkg, component] = name.split('/');
    return { pkg, name: component };
  }
  const contract = readContract();
  const homes = Object.keys(contract).filter((pkg) => contract[pkg].components[name]);
  if (homes.length === 1) return { pkg: homes[0], name };
  throw new Error(
    homes.length === 0
      ? `no package has a component "${name}"`
      : `"${name}" is in ${homes.join(', ')}: name it as ${homes[0]}/${name}`,
  );
}

async function main(args: string[]): Promise<void> {
  const option = (name: string, fallback: string): string => {
    const at = args.indexOf(name);
    return at < 0 ? fallback : args.splice(at, 2)[1];
  };
  const [width, height] = option('--size', '640x1136').split('x').map(Number);
  const out = option('--out', '');
  const [component, ...rest] = args;
  if (!component)
    throw new Error('name the component to draw, for example: npm run preview -- ConfirmMain c1=1');
  const found = findComponent(component);
  const file = path.resolve(out || path.join(CACHE, 'preview', `${found.pkg}-${found.name}.png`));
  const values = rest.map((each): [string, string] => {
    const at = each.indexOf('=');
    return [each.slice(0, at), each.slice(at + 1)];
  });

  const server = await createServer({
    root: ROOT,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  });
  await server.listen();
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: 1 });
    page.on('console', (message) => {
      if (message.type() === 'error') console.error(message.text());
    });
    page.on('pageerror', (error) => console.error(error.message));
    await page.goto(new URL('/tools/preview/index.html', server.resolvedUrls!.local[0]).href);
    await page.waitForFunction(() => 'drawPreview' in window, null, { timeout: 60_000 });
    const size = await page.evaluate((order) => window.drawPreview(order), { ...found, values });
    if (!size) throw new Error(`${found.pkg}/${found.name} is not drawn yet`);
    // Fonts, pictures and opening motions take a moment.
    await page.waitForLoadState('networkidle');
    await page.waitForTimeout(700);
    const scale = width / 640;
    const clip = {
      x: 0,
      y: 0,
      width: Math.min(width, size[0] * scale),
      height: Math.min(height, size[1] * scale),
    };
    await page.screenshot({ path: file, clip });
    console.log(file);
  } finally {
    await browser.close();
    await server.close();
  }
}

main(process.argv.slice(2)).catch((error) => {
  console.error(error.message);
  process.exitCode = 1;
});
