export const AnimState = { born: 0, idle: 1, walk: 2, run: 3, hit: 4, die: 5, win: 6 } as const;

/** Animations by `AnimState`. */
const STATE_ANIMS: readonly [name: string, loop: boolean][] = [
  ['in', false],
  ['idle', true],
  ['walk', true],
  ['run', true],
  ['hit', false],
  ['die', false],
  ['win', true],
];

export const RoleStateHelper = {
  state2AnimName: (state: number): string => STATE_ANIMS[state][0],
  state2AnimLoop: (state: number): boolean => STATE_ANIMS[state][1],
};
