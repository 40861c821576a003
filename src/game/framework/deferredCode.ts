// The lobby opens before the code of battles and of most screens is there. Who needs that code waits for it here.

let codeLoading: Promise<void> | null = null;

export function setDeferredCode(code: Promise<void>): void {
  codeLoading = code.then(() => {
    codeLoading = null;
  });
}
/** Runs something once all code is there, at once if it has come already. */
export function afterCodeLoaded(run: () => void): void {
  if (codeLoading) void codeLoading.then(run);
  else run();
}
