import { expect, it } from 'vitest';
import { benches } from '../tools/bench/benches';

// Not concurrent: benchmarks that calculate would block the servers of the others, so that pages lose their connection.
it.each(Object.entries(benches))('the benchmark "%s" returns results', async (_name, bench) => {
  const rows = await bench(true);
  expect(rows.length).toBeGreaterThan(0);
  for (const { label, ratio } of rows) expect(ratio, label).toBeGreaterThan(0);
});
