import { reportError } from '../../base/report';

const VERSION_PARAM = '?v=';

export function isOwnScript(url: string): boolean {
  return new URL(url, location.href).origin === location.origin;
}

export const UrlUtils = {
  /** A path with its version: "res/a.json?v=12". */
  getUrlWithVersion(path: string, version: string | number): string {
    return version === '' || version === undefined || version === null
      ? path
      : `${path}${VERSION_PARAM}${version}`;
  },
  getVersionUrlInfo(path: string): { url: string; version: string } {
    const at = path.lastIndexOf(VERSION_PARAM);
    return at < 0
      ? { url: path, version: '' }
      : { url: path.slice(0, at), version: path.slice(at + VERSION_PARAM.length) };
  },

  /**
   * Loads and runs scripts one after another. One from another origin must carry its digest, as the browser checks
   * it: "https://cdn/main.js#sha384-…".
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

  /** Reloads the page as soon as the server answers. */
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
