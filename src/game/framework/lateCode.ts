// The lobby opens before the code of battles and of most screens is there. Who needs that code waits for it here.

let coming: Promise<void> | null = null;

export function expectCode(code: Promise<void>): void {
  coming = code.then(() => {
    coming = null;
  });
}
/** Runs something once all code is there, at once if it has come already. */
export function withAllCode(run: () => void): void {
  if (coming) void coming.then(run);
  else run();
}
