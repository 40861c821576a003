import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Slow tests in short files, which would otherwise be sorted last. */
const SLOWEST_TESTS =
  /\/((autoBattle|unstableNetwork|battle|bench|boot|cachedPage|impatient|resumedBattle|failedDownloads|outdatedPage|backButton|update)\.play|playerSimulation\.test)/;

/** Starts the slowest files first. Vitest sorts by the last duration or, if unknown, by file size. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLong = ({ moduleId }: TestSpecification): boolean => SLOWEST_TESTS.test(moduleId);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}
