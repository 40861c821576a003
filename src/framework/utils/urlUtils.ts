import { reportError } from '../../base/report';
import { getUrlWithVersion, getVersionUrlInfo } from './urlVersion';

export function isOwnScript(url: string): boolean {
  return new URL(url, location.href).origin === location.origin;
}

/** Functions for URLs, and for loading further scripts. */
export const UrlUtils = {
  getUrlWithVersion,
  getVersionUrlInfo,

  /**
   * Loads and runs scripts sequentially. Scripts from another origin need an integrity digest:
   * "https://cdn/main.js#sha384-…".
   */
  loadExtraJsList(urls: string[], done: () => void, fail: (url: string) => void): void {
    const [entry, ...rest] = urls;
    if (!entry) {
      done();
      return;
    }
    const [url, digest] = entry.split('#');
    if (!digest && !isOwnScript(url)) {
      reportError(`script ${url} of another origin has no digest`);
      fail(url);
      return;
    }
    const script = document.createElement('script');
    script.src = url;
    if (digest) {
      script.integrity = digest;
      script.crossOrigin = 'anonymous';
    }
    script.onload = () => UrlUtils.loadExtraJsList(rest, done, fail);
    script.onerror = () => fail(url);
    document.head.appendChild(script);
  },

  /** Reloads the page as soon as the server has it and its code. */
  refresh(): void {
    void reloadPage();
  },
  getUrlParam(name: string): string | null {
    return new URLSearchParams(location.search).get(name);
  },
  getUrlParamObj(): Record<string, string> {
    return Object.fromEntries(new URLSearchParams(location.search));
  },
};
