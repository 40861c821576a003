// Threads begin without the loader that the server was started with. It keeps the names of classes in a way that
// makes battles take twice as long, so this thread compiles its code without it.
import { build, stop } from 'esbuild';

const { outputFiles } = await build({
  entryPoints: [`${import.meta.dirname}/verifyThread.ts`],
  bundle: true,
  write: false,
  format: 'esm',
  platform: 'node',
  // The content is loaded relative to `server/rules/common`, which is beside this folder.
  define: { 'import.meta.dirname': JSON.stringify(import.meta.dirname) },
  // File name in stack traces, instead of the code.
  footer: { js: '//# sourceURL=verifyThread.js' },
});
await stop();
await import(`data:text/javascript;base64,${Buffer.from(outputFiles[0].contents).toString('base64')}`);
