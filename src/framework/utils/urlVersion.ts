/**
 * Adds a version to the file name: "res/a.json" becomes "res/12~a.json". A query string wouldn't do, because file
 * servers ignore it: during an upload they return the previous file, and browsers would cache it as the new one.
 */
export function getUrlWithVersion(path: string, version: string | number): string {
  const hasVersion = version !== '' && version !== undefined && version !== null;
  return hasVersion ? path.replace(/[^/]*$/, `${version}~$&`) : path;
}

/** Splits "res/12~a.json" into "res/a.json" and "12". The version is empty if the path has none. */
export function getVersionUrlInfo(path: string): { url: string; version: string } {
  const [, version = ''] = /([^/~]+)~[^/]*$/.exec(path) ?? [];
  return { url: version ? path.replace(`${version}~`, '') : path, version };
}
