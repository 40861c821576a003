import { expect, it } from 'vitest';
import { benches } from '../tools/bench/benches';

// Concurrent, because benchmarks spend much of their time waiting.
it.concurrent.each(Object.entries(benches))('the benchmark "%s" returns results', async (_name, bench) => {
  const rows = await bench(true);
  expect(rows.length).toBeGreaterThan(0);
  for (const { label, ratio } of rows) expect(ratio, label).toBeGreaterThan(0);
});
