/**
 * Adds a version to the file name: "res/12~a.json". A query string wouldn't do, because file servers ignore it: during an
 * upload they return the previous file, and browsers would cache it as the new one.
 */
export function getUrlWithVersion(path: string, version: string | number): string {
  return version === '' || version === undefined || version === null
    ? path
    : path.replace(/[^/]*$/, `${version}~$&`);
}

export function getVersionUrlInfo(path: string): { url: string; version: string } {
  const [, version = ''] = /([^/~]+)~[^/]*$/.exec(path) ?? [];
  return { url: version ? path.replace(`${version}~`, '') : path, version };
}
