export const AnimState = { born: 0, idle: 1, walk: 2, run: 3, hit: 4, die: 5, win: 6 } as const;

const STATE_ANIMS: Readonly<Record<number, { name: string; loop: boolean }>> = {
  [AnimState.born]: { name: 'in', loop: false },
  [AnimState.idle]: { name: 'idle', loop: true },
  [AnimState.walk]: { name: 'walk', loop: true },
  [AnimState.run]: { name: 'run', loop: true },
  [AnimState.hit]: { name: 'hit', loop: false },
  [AnimState.die]: { name: 'die', loop: false },
  [AnimState.win]: { name: 'win', loop: true },
};

export const RoleStateHelper = {
  state2AnimName: (state: number): string => STATE_ANIMS[state].name,
  state2AnimLoop: (state: number): boolean => STATE_ANIMS[state].loop,
};
