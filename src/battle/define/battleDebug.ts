/** Switches for whoever looks for a fault; the debug panel sets them. */
export const battleDebug = {
  /** Keeps the whole state of every tick, to find the first one in which two runs of a battle differ. */
  recordFrame: false,
  /** Keeps the player's last battles, to watch or check them once more. */
  keepBattles: false,
  /** Every role's bar tells its number. */
  showIds: false,
};
