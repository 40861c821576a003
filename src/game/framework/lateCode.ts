// The lobby opens before the code of battles and of most screens has come.

let coming: Promise<void> | null = null;

export function expectCode(code: Promise<void>): void {
  coming = code.then(() => {
    coming = null;
  });
}
/** At once when all of it is here. */
export function withAllCode(run: () => void): void {
  if (coming) void coming.then(run);
  else run();
}
