import { reportError } from '../../base/report';

/** Values that the browser refused to store. They are lost when the page closes. */
const memoryFallback = new Map<string, string>();
let onStorageDenied: (() => void) | null = null;

/** Stores small values on the device. */
export const LocalStorage = {
  /**
   * Calls back once if the browser refuses to store values, also if that has already happened. Private windows,
   * embedded pages and full devices do.
   */
  onDenied(callback: () => void): void {
    if (memoryFallback.size > 0) callback();
    else onStorageDenied = callback;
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
      console.warn(`can't write "${key}" to local storage: ${(error as Error).message}`);
      memoryFallback.set(key, text);
      onStorageDenied?.();
      onStorageDenied = null;
    }
  },
  getLocalObject<T>(key: string): T | null {
    const text = LocalStorage.getLocalString(key);
    if (!text) return null;
    try {
      return JSON.parse(text);
    } catch (error) {
      reportError(`stored value "${key}" is corrupt`, error);
      return null;
    }
  },
  setLocalObject(key: string, value: unknown): void {
    LocalStorage.setLocalString(key, JSON.stringify(value));
  },
};
