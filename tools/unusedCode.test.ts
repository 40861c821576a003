import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { findMarkerErrors } from './unusedCode';

const MARKER = '// All below is unused so far, meant for screens.';

it('reports unused code without the marker, and marked code that is used', () => {
  const texts = {
    'src/main.ts': "import('./game/main');",
    'src/page/inline.ts': '',
    'server/main.ts': '',
    'src/globals.d.ts': '',
    'src/game/main.ts':
      "import { A, b } from '../a';\nimport '../battle/actions/scriptUtils';\nnew A().x(b);",
    'src/battle/actions/scriptUtils.ts': `export const f = {\n  ${MARKER}\n  hit() {},\n  miss() {},\n};`,
    'content/battle/skill.ts': "export const script = 'util.hit(1)';",
    'src/a.ts': `import { d } from './used';
import { e } from './unused';
export class A {
  x(n = d) { this.stop(); }

  ${MARKER}
  stop() { e.leave(); }
  leave() {}
}
${MARKER}
export const b = 1;
export const c = 1;`,
    'src/used.ts': `${MARKER}\nexport const d = 1;`,
    'src/unused.ts': `${MARKER}\nimport { A } from './a';\nimport './unmarked';\nexport const e = new A();`,
    'src/unmarked.ts': 'export const f = 1;',
    'tsconfig.json': '{ "include": ["src", "server"] }',
  };
  const root = fs.mkdtempSync(path.join(fs.realpathSync(os.tmpdir()), 'unused-code-'));
  for (const [file, text] of Object.entries(texts)) {
    fs.mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    fs.writeFileSync(path.join(root, file), text);
  }
  const errors = findMarkerErrors(root, new Map(Object.entries(texts)));
  fs.rmSync(root, { recursive: true });
  expect(errors).toEqual([
    expect.stringMatching(/^server\/rules\/battle\/verifyThread.ts: missing entry point/),
    expect.stringMatching(/^src\/a.ts: b is marked as unused/),
    expect.stringMatching(/^src\/used.ts: the file is marked as unused/),
    expect.stringMatching(/^src\/unmarked.ts: unused file/),
    expect.stringMatching(/hit is marked as unused, but content\/battle\/skill.ts uses it/),
    expect.stringMatching(/^src\/a.ts: stop is marked as unused/),
  ]);
});
