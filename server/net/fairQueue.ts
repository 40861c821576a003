// The requests of all connections wait here. The connection that has used least of the server's time comes first, so
// that nobody waits because somebody else asks for a lot.

/** So long requests are answered without a pause. Then changes are written down, and new requests are read. */
const SLICE_MS = 5;

/** The requests of one connection, in their order. */
export class Errands {
  readonly waiting: (() => void)[] = [];
  /**
   * Milliseconds of the server's time. A connection for which nothing was waiting goes on with at least as many as the
   * one that was served last: nobody saves time up.
   */
  used = 0;

  add(work: () => void): void {
    this.waiting.push(work);
    if (queue.has(this)) return;
    this.used = Math.max(this.used, served);
    queue.add(this);
    if (queue.size === 1) setImmediate(serve);
  }
  clear(): void {
    this.waiting.length = 0;
    queue.delete(this);
  }
}

const queue = new Set<Errands>();
let served = 0;

/** Connections that have used about as much are alike: who came into the queue first comes first. */
const rankOf = ({ used }: Errands): number => Math.floor(used / SLICE_MS);

function serve(): void {
  let now = performance.now();
  const end = now + SLICE_MS;
  while (queue.size > 0 && now < end) {
    const errands = [...queue].reduce((least, each) => (rankOf(each) < rankOf(least) ? each : least));
    served = errands.used;
    errands.waiting.shift()!();
    const after = performance.now();
    errands.used += after - now;
    now = after;
    if (errands.waiting.length === 0) queue.delete(errands);
  }
  if (queue.size > 0) setImmediate(serve);
}
