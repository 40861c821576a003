// The lobby opens before the code of battles and of most screens has loaded.

let codeLoading: Promise<void> | null = null;

export function setDeferredCode(code: Promise<void>): void {
  codeLoading = code.then(() => {
    codeLoading = null;
  });
}
/** Runs the callback after all code has loaded, immediately if it already has. */
export function runAfterDeferredCode(callback: () => void): void {
  if (codeLoading) void codeLoading.then(callback);
  else callback();
}
