import { md5 } from 'js-md5';

export const MD5 = {
  /** Returns 32 lowercase hexadecimal digits. */
  hex_md5(text: string): string {
    return md5(text);
  },
};
