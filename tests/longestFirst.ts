import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** These files are short, but they take the longest: what they do stands elsewhere. */
const LONG =
  /\/((autoBattle|badLine|battle|bench|boot|cachedPage|impatient|leftBattle|lostFiles|oldPage|presses|update)\.play|months\.test)/;

/** The longest files begin first. Until it is known how long they take, that are the largest ones. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLong = ({ moduleId }: TestSpecification): boolean => LONG.test(moduleId);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}
