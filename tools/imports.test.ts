import { expect, it } from 'vitest';
import { importFaults } from './imports';

it.each([
  ['src/engine/ui/a.ts', '../../base/events', true],
  ['src/engine/ui/a.ts', '../../framework/panels/panel', false],
  ['src/login/a.ts', '../genlib/mail', false],
  ['src/game/module/mail/a.ts', '../../../genlib/mail', true],
  ['src/game/module/mail/a.ts', '../shop/b', false],
  ['src/btcore/a.ts', 'pixi.js', false],
  ['src/game/battle/model/a.ts', '../../../engine/display/node', false],
  ['src/game/battle/view/a.ts', 'pixi.js', true],
  ['src/game/a.ts', '../../server/log', false],
  ['content/tables/a.ts', '../../tools/content/paths', false],
  ['server/a.ts', '../content/words/names', true],
  ['server/a.ts', '../tools/battle/play', false],
])('%s may import %s: %s', (file, target, allowed) => {
  expect(importFaults(file, `import { x } from '${target}';`)).toHaveLength(allowed ? 0 : 1);
});
