import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** The slowest tests are in short files, which would otherwise start last. All other processes would wait for them. */
const SLOWEST_TESTS = new RegExp(
  [
    '/(battle|bench|cachedPage|impatient|outdatedPage)\\.play',
    '/(clickEverything|lateResponses|oldSave|playerSimulation|screens|screenVariants)\\.test',
  ].join('|'),
);

/** Starts the slowest files first. Vitest sorts by the last duration or, if unknown, by file size. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isSlowest = ({ moduleId }: TestSpecification): boolean => SLOWEST_TESTS.test(moduleId);
    return [...sorted.filter(isSlowest), ...sorted.filter((file) => !isSlowest(file))];
  }
}
