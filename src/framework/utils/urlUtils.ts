const MARK = '?v=';

export const UrlUtils = {
  /** A path with its version: "res/a.json?v=12". */
  getUrlWithVersion(path: string, version: string | number): string {
    return version === '' || version === undefined || version === null ? path : `${path}${MARK}${version}`;
  },
  getVersionUrlInfo(path: string): { url: string; version: string } {
    const at = path.lastIndexOf(MARK);
    return at < 0
      ? { url: path, version: '' }
      : { url: path.slice(0, at), version: path.slice(at + MARK.length) };
  },

  /** Loads and runs scripts one after another. */
  loadExtraJsList(urls: string[], done: () => void, fail: (url: string) => void): void {
    const [url, ...rest] = urls;
    if (!url) {
      done();
      return;
    }
    const script = document.createElement('script');
    script.src = url;
    script.onload = () => UrlUtils.loadExtraJsList(rest, done, fail);
    script.onerror = () => fail(url);
    document.head.appendChild(script);
  },

  refresh(): void {
    location.reload();
  },
  getUrlParam(name: string): string | null {
    return new URLSearchParams(location.search).get(name);
  },
  getUrlParamObj(): Record<string, string> {
    return Object.fromEntries(new URLSearchParams(location.search));
  },
};
