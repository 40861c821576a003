/** The player's camp stands below and looks up, the other one above. */
export const PLAYER = 1;
export const ENEMY = 2;

/** Whoever leaves before the house is hurt has not been beaten. */
export const isBeaten = ({ winCampId, houseHpPer }: { winCampId: number; houseHpPer: number }): boolean =>
  winCampId !== PLAYER && houseHpPer < 100;
