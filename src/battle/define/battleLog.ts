/** Log of the battle rules. The levels `d` and `do` are disabled. */
export const BattleLog = {
  OPEN: true,
  d(_text: string): void {},
  w(text: string): void {
    if (BattleLog.OPEN) console.warn(`日志:${text}`);
  },
  e(text: string): void {
    if (BattleLog.OPEN) console.error(`日志:${text}`);
  },

  // All below is unused so far, meant for rules that log more details than `d`, or use colours.
  do(_text: string): void {},
  getColor: (): string => '',
};
