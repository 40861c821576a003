import type { CampId } from '../../base/ids';

/** The player's camp stands below and looks up, the other one above. */
export const PLAYER = 1 as CampId;
export const ENEMY = 2 as CampId;
export const CAMPS: readonly CampId[] = [PLAYER, ENEMY];
export const otherCamp = (campId: CampId): CampId => (campId === PLAYER ? ENEMY : PLAYER);

/** Whether the player was beaten. Whoever leaves before the house is hurt was not. */
export const isPlayerDefeated = ({
  winCampId,
  houseHpPer,
}: {
  winCampId: number;
  houseHpPer: number;
}): boolean => winCampId !== PLAYER && houseHpPer < 100;
