import { expect, it } from 'vitest';
import { ALLOWED_IMPORTS, findForbiddenImports, findReachableFolders, findUnfiredEvents } from './imports';

it.each([
  ['src/engine/ui/a.ts', '../../base/events', true],
  ['src/engine/ui/a.ts', '../../framework/panels/panel', false],
  ['src/login/a.ts', '../data/storedValues', true],
  ['src/data/a.ts', '../game/ui/itemNames', false],
  ['src/battle/core/a.ts', 'pixi.js', false],
  ['src/battle/model/a.ts', '../../engine/display/node', false],
  ['src/game/battle/a.ts', 'pixi.js', true],
  ['src/game/services/a.ts', '../module/mail/b', false],
  ['src/game/registry/a.ts', '../services/b', false],
  ['src/game/module/mail/a.ts', '../../services/social/mailService', true],
  ['src/game/module/mail/a.ts', '../shop/b', false],
  ['src/game/a.ts', '../../server/log', false],
  ['src/game/a.ts', '../unshipped/ui/b', false],
  ['content/tables/a.ts', '../../tools/content/paths', false],
  ['server/a.ts', '../content/loginTexts/names', true],
  ['server/a.ts', '../src/engine/start', false],
  ['server/a.ts', '../tools/battle/play', false],
])('%s may import %s: %s', (file, target, allowed) => {
  expect(findForbiddenImports(file, `import { x } from '${target}';`)).toHaveLength(allowed ? 0 : 1);
});

it('has no folders that may import each other', () => {
  for (const [folder, importedFolders] of Object.entries(ALLOWED_IMPORTS))
    for (const imported of importedFolders)
      expect(findReachableFolders(imported), `${folder} and ${imported}`).not.toContain(folder);
});

it('reports events that are never fired, neither by name nor through a table', () => {
  const source =
    "class A { declare readonly eventTypes: B['eventTypes'] & { A_SAID: null; A_HEARD: null; A_LOST: null }; }";
  const texts = { 'a.ts': `${source} const table = { 1: 'A_SAID' };`, 'b.ts': "a.fire('A_HEARD')" };
  const errors = findUnfiredEvents(new Map(Object.entries({ ...texts, 'b.test.ts': "a.fire('A_LOST')" })));
  expect(errors).toEqual(['a.ts: A_LOST is never fired']);
});
