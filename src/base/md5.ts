import { md5 } from 'js-md5';

export const MD5 = {
  /** 32 lower-case hexadecimal digits. */
  hex_md5(text: string): string {
    return md5(text);
  },
};
