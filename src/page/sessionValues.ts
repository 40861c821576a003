// Values that survive reloads of the page. Stored in `window.name`, because browsers may block other storage.

export const getSessionValue = (key: string): string => new URLSearchParams(window.name).get(key) ?? '';

export function setSessionValue(key: string, value: string | number): void {
  const values = new URLSearchParams(window.name);
  values.set(key, String(value));
  window.name = String(values);
}
