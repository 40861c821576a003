/** Equipment slots on both sides of a role: 1, 3 and 5 on the left, 2, 4 and 6 on the right. */
export const EQUIPMENT_SLOTS = [
  { slot: 1, column: 'left', row: 0 },
  { slot: 2, column: 'right', row: 0 },
  { slot: 3, column: 'left', row: 1 },
  { slot: 4, column: 'right', row: 1 },
  { slot: 5, column: 'left', row: 2 },
  { slot: 6, column: 'right', row: 2 },
];
