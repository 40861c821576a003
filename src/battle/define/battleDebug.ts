/** Switches of the debug panel. */
export const battleDebug = {
  /**
   * Stores the state of every tick. After its end the battle is replayed, and the first different tick is reported.
   */
  recordFrame: false,
  /** Stores the player's last battles for replays and verification. */
  keepBattles: false,
  /** Shows the ID of each role in its health bar. */
  isShowId: false,
  /** Starts a new battle after each one. */
  isAI: false,
  /** With `isAI`: uses a random team for each battle. */
  isRandHero: true,
  /** Picks cards automatically: first those of `rogueIds`, then any others. */
  isAutoCard: false,
  rogueIds: [] as number[],
  /** Only hero cards take effect, in battles that the panel starts. */
  noSkill: false,
  /** Multiplies the battle speed that the player has chosen. */
  maxScaleSpeed: 1,
  /** IDs of battles whose replay was different. */
  verifyFail: [] as number[],
};
