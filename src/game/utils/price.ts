import { PlatformUtils } from './platformUtils';

/** Formats a price in yuan, or in the coins of the one platform that has its own. Ten coins are one yuan. */
export function formatPrice(priceInFen: number | undefined): string {
  if (priceInFen === undefined) return '';
  return PlatformUtils.isIOSDouyin() ? String(priceInFen / 10) : `￥${priceInFen / 100}`;
}
