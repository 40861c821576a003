export const randomNames = [
  ['big', 'small'],
  ['cat', 'dog'],
];
export const badWords = ['bad', 'worse'];
export const documents = { c0: 'agreement', c1: 'privacy' };
