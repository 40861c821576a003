import { expect, it } from 'vitest';
import { benches } from '../tools/bench/benches';

// They wait much of the time.
it.concurrent.each(Object.entries(benches))('the benchmark "%s" comes to its end', async (_name, bench) => {
  const rows = await bench(true);
  expect(rows.length).toBeGreaterThan(0);
  for (const { what, ratio } of rows) expect(ratio, what).toBeGreaterThan(0);
});
