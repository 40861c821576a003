import { fork } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import path from 'node:path';
import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ComponentItem, ImageItem } from '../../src/engine/ui/format';
import { getSharedFiles } from '../page/versions';
import { loadModules } from './modules';
import { CACHE_DIR, CONTENT_DIR, ROOT_DIR, writeFile } from './paths';
import { buildScreens } from './screens';
import {
  currentStepFiles,
  listInputFiles,
  recordInputFiles,
  recordOutputFile,
  type StepFiles,
} from './stepFiles';
import { runSteps } from './steps';
import { checkTypes } from './types';

// Don't write the images of test screens to `res/`, where they would be published.
vi.mock('./paths', async (load) => ({
  ...(await load<typeof import('./paths')>()),
  writeOutput: () => {},
}));

const folder = path.join(CACHE_DIR, 'test-content');
const write = (name: string, text: string): void => fs.writeFileSync(path.join(folder, name), text);
beforeEach(() => {
  fs.rmSync(folder, { recursive: true, force: true });
  fs.mkdirSync(folder, { recursive: true });
});
afterAll(() => fs.rmSync(folder, { recursive: true, force: true }));

/** Writes a screen file. The components start in line 4. */
const writeScreen = (components: string, name = 'Demo'): void =>
  write(
    `${name}.tsx`,
    `import { ClipItem, Component, StateController, Image, List, Package, ImageItem, Text, Instance } from '#screen/elements';
const dot = { kind: 'svgImage', size: [8, 8], svg: '<circle cx="4" cy="4" r="3"/>' } as const;
export default <Package name="${name}" id="${`${name.toLowerCase()}0000`.slice(0, 8)}">
${components}
</Package>;`,
  );
const VALID_COMPONENT = `<Component name="DemoMain" id="a1b2c" size={[100, 100]}>
  <StateController name="c1" states={2} />
  <Image name="btn_ok" src={dot} />
</Component>`;

it('retries to rename a file that another program has locked', () => {
  const rename = vi.spyOn(fs, 'renameSync').mockImplementationOnce(() => {
    throw Object.assign(new Error('operation not permitted'), { code: 'EPERM' });
  });
  writeFile(path.join(folder, 'a.txt'), 'words');
  rename.mockRestore();
  expect(fs.readdirSync(folder)).toEqual(['a.txt']);
});

it('writes a file only if its content has changed', () => {
  const file = path.join(folder, 'a.txt');
  const results = ['one', 'one', 'two'].map((text) => [writeFile(file, text), fs.readFileSync(file, 'utf8')]);
  expect(results).toEqual([
    [true, 'one'],
    [false, 'one'],
    [true, 'two'],
  ]);
});

it('reports content that does not match its type', async () => {
  // Set by some editors and CI servers.
  vi.stubEnv('FORCE_COLOR', '1');
  fs.mkdirSync(path.join(folder, 'content'));
  write('tsconfig.content.json', '{ "include": ["content"], "compilerOptions": { "noEmit": true } }');
  write('content/boss.ts', 'export const boss: { id: 3001 | 3002 } = { id: 3003 };');
  await expect(checkTypes(folder)).rejects.toThrow("content/boss.ts(1,44): error TS2322: Type '3003'");
  fs.rmSync(path.join(folder, 'tsconfig.content.json'));
  await expect(checkTypes(folder)).rejects.toThrow('the type check failed: error TS5058');
});

describe('buildScreens', () => {
  it.each([
    [
      'an image is missing',
      VALID_COMPONENT.replace('src={dot}', 'src="Demo/nowhere"'),
      'Demo.tsx:6: "Demo/nowhere" doesn\'t exist',
    ],
    [
      'an ID is duplicate',
      `${VALID_COMPONENT}\n<Component name="Twin" id="a1b2c" size={[9, 9]} />`,
      'Demo.tsx:8: duplicate ID a1b2c',
    ],
    [
      'a list has no item',
      VALID_COMPONENT.replace('<Image', '<List name="list" size={[9, 9]} layout="column" />\n<Image'),
      'Demo.tsx:6: the list "list" has no item',
    ],
    [
      'a state belongs to no controller',
      VALID_COMPONENT.replace('src={dot}', 'src={dot} show={{ c2: [1] }}'),
      'Demo.tsx:6: DemoMain/btn_ok refers to the controller "c2", which isn\'t declared above',
    ],
    [
      'a state that makes a child untouchable is misspelt',
      VALID_COMPONENT.replace('src={dot}', 'src={dot} stateChanges={{ c1: { opne: { touchable: false } } }}'),
      'Demo.tsx:6: DemoMain/btn_ok refers to state "opne" of "c1", which only has 0, 1',
    ],
    [
      'a controller has no such state',
      VALID_COMPONENT.replace('src={dot}', 'src={dot} stateChanges={{ c1: { 2: { alpha: 0 } } }}'),
      'Demo.tsx:6: DemoMain/btn_ok refers to state "2" of "c1", which only has 0, 1',
    ],
    [
      'a state changes a size that there is not',
      VALID_COMPONENT.replace(
        '<Image',
        '<Text name="txt" stateChanges={{ c1: { 1: { size: [9, 9] } } }} />\n<Image',
      ),
      'Demo.tsx:6: DemoMain/txt has no default size for states of "c1" without a value',
    ],
    [
      'an instance selects a state that there is not',
      VALID_COMPONENT.replace('<Image', `<Instance is="DemoMain" set={{ c1: 'open' }} />\n<Image`),
      'Demo.tsx:6: "DemoMain" has no state "open" of "c1"',
    ],
    ['the source does not parse', VALID_COMPONENT.replace('</Component>', ''), 'Demo.tsx:'],
  ])('reports file and line if %s', async (_fault, components, message) => {
    writeScreen(components);
    await expect(buildScreens(folder)).rejects.toThrow(message);
  });

  it('reports all errors of a package together', async () => {
    writeScreen(`<Component name="Key" size={[9, 9]} />
<Component name="Key" size={[9, 9]} />
<Component size={[9, 9]} />
<Text name="txt" />
<Component name="DemoMain" size={[9, 9]}>
  <StateController name="c1" states={2} />
  <Image name="btn_ok" src={dot} />
  <Image name="btn_ok" src={dot} />
  <Image name="img_empty" src={{ ...dot, svg: '' }} />
  <Instance is="Key" stateLink={{ controller: 'c1', state: -1 }} />
</Component>`);
    const { message } = (await buildScreens(folder).catch((error) => error)) as Error;
    expect(message.replaceAll(/^.*\//gm, '').split('\n')).toEqual([
      'Demo.tsx:5: duplicate ID n93d8ac in Demo',
      'Demo.tsx:5: duplicate name "Key" in Demo',
      'Demo.tsx:6: component without a name',
      "Demo.tsx:7: <text> isn't allowed in a package",
      'Demo.tsx:11: duplicate name "btn_ok" in DemoMain',
      'Demo.tsx:12: an image has no drawing',
      'n3 refers to state "-1" of "c1", which only has 0, 1',
    ]);
  });

  it('rejects two packages with the same ID', async () => {
    writeScreen(VALID_COMPONENT);
    writeScreen(VALID_COMPONENT, 'Demo0');
    await expect(buildScreens(folder)).rejects.toThrow(
      'Demo0.tsx:3: duplicate ID demo0000, also used by Demo',
    );
  });

  it('renders a drawing once, into the shared package if several packages use it', async () => {
    writeScreen(VALID_COMPONENT);
    writeScreen(
      '<Component name="Again" size={[9, 9]}><Image src={dot} /><Image src={dot} /></Component>',
      'Common',
    );
    const packages = await buildScreens(folder);
    const [common, demoPackage] = packages;
    const images = common.items.filter((item): item is ImageItem => item.type === 'image');
    expect(images).toMatchObject([
      { size: [8, 8], rect: [expect.any(Number), expect.any(Number), 12, 12], offset: [1, 1] },
    ]);
    const shown = [common, demoPackage].flatMap((pkg) =>
      pkg.items.flatMap(
        (item) => (item as ComponentItem).children?.map((child) => 'src' in child && child.src) ?? [],
      ),
    );
    expect(shown).toEqual(Array(3).fill(`ui://common00${images[0].id}`));
    expect(demoPackage.atlases).toEqual([]);
  });

  it('keeps frames and named images in their package, even if another package has the same drawing', async () => {
    const items =
      '<ImageItem name="dot" image={dot} /><ClipItem name="blink" frameRate={8} frames={[dot, dot]} />';
    writeScreen(`${VALID_COMPONENT}${items}`);
    writeScreen(`<ImageItem name="point" image={dot} />`, 'Common');
    const packages = await buildScreens(folder);
    const rect = [expect.any(Number), expect.any(Number), 12, 12];
    const find = (pkg: number, name: string) => packages[pkg].items.find((item) => item.name === name);
    expect(find(0, 'point')).toMatchObject({ rect });
    expect(find(1, 'dot')).toMatchObject({ rect });
    expect(find(1, 'blink')).toMatchObject({ frames: [{ rect }, { rect }] });
  });
});

it('reports the line of the content whose code throws', async () => {
  write('character.ts', "import { heroOf } from '../../content/world/heroes';\nheroOf(9);");
  await expect(loadModules([path.join(folder, 'character.ts')])).rejects.toThrow(
    /^content\/world\/heroes\.ts:\d+: hero 9 doesn't exist$/,
  );
});

it('runs a step again if an input, its folder or an output has changed, and deletes obsolete outputs', async () => {
  let runs = 0;
  const output = path.join(folder, 'out');
  const run = async (name: string): Promise<number> => {
    const before = runs;
    const step = async (): Promise<void> => {
      runs++;
      if (name === 'failure') throw new Error(name);
      recordInputFiles(...listInputFiles(folder, /\.txt$/));
      write(name, 'made');
      recordOutputFile(path.join(folder, name));
    };
    await runSteps([{ name: 'test', code: 'stepFiles.ts', run: step }]);
    return runs - before;
  };
  const past = new Date(Date.now() - 60_000);
  write('a.txt', '1');
  fs.utimesSync(path.join(folder, 'a.txt'), past, past);
  expect([await run('out'), await run('out')]).toEqual([1, 0]);
  fs.utimesSync(path.join(folder, 'a.txt'), past, new Date(past.getTime() + 5000));
  expect([await run('out'), await run('out')]).toEqual([1, 0]);
  write('.#a.txt', '');
  expect(await run('out')).toBe(0);
  write('b.txt', '');
  fs.utimesSync(path.join(folder, 'b.txt'), past, past);
  expect([await run('out'), await run('out')]).toEqual([1, 0]);
  fs.rmSync(output);
  expect(await run('other')).toBe(1);
  write('b.txt', 'changed');
  expect([await run('failure'), await run('out')]).toEqual([1, 1]);
  expect(fs.existsSync(path.join(folder, 'other'))).toBe(false);
  fs.rmSync(path.join(ROOT_DIR, '.cache/steps/test.json'));
});

it('runs a step again if its imported code or the installed packages have changed', async () => {
  let runs = 0;
  const run = async () => void runs++;
  const code = '../../.cache/test-content/step.ts';
  write('step.ts', "import './part';");
  write('part.ts', 'console.log(1)');
  await runSteps([{ name: 'test', code, run }]);
  await runSteps([{ name: 'test', code, run }]);
  expect(runs).toBe(1);
  write('part.ts', 'console.log(2)');
  // Another path for the same file, because a process computes each version once.
  await runSteps([{ name: 'test', code: `./${code}`, run }]);
  expect(runs).toBe(2);
  const readFile = fs.readFileSync;
  const read = vi
    .spyOn(fs, 'readFileSync')
    .mockImplementation((file, ...options) =>
      String(file).endsWith('package-lock.json') ? 'new packages' : readFile(file, ...options),
    );
  await runSteps([{ name: 'test', code: `././${code}`, run }]);
  read.mockRestore();
  expect(runs).toBe(3);
  fs.rmSync(path.join(ROOT_DIR, '.cache/steps/test.json'));
});

it('a step ends without an error after the death of the build', async () => {
  const step = fork('tools/content/build.ts', ['messages'], {
    execArgv: ['--import', 'tsx'],
    serialization: 'advanced',
  });
  step.disconnect();
  expect(await once(step, 'exit')).toEqual([0, null]);
});

it('includes all battle values in the version of the battle rules', async () => {
  const stepFiles: StepFiles = { start: Date.now(), reads: {}, writes: new Set(), changed: false };
  await currentStepFiles.run(stepFiles, () =>
    loadModules(listInputFiles(path.join(CONTENT_DIR, 'tables'), /\.ts$/)),
  );
  const numbers = Object.keys(stepFiles.reads).filter((file) =>
    file.startsWith(path.join(CONTENT_DIR, 'world')),
  );
  expect(numbers.length).toBeGreaterThan(0);
  expect(getSharedFiles()).toEqual(expect.arrayContaining(numbers));
});
