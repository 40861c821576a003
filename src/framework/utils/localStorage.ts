import { reportError } from '../../base/report';

/** What the browser refuses to keep lives as long as the page. */
const memoryFallback = new Map<string, string>();
let onStorageDenied: (() => void) | null = null;

/** Small values that stay on the device. */
export const LocalStorage = {
  /** Private windows, embedded pages and full devices keep nothing: called once, also when it has happened before. */
  onDenied(tell: () => void): void {
    if (memoryFallback.size > 0) tell();
    else onStorageDenied = tell;
  },
  getLocalString(key: string): string | null {
    try {
      return memoryFallback.get(key) ?? localStorage.getItem(key);
    } catch {
      return null;
    }
  },
  setLocalString(key: string, text: string): void {
    try {
      localStorage.setItem(key, text);
      memoryFallback.delete(key);
    } catch (error) {
      console.warn(`"${key}" can't be kept on this device: ${(error as Error).message}`);
      memoryFallback.set(key, text);
      onStorageDenied?.();
      onStorageDenied = null;
    }
  },
  getLocalObject<T = any>(key: string): T | null {
    const text = LocalStorage.getLocalString(key);
    if (!text) return null;
    try {
      return JSON.parse(text);
    } catch (error) {
      reportError(`kept value "${key}" is broken`, error);
      return null;
    }
  },
  setLocalObject(key: string, value: unknown): void {
    LocalStorage.setLocalString(key, JSON.stringify(value));
  },
};
