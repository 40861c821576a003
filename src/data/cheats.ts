/** Cheats for developers, by their ID in the request. */
export const Cheat = {
  GIVE: 1,
  LEVEL: 2,
  BATTLE: 3,
  PLAIN_BATTLE: 4,
  LAST_BATTLE: 5,
  RANDOM_TEAM: 6,
} as const;
/** Second parameter of a battle cheat: disables skills. */
export const NO_SKILL = 'noSkill';
