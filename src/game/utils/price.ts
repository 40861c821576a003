import { PlatformUtils } from './platformUtils';

/** Formats a price in yuan, or in the coins of the one platform that has its own. Ten coins are one yuan. */
export const formatPrice = (priceInFen: number | undefined): string =>
  priceInFen === undefined
    ? ''
    : PlatformUtils.isIOSDouyin()
      ? String(priceInFen / 10)
      : `￥${priceInFen / 100}`;
