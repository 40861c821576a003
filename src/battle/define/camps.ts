import type { CampId } from '../../base/ids';

/** The player's camp is at the bottom of the field and faces up. The enemy's is at the top. */
export const PLAYER_CAMP = 1 as CampId;
export const ENEMY_CAMP = 2 as CampId;
export const CAMPS: readonly CampId[] = [PLAYER_CAMP, ENEMY_CAMP];
export const otherCamp = (campId: CampId): CampId => (campId === PLAYER_CAMP ? ENEMY_CAMP : PLAYER_CAMP);

/** Returns true if the player was defeated. Leaving before the house was damaged is no defeat. */
export const isPlayerDefeated = ({
  winCampId,
  houseHpPer,
}: {
  winCampId: number;
  houseHpPer: number;
}): boolean => winCampId !== PLAYER_CAMP && houseHpPer < 100;
