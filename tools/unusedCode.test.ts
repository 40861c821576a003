import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { findMarkerFaults } from './unusedCode';

const LINE = '// Unused so far: for screens.';

it('what the game has no use for says so, and nothing else does', () => {
  const texts = {
    'src/main.ts': "import('./game/main');",
    'src/page/inline.ts': '',
    'server/main.ts': '',
    'src/globals.d.ts': '',
    'src/game/main.ts':
      "import { A, b } from '../a';\nimport '../battle/actions/scriptUtils';\nnew A().x(b);",
    'src/battle/actions/scriptUtils.ts': `export const f = {\n  ${LINE}\n  hit() {},\n  miss() {},\n};`,
    'content/battle/skill.ts': "export const script = 'util.hit(1)';",
    'src/a.ts': `import { d } from './awake';
import { e } from './asleep';
export class A {
  x(n = d) { this.stop(); }

  ${LINE}
  stop() { e.leave(); }
  leave() {}
}
${LINE}
export const b = 1;
export const c = 1;`,
    'src/awake.ts': `${LINE}\nexport const d = 1;`,
    'src/asleep.ts': `${LINE}\nimport { A } from './a';\nimport './silent';\nexport const e = new A();`,
    'src/silent.ts': 'export const f = 1;',
    'tsconfig.json': '{ "include": ["src", "server"] }',
  };
  const root = fs.mkdtempSync(path.join(fs.realpathSync(os.tmpdir()), 'asleep-'));
  for (const [file, text] of Object.entries(texts)) {
    fs.mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    fs.writeFileSync(path.join(root, file), text);
  }
  const faults = findMarkerFaults(root, new Map(Object.entries(texts)));
  fs.rmSync(root, { recursive: true });
  expect(faults).toEqual([
    expect.stringMatching(/^server\/rules\/battle\/verifyThread.ts: .* gone/),
    expect.stringMatching(/^src\/a.ts: the game uses b,/),
    expect.stringMatching(/^src\/awake.ts: the game uses it;/),
    expect.stringMatching(/^src\/silent.ts: nothing in the game uses it;/),
    expect.stringMatching(/: content\/battle\/skill.ts uses hit,/),
    expect.stringMatching(/^src\/a.ts: src\/a.ts uses stop,/),
  ]);
});
