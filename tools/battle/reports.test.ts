import { expect, it, vi } from 'vitest';
import { mapInProcesses } from './processPool';
import { reportFirstRuns } from './reports';
import { simulateAllProfiles } from './simulationReport';

vi.mock('./processPool');
vi.mock('./content', () => ({ installSourceContent() {} }));

it('reports the floor of the defeat, or the last floor for runs without one', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.mocked(mapInProcesses).mockImplementation(async (_file, setups) =>
    // The house is destroyed on floor 3 of the first run.
    setups.map((_, i) => (i === 2 ? 0 : 50)),
  );
  await reportFirstRuns(1);
  expect(log.mock.lastCall![0]).toMatch(/ end on 3(, 15){7}$/);
});

it('omits the maximum of new levels per day from reports of up to three days', async () => {
  const day = { day: 1, level: 12, battles: [], camps: [], outposts: [], equipLevels: [], inventory: {} };
  vi.mocked(mapInProcesses).mockImplementation(async (_file, tasks) => tasks.map(() => [day]));
  expect(await simulateAllProfiles({ days: 1, seed: 1, runs: 1 })).toMatch(
    /new levels on 1 days, longest wait 1 days$/m,
  );
});
