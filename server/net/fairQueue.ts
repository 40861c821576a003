// Fair scheduling: the next request comes from the connection that has used the least server time, so that clients with
// many requests don't slow down the others.

/** Time slice. After it the event loop commits changes and reads new requests. */
const SLICE_MS = 5;

/** Pending requests of one connection, in order. */
export class ClientQueue {
  readonly requests: (() => void)[] = [];
  /**
   * Server time used, in ms. An idle connection is raised to the value of the last one served, so that it can't save up
   * time.
   */
  usedMs = 0;

  add(work: () => void): void {
    this.requests.push(work);
    if (activeQueues.has(this)) return;
    this.usedMs = Math.max(this.usedMs, minUsedMs);
    activeQueues.add(this);
    if (activeQueues.size === 1) setImmediate(serveSlice);
  }
  clear(): void {
    this.requests.length = 0;
    activeQueues.delete(this);
  }
}

const activeQueues = new Set<ClientQueue>();
let minUsedMs = 0;

/** Rounds to time slices, so that connections with similar usage are served in order of arrival. */
const usedSlices = ({ usedMs }: ClientQueue): number => Math.floor(usedMs / SLICE_MS);

function serveSlice(): void {
  let now = performance.now();
  const end = now + SLICE_MS;
  while (activeQueues.size > 0 && now < end) {
    const queue = [...activeQueues].reduce((leastUsed, candidate) =>
      usedSlices(candidate) < usedSlices(leastUsed) ? candidate : leastUsed,
    );
    minUsedMs = queue.usedMs;
    queue.requests.shift()!();
    const finishedAt = performance.now();
    queue.usedMs += finishedAt - now;
    now = finishedAt;
    if (queue.requests.length === 0) activeQueues.delete(queue);
  }
  if (activeQueues.size > 0) setImmediate(serveSlice);
}
