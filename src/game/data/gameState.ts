// The few answers that table rules need from the running game. Its services set them.

export const gameState = {
  /** Highest main level passed. */
  currentLevel: (): number => 0,
  canPay: (): boolean => true,
  /** A cell of the player's data. */
  playerData: <T>(_type: number, _id: number): T | null => null,
};
