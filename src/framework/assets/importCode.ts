/** Defined in index.html, except with live reload: it sees to it that code which is being fetched arrives. */
declare const awaitCode: ((isHere: () => boolean, files: string) => void) | undefined;

/**
 * For `import()`: code that never comes is fetched by another way, and the page begins anew with it. `files` tells which
 * of the page's links lead to it and to what it imports.
 */
export function importCode<T>(load: () => Promise<T>, files = 'link[as=script]'): Promise<T> {
  const code = load();
  let isOver = false;
  const end = (): void => {
    isOver = true;
  };
  code.then(end, end);
  if (typeof awaitCode === 'function') awaitCode(() => isOver, files);
  return code;
}
