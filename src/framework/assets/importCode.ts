/**
 * For `import()`: code that never comes is fetched by another way, and the page begins anew with it. `files` tells
 * which of the page's links lead to it and to what it imports.
 */
export function importCode<T>(load: () => Promise<T>, files = 'link[as=script]'): Promise<T> {
  const code = load();
  let isOver = false;
  const end = (): void => {
    isOver = true;
  };
  code.then(end, end);
  globalThis.awaitCode?.(() => isOver, files);
  return code;
}
