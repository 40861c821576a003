import type { TestProject } from 'vitest/node';

/** Builds changed content before unit tests, which load it from `res/`. */
export async function setup(project: TestProject): Promise<void> {
  // Vitest calls this once for the whole run, then for each of its projects.
  if (!project.isRootProject()) return;
  const { buildContent } = await import('../tools/content/build');
  const { exitWithError } = await import('../tools/content/report');
  await buildContent().catch(exitWithError);
}
