// Fair scheduling: the next request comes from the connection that has used the least server time, so that clients with
// many requests don't slow down the others.

/** Maximum time for which requests are served before the event loop commits changes and reads new requests. */
const SLICE_MS = 5;

/** Pending requests of one connection, in order. */
export class ClientQueue {
  readonly requests: (() => void)[] = [];
  /**
   * Time that the server has spent on requests of this connection. New and idle connections continue at `minUsedMs`, so
   * that they get no priority for the time without requests.
   */
  usedMs = 0;

  /** Queues a request. `handleRequest` must catch its own errors, because an exception would stop the loop. */
  add(handleRequest: () => void): void {
    this.requests.push(handleRequest);
    if (activeQueues.has(this)) return;
    this.usedMs = Math.max(this.usedMs, minUsedMs);
    activeQueues.add(this);
    scheduleSlice();
  }
  clear(): void {
    this.requests.length = 0;
    activeQueues.delete(this);
  }
}

const activeQueues = new Set<ClientQueue>();
/** `usedMs` of the connection that was served last, which is the one that has used the least. */
let minUsedMs = 0;

/** True while a slice is scheduled. `clear` can leave it without requests. */
let isSliceScheduled = false;
function scheduleSlice(): void {
  if (!isSliceScheduled) setImmediate(serveSlice);
  isSliceScheduled = true;
}

/** Rounds to time slices, so that connections with similar usage are served in order of arrival. */
const usedSlices = ({ usedMs }: ClientQueue): number => Math.floor(usedMs / SLICE_MS);

/** Returns the queue of the connection that has used the least time, and of equal ones the first. */
function findNextQueue(): ClientQueue {
  let [nextQueue] = activeQueues;
  for (const queue of activeQueues) if (usedSlices(queue) < usedSlices(nextQueue)) nextQueue = queue;
  return nextQueue;
}

/** Serves requests for `SLICE_MS`. */
function serveSlice(): void {
  let now = performance.now();
  const sliceEnd = now + SLICE_MS;
  while (activeQueues.size > 0 && now < sliceEnd) {
    const queue = findNextQueue();
    minUsedMs = queue.usedMs;
    const handleRequest = queue.requests.shift()!;
    handleRequest();
    const finishedAt = performance.now();
    queue.usedMs += finishedAt - now;
    now = finishedAt;
    if (queue.requests.length === 0) activeQueues.delete(queue);
  }
  isSliceScheduled = false;
  if (activeQueues.size > 0) scheduleSlice();
}
