export const files = { 'res/battle/1.json': { fileType: 'timelineConfig', data: [1] } };
