// Paths of everything that is loaded by name: pictures, animations, fonts, items of packages. Screens never write a
// path themselves.

import { type ItemName, itemUrl } from './itemUrl';

type Id = number | string;
type IdOrNone = Id | null | undefined;

const IMG = 'res/img';
const MATERIAL = `${IMG}/material`;

/** Gives a function for the paths of pictures in a folder, by their id. */
const imagePathFrom =
  (start: string) =>
  (id: Id, ext = 'png'): string =>
    `${start}${id}.${ext}`;
/** The same, but without an id the path is that of picture 0. */
const imagePathOrDefault = (start: string) => {
  const path = imagePathFrom(start);
  return (id: IdOrNone, ext?: string): string => path(id || 0, ext);
};
/** The same for pictures in a screen's package, whose names have no ending. */
const item =
  (name: (id: number) => ItemName) =>
  (id: Id, _ext?: string): string =>
    itemUrl(name(id as number));

const AVATARS: Record<string, string> = { spn: '.json', mc: '_mc.json' };

export const ImagePathUtils = {
  materialDir: `${MATERIAL}/`,

  getBattleFontPath: (): string => 'res/battle/font/battlefont.json',
  /** Large pictures that belong to a package but lie beside it. */
  getFGuiBg: (pkg: string, name: Id, ext = 'png'): string => `res/fguibg/${pkg}/${name}.${ext}`,

  getHeadPath: imagePathFrom(`${MATERIAL}/head/middle/`),
  getHeadFramePath: imagePathFrom(`${MATERIAL}/headframe/middle/`),
  getMiddleHeroHeadPath: imagePathOrDefault(`${MATERIAL}/hero/`),
  getSmallHeroHeadPath: imagePathFrom(`${MATERIAL}/hero/small/`),
  getMiddleSkillItemPath: imagePathOrDefault(`${MATERIAL}/fightskill/`),
  getMiddleSkillPath: imagePathOrDefault(`${IMG}/fightskill/`),
  getEquipIconPath: imagePathFrom(`${MATERIAL}/equip/middle/`),
  getGemIconPath: imagePathFrom(`${MATERIAL}/gem/middle/`),
  getHeroNameImg: imagePathFrom(`${MATERIAL}/heroname/`),
  getHeroBoxQualityImg: imagePathFrom(`${MATERIAL}/heroframe/item_`),
  getHeroBoxMaskImg: (): string => `${MATERIAL}/heroframe/item_mask.png`,
  getItemBoxQualityImg: imagePathFrom(`${MATERIAL}/itemframe/item_`),

  getModuleIconPath: imagePathFrom(`${IMG}/module/`),
  getUIImgPath: (folder: string, name: Id, ext = 'png'): string => `${IMG}/${folder}/${name}.${ext}`,
  getCastleImg: imagePathFrom(`${IMG}/castle/`),
  getActBanner: imagePathFrom(`${IMG}/gift/banner`),
  getPushGiftImgPath: imagePathFrom(`${IMG}/gift/`),
  getChapterBannerImg: imagePathFrom(`${IMG}/chapterreward/bg_`),
  getCampaignBg: imagePathFrom(`${IMG}/campaign/act_`),
  getAdventureIcon: imagePathFrom(`${IMG}/adventure/`),
  getAdventureIcon2: (a: Id, b: Id): string => `${IMG}/adventure/${a}_${b}.png`,
  getSkillImg: imagePathFrom(`${IMG}/skill/`),
  getBartenderImg: imagePathFrom(`${IMG}/barguest/`),
  getBartenderNameImg: imagePathFrom(`${IMG}/barguest/`),
  getBartenderQualityImg: imagePathFrom(`${IMG}/bartender/`),
  getFashionItem: imagePathFrom(`${IMG}/fashion/fashionshow/`),
  getFashionName: imagePathFrom(`${IMG}/fashion/fashionname/`),
  getFashionSName: imagePathFrom(`${IMG}/fashion/fashionname/s_`),
  getFunIcon: imagePathFrom(`${IMG}/funicon/`),
  getEquipPropertyImg: imagePathFrom(`${IMG}/equip/`),
  getEmojiImg: imagePathFrom(`${IMG}/emotion/`),

  getBattleBg: (id: Id): string => `${IMG}/battlebg/bg${id}.jpg`,
  /** The enemy's castle as it looks in this land. */
  getEnemyHouse: (land: Id): string => `res/battle/role/enemyhouse/enemyhouse${land}.json`,
  getEnemyHouseImg: (land: Id): string => `res/battle/avatar/castle${land}-0.webp`,
  getBattleCard: (a: Id, b: Id): string => `res/battle/card/${a}${b}.png`,
  getBattleRogueIcon: imagePathFrom('res/battle/rougeimg/'),

  /** `kind` is "spn" for a figure with a skeleton, "mc" for a clip of frames, anything else for a still picture. */
  getAvatarPath: (kind: string, name: Id): string =>
    `res/battle/role/${name}/${name}${AVATARS[kind] ?? '.png'}`,
  getUiSpinePath2: (folder: string, name: Id, ext = 'json'): string => `res/ui/${folder}/${name}.${ext}`,
  getAniMcPath: (folder: string, file = `${folder}_mc`, ext = 'json'): string =>
    `res/ani/mc/${folder}/${file}.${ext}`,
  getAniSpinePath: (folder: string, file = folder, ext = 'json'): string =>
    `res/ani/spine/${folder}/${file}.${ext}`,

  getItemQuality: item((id) => `Common/quality_${id}`),
  getBannerImg: item((id) => `Common/banner_${id}`),
  getBannercImg: item((id) => `Common/bannerc_${id}`),
  getBanneracImg: item((id) => `BattleUI/bannerac_${id}`),
  getHeroQualityIcon: item((id) => `Common/heroQuality_${id}`),
  getHeroQualityBg: item((id) => `Common/qualityBg_${id}`),
  getJobImg: item((id) => `Common/job_${id}`),
  getJobsImg: item((id) => `Common/job_s_${id}`),
  getTipsQualityBg: item((id) => `Common/tipBgQuality_${id}`),

  // Unused so far: for screens that need one of these files.
  resImgDir: IMG,
  getGameTTFPath: (): string => 'res/font/mkwtyt.ttf',
  getRolePhotoPath: imagePathFrom(`${MATERIAL}/role/middle/`),
  getFashionIcon: imagePathFrom(`${MATERIAL}/equip/`),
  getSoldierPic: (folder: string, id: Id, ext = 'png'): string =>
    `${MATERIAL}/${folder}/soldier_show_${id}.${ext}`,
  getModuleRes: (folder: string, name: Id): string => `${IMG}/${folder}/${name}.png`,
  getCardQualityImg: imagePathFrom(`${IMG}/lottery/card_`),
  getHeroCardImg: imagePathFrom(`${IMG}/card/card`),
  getFirstPayImg: imagePathFrom(`${IMG}/firstPay/firstPay_`),
  getFashionPirce: imagePathFrom(`${IMG}/fashion/fashionspirce/`),
  getLotteryQualityImg: (a: Id, b: Id): string => `${IMG}/lotteryquality/q${a}_${b}.png`,
  getTimelinePath: (role: string, file: Id): string => `res/battle/role/${role}/${file}.json`,
  getUiSpinePath: (folder: string, name: Id, ext = 'json'): string =>
    `res/ui/${folder}/${name}/${name}.${ext}`,
  getAtlasPath: (name: string): string => `resource/assets/${name}/${name}.json`,
  getChapterIcon: imagePathFrom(`${IMG}/chapter/chapter_`),
};
