// The few answers that table rules need from the running game. Its services set them.

export const gameState = {
  /** Highest main level passed. */
  currentLevel: (): number => 0,
  canPay: (): boolean => true,
};
