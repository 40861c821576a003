import { expect, it, vi } from 'vitest';
import { pageFiles } from './pageFiles';

vi.mock('./preloadBatches.ts', () => ({
  PRELOAD_BATCHES: [{ files: [] }, { scripts: ['main'], files: [] }],
}));
vi.mock('./versions.ts', () => {
  const createVersionedFile = (data: string) => ({ data, version: '1' });
  const files = new Map([['resource/default.res.json', createVersionedFile('{}')]]);
  return { createVersionedFile, readGameFiles: () => files, getRulesVersion: () => '1' };
});

it('preloads scripts that import each other once', () => {
  const plugin = pageFiles('') as any;
  plugin.configResolved({ plugins: [], env: {}, base: '/' });
  plugin.buildStart.call({ emitFile() {} });
  const createChunk = (name: string, importedName: string) => ({
    type: 'chunk',
    name,
    fileName: `${name}.js`,
    imports: [`${importedName}.js`],
  });
  const bundle = { 'main.js': createChunk('main', 'lib'), 'lib.js': createChunk('lib', 'main') };
  const { tags } = plugin.transformIndexHtml.handler('', { bundle });
  const urls = tags.flatMap(({ children }: any) =>
    Array.isArray(children) ? children.map(({ attrs }) => attrs.href) : [],
  );
  expect(urls.filter((url: string) => url.endsWith('.js'))).toEqual(['/main.js', '/lib.js']);
});
