import { PlatformUtils } from './platformUtils';

/** Some tables have prices in fen (cents), others in yuan. */
export const FEN_PER_YUAN = 100;
/** One platform has its own currency. */
const FEN_PER_COIN = 10;

/** Formats a price for the current platform: "￥6" in yuan, or "60" in coins. */
export function formatPrice(priceInFen: number | undefined): string {
  if (priceInFen === undefined) return '';
  return PlatformUtils.isIOSDouyin() ? String(priceInFen / FEN_PER_COIN) : `￥${priceInFen / FEN_PER_YUAN}`;
}
