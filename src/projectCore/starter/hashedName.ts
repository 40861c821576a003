import { MD5 } from '../../base/md5';
import { ObjectUtils } from '../../base/objectUtils';

/**
 * Returns a name such as "res/3f/9e107d9d372bb6826bd81d3542a419d6.png": a folder, a digest, and the extension of the
 * path. `salt` is a setting of the deployment. The publish command uses the same names.
 */
export function hashedName(path: string, salt = ''): string {
  const saltedPath = path + salt;
  const hash = ObjectUtils.hashStr(saltedPath);
  // Spreads the files over 256 folders.
  const folder = ((hash >>> 24) ^ (hash >>> 16) ^ (hash >>> 8) ^ hash) & 255;
  const dot = path.lastIndexOf('.');
  const extension = dot < 0 ? '' : path.slice(dot);
  return `res/${folder.toString(16).padStart(2, '0')}/${MD5.hex_md5(saltedPath)}${extension}`;
}
