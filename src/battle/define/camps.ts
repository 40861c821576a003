import type { CampId } from '../../base/ids';

/** The player's camp is at the bottom of the field and faces up. The enemy's is at the top. */
export const PLAYER = 1 as CampId;
export const ENEMY = 2 as CampId;
export const CAMPS: readonly CampId[] = [PLAYER, ENEMY];
export const otherCamp = (campId: CampId): CampId => (campId === PLAYER ? ENEMY : PLAYER);

/** Returns true if the player was defeated. Leaving before the house was damaged is no defeat. */
export const isPlayerDefeated = ({
  winCampId,
  houseHpPer,
}: {
  winCampId: number;
  houseHpPer: number;
}): boolean => winCampId !== PLAYER && houseHpPer < 100;
