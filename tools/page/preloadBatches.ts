// Files that every start needs, in the order in which the page requests them.

export interface PreloadBatch {
  /**
   * Built scripts, loaded with all their imports. Only list scripts that every start needs: if one is lost, the page
   * doesn't reload until all of them are available.
   */
  scripts?: string[];
  /**
   * Each text is a group of file patterns, separated by white space. Within a group, the largest files are requested
   * first.
   */
  files: string[];
  /** True if the title screen needs none of these files. */
  isAfterTitleScreen?: boolean;
  /**
   * True if only the lobby needs these files. New players see a battle first, so the first visit doesn't preload them.
   */
  isLobbyOnly?: boolean;
}

/** Each batch starts when the previous one has loaded, so that it doesn't delay files that are needed earlier. */
export const PRELOAD_BATCHES: PreloadBatch[] = [
  { files: ['resource/default.res.json res/login/uipkg.bin', 'versions.json'] },
  {
    files: [
      `res/font/first.json res/login/randnames.bin res/login/badwords.bin
      res/ui/skin/Login_* res/fguibg/login/BeiJing*`,
    ],
  },
  {
    isAfterTitleScreen: true,
    scripts: ['main'],
    files: [
      'res/config.data res/ui/fguipkg.bin res/proto.json res/battle/*.data',
      'res/font/Noto*-dialogue-7*',
    ],
  },
  // The lobby opens when these files have loaded. Its other images may arrive later.
  {
    isAfterTitleScreen: true,
    isLobbyOnly: true,
    files: [
      'res/ui/skin/Common_lobby* res/ui/skin/Lobby* res/ui/skin/Challenge*',
      // "[479]*" matches the font weights 400, 700 and 900.
      `res/fguibg/lobby/lobby_bg* res/fguibg/challenge/ZhuoZi*
      res/font/*-lobby-[479]* res/font/*-names-[47]*`,
      `res/img/funicon/800.* res/img/material/gold/small/* res/img/material/gold/middle/gem-stone.*
      res/img/material/basic/small/high-voltage.* res/img/material/head/middle/101.*
      res/img/material/headframe/middle/201.* res/img/material/itemframe/item_[15].*`,
    ],
  },
  // For battles and other screens.
  { isAfterTitleScreen: true, scripts: ['deferredModules'], files: ['res/ui/screens.bin'] },
];
