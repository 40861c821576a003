import { buildGame } from '../tools/content/build';
import { exitWithError } from '../tools/content/report';

/** Builds changed content and code before browser tests. */
export async function setup(): Promise<void> {
  await buildGame().catch(exitWithError);
}
