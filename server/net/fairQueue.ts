// What all connections ask for. Who has used least of the server's time comes first, so that nobody waits for
// somebody else's flood; and who is alone may have all of it.

/** Then the sockets are heard again, and what was changed is kept. */
const SLICE_MS = 5;

/** What one connection asks for, in its order. */
export class Errands {
  readonly waiting: (() => void)[] = [];
  /** Milliseconds that it has had, beginning with as many as those who are being served. */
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

/** Those who have had about as much come in their order. */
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
