/** What the server does for developers, by the number that asks for it. */
export const Cheat = {
  GIVE: 1,
  LEVEL: 2,
  BATTLE: 3,
  PLAIN_BATTLE: 4,
  LAST_BATTLE: 5,
  RANDOM_TEAM: 6,
} as const;
/** Second value of a battle's request. */
export const NO_SKILL = 'noSkill';
