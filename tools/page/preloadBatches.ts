// What every start needs, in the order in which the page asks for it.

interface PreloadBatch {
  /** Names of built scripts; all that they import comes with them. */
  scripts?: string[];
  /** Patterns of files, in groups: those of a group come by size, the largest first. */
  files: string[];
  /** Nothing of it is on the title. */
  isLate?: boolean;
  /** Only the lobby shows it: new players, who see a battle first, get it later. */
  isOfLobby?: boolean;
}

/** A turn begins when all of the one before has come, so that nothing takes the way from what is needed before it. */
export const PRELOAD_BATCHES: PreloadBatch[] = [
  { files: ['resource/default.res.json res/login/uipkg.bin', 'versions.json'] },
  {
    files: [
      `res/font/first.json res/login/randnames.bin res/login/badwords.bin
      res/ui/skin/Login_* res/fguibg/login/BeiJing*`,
    ],
  },
  {
    isLate: true,
    scripts: ['main', 'lib'],
    files: ['res/config.data res/ui/fguipkg.bin res/proto.json res/battle/*.data', 'res/font/Noto*-talk-7*'],
  },
  // The lobby opens with its pages; what lies on them may come a moment later.
  {
    isLate: true,
    isOfLobby: true,
    files: [
      'res/ui/skin/Common_lobby* res/ui/skin/Lobby* res/ui/skin/Challenge*',
      `res/fguibg/lobby/lobby_bg* res/fguibg/challenge/ZhuoZi*
      res/font/*-lobby-[479]* res/font/*-names-[47]*`,
      `res/img/funicon/800.* res/img/material/gold/small/* res/img/material/gold/middle/gem-stone.*
      res/img/material/basic/small/high-voltage.* res/img/material/head/middle/101.*
      res/img/material/headframe/middle/201.* res/img/material/itemframe/item_[15].*`,
    ],
  },
  // Battles and other screens.
  { isLate: true, scripts: ['deferredParts'], files: ['res/ui/screens.bin'] },
];
