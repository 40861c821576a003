import { PlatformUtils } from './platformUtils';

/** What real money buys: in yuan, but on the one platform that sells for its own coins ten of them a yuan. */
export const priceOf = (fen: number | undefined): string =>
  fen === undefined ? '' : PlatformUtils.isIOSDouyin() ? String(fen / 10) : `￥${fen / 100}`;
