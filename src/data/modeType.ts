export const ModeType = {
  chapter: 1,
  chapterReplay: 2,
  chapterVerify: 3,
  tower: 10,
  towerReplay: 11,
  towerVerify: 12,
  preview: 10003,
} as const;
