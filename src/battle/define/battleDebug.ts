/** Switches for whoever looks for a fault; the debug panel sets them. */
export const battleDebug = {
  /**
   * Keeps the whole state of every tick. At its end the battle is repeated, and the first tick that differs is told.
   */
  recordFrame: false,
  /** Keeps the player's last battles, to watch or check them once more. */
  keepBattles: false,
  /** Every role's bar tells its number. */
  isShowId: false,
  /** Fights one battle after the other. */
  isAI: false,
  /** With `isAI`: fights each battle with another team. */
  isRandHero: true,
  /** Cards are picked by themselves: first those of `rogueIds`, then any. */
  isAutoCard: false,
  rogueIds: [] as number[],
  /** In battles that the panel starts, only cards that bring heroes take effect. */
  noSkill: false,
  /** Battles run so many times as fast as the player has chosen. */
  maxScaleSpeed: 1,
  /** Ids of battles that went another way when they were repeated. */
  verifyFail: [] as number[],
};
