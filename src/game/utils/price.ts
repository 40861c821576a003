import { PlatformUtils } from './platformUtils';

/** Writes a price in real money: in yuan, or in coins on the one platform that has its own. Ten coins are a yuan. */
export const formatPrice = (fen: number | undefined): string =>
  fen === undefined ? '' : PlatformUtils.isIOSDouyin() ? String(fen / 10) : `￥${fen / 100}`;
