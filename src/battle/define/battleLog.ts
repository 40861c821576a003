/** Notes of a battle's rules. Those of levels `d` and `do` cost nothing: they are not written. */
export const BattleLog = {
  OPEN: true,
  d(_text: string): void {},
  w(text: string): void {
    if (BattleLog.OPEN) console.warn(`日志:${text}`);
  },
  e(text: string): void {
    if (BattleLog.OPEN) console.error(`日志:${text}`);
  },

  // Unused so far: for rules that note smaller things than those of `d`, or in colours.
  do(_text: string): void {},
  getColor: (): string => '',
};
