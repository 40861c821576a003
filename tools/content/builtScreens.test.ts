import fs from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import { ObjectUtils } from '../../src/base/objectUtils';
import type { PackageData } from '../../src/engine/ui/format';
import { UIButton } from '../../src/engine/ui/uiButton';
import type { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIFactory } from '../../src/engine/ui/uiFactory';
import { UIGroup } from '../../src/engine/ui/uiGroup';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { UIPackage } from '../../src/engine/ui/uiPackage';
import { RES_DIR, ROOT_DIR } from './paths';
import { listFiles } from './stepFiles';

function readPackages(): PackageData[] {
  return ['fguipkg', 'screens'].flatMap((name) => {
    const file = fs.readFileSync(path.join(RES_DIR, `ui/${name}.bin`));
    const bytes = new ByteReader(ObjectUtils.ungzip(file));
    return Array.from({ length: bytes.readShort() }, () => {
      bytes.readUTF();
      return JSON.parse(new TextDecoder().decode(bytes.readBytes(bytes.readInt()))) as PackageData;
    });
  });
}

it('every state of a controller is selected somewhere', () => {
  // The UI runtime selects the states of buttons.
  const controlled = new Set(['button']);
  const src = path.join(ROOT_DIR, 'src');
  for (const file of listFiles(src, /\.ts$/)) {
    const text = fs.readFileSync(path.join(src, file), 'utf8');
    for (const [, name] of text.matchAll(/(\w+)\.selected(?:Index|State) = /g)) controlled.add(name);
  }
  const components = readPackages().flatMap((pkg) =>
    pkg.items.flatMap((item) =>
      item.type === 'component' ? { name: `${pkg.name}/${item.name}`, item } : [],
    ),
  );
  for (const child of components.flatMap(({ item }) => item.children)) {
    const instances = [];
    if (child.type === 'list') instances.push(...(child.cells ?? []));
    if (child.type === 'component') instances.push(child);
    for (const { states } of instances) for (const name of Object.keys(states ?? {})) controlled.add(name);
    if (child.type === 'component' && child.stateLink) controlled.add(child.stateLink.controller);
  }
  const unused = components.flatMap(({ name, item }) =>
    (item.controllers ?? [])
      .filter((controller) => controller.states.length > 1 && !controlled.has(controller.name))
      .map((controller) => `${name}: ${controller.name}`),
  );
  expect(unused).toEqual([]);
});

const [WIDTH, DESIGN_HEIGHT] = [640, 1136];
/** Height of the tallest phones at this width. */
const MAX_HEIGHT = WIDTH * 2.3;

/** Returns the pairs of overlapping parts, without those that the layout hides. */
function findOverlaps(screen: UIComponent): string[] {
  const parts = screen.children.filter(
    (child) => !(child instanceof UIGroup) && child.visible && child.group?.visible !== false,
  );
  const areApart = (startA: number, sizeA: number, startB: number, sizeB: number): boolean =>
    startA + sizeA <= startB || startB + sizeB <= startA;
  return parts.flatMap((a, i) =>
    parts
      .slice(i + 1)
      .filter(
        (b) =>
          !areApart(a.xMin, a.width * a.scaleX, b.xMin, b.width * b.scaleX) &&
          !areApart(a.yMin, a.height * a.scaleY, b.yMin, b.height * b.scaleY),
      )
      .map((b) => `${a.name} and ${b.name}`),
  );
}

it('parts of a screen that are apart on short phones are also apart on tall ones', () => {
  const packages = readPackages();
  for (const data of packages) UIPackage.addPackage(data);
  const newOverlaps = packages.flatMap(({ name, items }) =>
    items.flatMap((item) => {
      const isScreen = item.type === 'component' && item.size[0] >= WIDTH && item.size[1] >= DESIGN_HEIGHT;
      if (!isScreen) return [];
      const screen = UIFactory.createObject(name, item.name)!;
      const overlaps = findOverlaps(screen);
      screen.setSize(WIDTH, MAX_HEIGHT);
      return findOverlaps(screen).flatMap((pair) => (overlaps.includes(pair) ? [] : `${item.name}: ${pair}`));
    }),
  );
  expect(newOverlaps).toEqual([]);
});

it('icons and texts over a button let taps through', () => {
  const packages = readPackages();
  for (const data of packages) UIPackage.addPackage(data);
  const blockers = packages.flatMap(({ name, items }) =>
    items.flatMap((item) => {
      const component = item.type === 'component' ? UIFactory.createObject(name, item.name) : null;
      // Taps on parts of a button bubble to it.
      if (!component || component instanceof UIButton) return [];
      const { children } = component as UIComponent;
      return children.flatMap((button, i) => {
        if (!(button instanceof UIButton)) return [];
        const isInside = (part: UIObject): boolean =>
          part.xMin >= button.xMin &&
          part.yMin >= button.yMin &&
          part.xMin + part.width <= button.xMin + button.width &&
          part.yMin + part.height <= button.yMin + button.height;
        return children
          .slice(i + 1)
          .filter((part) => !(part instanceof UIButton) && part.node.touchEnabled && isInside(part))
          .map((part) => `${item.name}: ${part.name} over ${button.name}`);
      });
    }),
  );
  expect(blockers).toEqual([]);
});

it('images of hero cards are in the atlas of the first battle', () => {
  const { atlases, items } = readPackages().find(({ name }) => name === 'Common')!;
  const files = ['job_1', 'bannerc_1', 'Star_1+'].map((name) => {
    const image = items.find((item) => item.type === 'image' && item.name === name);
    return image?.type === 'image' ? atlases[image.atlas].file : null;
  });
  expect(files).toEqual(Array(3).fill(expect.stringContaining('Common_battle')));
});
