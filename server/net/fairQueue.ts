// The requests of all connections wait here. The connection that has used least of the server's time comes first, so
// that nobody waits because somebody else asks for a lot.

/** So long requests are answered without a pause. Then changes are written down, and new requests are read. */
const SLICE_MS = 5;

/** The requests of one connection, in their order. */
export class ClientQueue {
  readonly requests: (() => void)[] = [];
  /**
   * Milliseconds of the server's time. A connection for which nothing was waiting goes on with at least as many as the
   * one that was served last: nobody saves time up.
   */
  used = 0;

  add(work: () => void): void {
    this.requests.push(work);
    if (activeQueues.has(this)) return;
    this.used = Math.max(this.used, minUsedMs);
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

/** Connections that have used about as much are alike: who came into the queue first comes first. */
const usedSlices = ({ used }: ClientQueue): number => Math.floor(used / SLICE_MS);

function serveSlice(): void {
  let now = performance.now();
  const end = now + SLICE_MS;
  while (activeQueues.size > 0 && now < end) {
    const errands = [...activeQueues].reduce((least, each) =>
      usedSlices(each) < usedSlices(least) ? each : least,
    );
    minUsedMs = errands.used;
    errands.requests.shift()!();
    const after = performance.now();
    errands.used += after - now;
    now = after;
    if (errands.requests.length === 0) activeQueues.delete(errands);
  }
  if (activeQueues.size > 0) setImmediate(serveSlice);
}
