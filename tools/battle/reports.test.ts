import { expect, it, vi } from 'vitest';
import { mapInProcesses } from './processPool';
import { reportFirstRuns } from './reports';

vi.mock('./processPool');

it('reports the floor of the defeat, or the last floor for runs without one', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.mocked(mapInProcesses).mockImplementation(async (_file, setups) =>
    // The house is destroyed on floor 3 of the first run.
    setups.map((_, i) => (i === 2 ? 0 : 50)),
  );
  await reportFirstRuns(1);
  expect(log.mock.lastCall![0]).toMatch(/ end on 3(, 15){7}$/);
});
