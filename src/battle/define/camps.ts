/** The player's camp stands below and looks up, the other one above. */
export const PLAYER = 1;
export const ENEMY = 2;
