// State of the running game on which tables depend. Services of the game set these functions.

export const gameState = {
  /** Returns the highest completed campaign level. */
  currentLevel: (): number => 0,
  canPay: (): boolean => true,
};
