export const files = { 'res/battle/1.json': { fileType: 'timelineConfig', data: [1] } };
/** Reports a mistake if the test demands it. */
export const check = (
  fail: (message: string, source: { fileName: string; lineNumber: number }) => void,
): void => {
  if (process.env.HAS_BROKEN_CONTENT) fail('broken skill', { fileName: 'skills.ts', lineNumber: 3 });
};
