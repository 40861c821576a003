import { reportError } from '../../base/report';

/** Small values that stay on the device. A browser that forbids them only forgets. */
export const LocalStorage = {
  getLocalString(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },
  setLocalString(key: string, text: string): void {
    try {
      localStorage.setItem(key, text);
    } catch (error) {
      console.warn(`"${key}" can't be kept on this device: ${(error as Error).message}`);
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
