import { PlatformUtils } from './platformUtils';

/** Some tables have prices in fen (cents), others in yuan. */
export const FEN_PER_YUAN = 100;
/** One platform has its own currency. */
const FEN_PER_COIN = 10;

/** The pay buttons for money, and for the coins of a platform. */
export interface PayButtons {
  money: { visible: boolean };
  coins: { visible: boolean };
}
/** Shows the button for the currency of this platform, and hides the other one. */
export function showPayButton({ money, coins }: PayButtons, isVisible = true): void {
  money.visible = isVisible && !PlatformUtils.isIOSDouyin();
  coins.visible = isVisible && PlatformUtils.isIOSDouyin();
}

/** Formats a price for the current platform: "￥6" in yuan, or "60" in coins. */
export function formatPrice(priceInFen: number | undefined): string {
  if (priceInFen === undefined) return '';
  return PlatformUtils.isIOSDouyin() ? String(priceInFen / FEN_PER_COIN) : `￥${priceInFen / FEN_PER_YUAN}`;
}
