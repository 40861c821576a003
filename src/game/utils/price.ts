import { PlatformUtils } from './platformUtils';

/** Formats a price in yuan, or in the coins of the one platform that has its own. Ten coins are one yuan. */
export const formatPrice = (fen: number | undefined): string =>
  fen === undefined ? '' : PlatformUtils.isIOSDouyin() ? String(fen / 10) : `￥${fen / 100}`;
