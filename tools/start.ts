import { buildAll } from './build';
import { ContentError } from './content/report';

try {
  await buildAll();
} catch (error) {
  console.error(error instanceof ContentError ? error.message : error);
  process.exit(1);
}
await import('../server/main');
