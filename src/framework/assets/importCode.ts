/**
 * For `import()` of code that the game can't do without: if it is lost or corrupt, the page recovers it and reloads.
 * `files` selects the page's links to it and to its imports.
 */
export function importCode<T>(load: () => Promise<T>, files = 'link[as=script]'): Promise<T> {
  const code = load();
  globalThis.ensureCodeLoaded?.(code, files);
  return code;
}
