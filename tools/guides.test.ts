import fs from 'node:fs';
import { expect, it } from 'vitest';
import { listFiles } from './content/stepFiles';

const GUIDES = [
  'README.md',
  'docs/content.md',
  'docs/operate.md',
  'src/battle/README.md',
  'src/game/README.md',
];
/** Matches names such as `addTaskProgress` and `MAX_PAGES`. Other words can be commands or examples. */
const CODE_NAME = /`([a-z]+[A-Z]\w*|[A-Z]+_[A-Z_]+)`/g;

it('the guides name only code that exists', () => {
  const code = ['src', 'server', 'content', 'tools', 'tests']
    .flatMap((folder) =>
      listFiles(folder, /\.tsx?$/).map((file) => fs.readFileSync(`${folder}/${file}`, 'utf8')),
    )
    .join('\n');
  const names = GUIDES.flatMap((guide) => [...fs.readFileSync(guide, 'utf8').matchAll(CODE_NAME)]);
  expect(names.map(([, name]) => name).filter((name) => !code.includes(name))).toEqual([]);
});
