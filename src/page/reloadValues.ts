// Values that survive reloads of the page. Stored in `window.name`, because browsers may block other storage.

export const getReloadValue = (key: string): string => new URLSearchParams(window.name).get(key) ?? '';

export function setReloadValue(key: string, value: string | number): void {
  const values = new URLSearchParams(window.name);
  values.set(key, String(value));
  window.name = String(values);
}
