import { type ItemName, itemUrl } from './itemUrl';

type Id = number | string;
type IdOrNone = Id | null | undefined;

const IMG = 'res/img';
const MATERIAL = `${IMG}/material`;

/** Creates a function that returns the path of an image by its ID. */
const createPathFunction =
  (prefix: string) =>
  (id: Id, ext = 'png'): string =>
    `${prefix}${id}.${ext}`;
/** Like `createPathFunction`, but the ID defaults to 0. */
const createPathFunctionWithDefault = (prefix: string) => {
  const path = createPathFunction(prefix);
  return (id: IdOrNone, ext?: string): string => path(id || 0, ext);
};
/** Creates a function that returns the URL of an image in a package. It has no file extension. */
const createItemUrlFunction =
  (getName: (id: number) => ItemName) =>
  (id: Id, _ext?: string): string =>
    itemUrl(getName(id as number));

const AVATAR_SUFFIXES: Record<string, string> = { spn: '.json', mc: '_mc.json' };

/**
 * Paths of all files that are loaded by name: images, animations, fonts and items of packages. Screens get their paths
 * from here.
 */
export const ImagePathUtils = {
  materialDir: `${MATERIAL}/`,

  getBattleFontPath: (): string => 'res/battle/font/battlefont.json',
  /** Large images that belong to a package, but are separate files. */
  getFGuiBg: (pkg: string, name: Id, ext = 'png'): string => `res/fguibg/${pkg}/${name}.${ext}`,

  getHeadPath: createPathFunction(`${MATERIAL}/head/middle/`),
  getHeadFramePath: createPathFunction(`${MATERIAL}/headframe/middle/`),
  getMiddleHeroHeadPath: createPathFunctionWithDefault(`${MATERIAL}/hero/`),
  getSmallHeroHeadPath: createPathFunction(`${MATERIAL}/hero/small/`),
  getMiddleSkillItemPath: createPathFunctionWithDefault(`${MATERIAL}/fightskill/`),
  getMiddleSkillPath: createPathFunctionWithDefault(`${IMG}/fightskill/`),
  getEquipIconPath: createPathFunction(`${MATERIAL}/equip/middle/`),
  getGemIconPath: createPathFunction(`${MATERIAL}/gem/middle/`),
  getHeroNameImg: createPathFunction(`${MATERIAL}/heroname/`),
  getHeroBoxQualityImg: createPathFunction(`${MATERIAL}/heroframe/item_`),
  getHeroBoxMaskImg: (): string => `${MATERIAL}/heroframe/item_mask.png`,
  getItemBoxQualityImg: createPathFunction(`${MATERIAL}/itemframe/item_`),

  getModuleIconPath: createPathFunction(`${IMG}/module/`),
  getUIImgPath: (folder: string, name: Id, ext = 'png'): string => `${IMG}/${folder}/${name}.${ext}`,
  getCastleImg: createPathFunction(`${IMG}/castle/`),
  getActBanner: createPathFunction(`${IMG}/gift/banner`),
  getPushGiftImgPath: createPathFunction(`${IMG}/gift/`),
  getChapterBannerImg: createPathFunction(`${IMG}/chapterreward/bg_`),
  getCampaignBg: createPathFunction(`${IMG}/campaign/act_`),
  getAdventureIcon: createPathFunction(`${IMG}/adventure/`),
  getAdventureIcon2: (name: Id, state: Id): string => `${IMG}/adventure/${name}_${state}.png`,
  getSkillImg: createPathFunction(`${IMG}/skill/`),
  getBartenderImg: createPathFunction(`${IMG}/barguest/`),
  getBartenderNameImg: createPathFunction(`${IMG}/barguest/`),
  getBartenderQualityImg: createPathFunction(`${IMG}/bartender/`),
  getFashionItem: createPathFunction(`${IMG}/fashion/fashionshow/`),
  getFashionName: createPathFunction(`${IMG}/fashion/fashionname/`),
  getFashionSName: createPathFunction(`${IMG}/fashion/fashionname/s_`),
  getFunIcon: createPathFunction(`${IMG}/funicon/`),
  getEquipPropertyImg: createPathFunction(`${IMG}/equip/`),
  getEmojiImg: createPathFunction(`${IMG}/emotion/`),

  getBattleBg: (id: Id): string => `${IMG}/battlebg/bg${id}.jpg`,
  /** Enemy house in the style of this land. */
  getEnemyHouse: (land: Id): string => `res/battle/role/enemyhouse/enemyhouse${land}.json`,
  getEnemyHouseImg: (land: Id): string => `res/battle/avatar/castle${land}-0.webp`,
  getBattleCard: (name: Id, quality: Id): string => `res/battle/card/${name}${quality}.png`,
  getBattleRogueIcon: createPathFunction('res/battle/rougeimg/'),

  /** `kind`: "spn" for skeletons, "mc" for frame animations, anything else for still images. */
  getAvatarPath: (kind: string, name: Id): string =>
    `res/battle/role/${name}/${name}${AVATAR_SUFFIXES[kind] ?? '.png'}`,
  getUiSpinePath2: (folder: string, name: Id, ext = 'json'): string => `res/ui/${folder}/${name}.${ext}`,
  getAniMcPath: (folder: string, file = `${folder}_mc`, ext = 'json'): string =>
    `res/ani/mc/${folder}/${file}.${ext}`,
  getAniSpinePath: (folder: string, file = folder, ext = 'json'): string =>
    `res/ani/spine/${folder}/${file}.${ext}`,

  getItemQuality: createItemUrlFunction((id) => `Common/quality_${id}`),
  getBannerImg: createItemUrlFunction((id) => `Common/banner_${id}`),
  getBannercImg: createItemUrlFunction((id) => `Common/bannerc_${id}`),
  getBanneracImg: createItemUrlFunction((id) => `BattleUI/bannerac_${id}`),
  getHeroQualityIcon: createItemUrlFunction((id) => `Common/heroQuality_${id}`),
  getHeroQualityBg: createItemUrlFunction((id) => `Common/qualityBg_${id}`),
  getJobImg: createItemUrlFunction((id) => `Common/job_${id}`),
  getJobsImg: createItemUrlFunction((id) => `Common/job_s_${id}`),
  getTipsQualityBg: createItemUrlFunction((id) => `Common/tipBgQuality_${id}`),

  // All below is unused so far, meant for screens that need one of these files.
  resImgDir: IMG,
  getGameTTFPath: (): string => 'res/font/mkwtyt.ttf',
  getRolePhotoPath: createPathFunction(`${MATERIAL}/role/middle/`),
  getFashionIcon: createPathFunction(`${MATERIAL}/equip/`),
  getSoldierPic: (folder: string, id: Id, ext = 'png'): string =>
    `${MATERIAL}/${folder}/soldier_show_${id}.${ext}`,
  getModuleRes: (folder: string, name: Id): string => `${IMG}/${folder}/${name}.png`,
  getCardQualityImg: createPathFunction(`${IMG}/lottery/card_`),
  getHeroCardImg: createPathFunction(`${IMG}/card/card`),
  getFirstPayImg: createPathFunction(`${IMG}/firstPay/firstPay_`),
  getFashionPirce: createPathFunction(`${IMG}/fashion/fashionspirce/`),
  getLotteryQualityImg: (a: Id, b: Id): string => `${IMG}/lotteryquality/q${a}_${b}.png`,
  getTimelinePath: (role: string, file: Id): string => `res/battle/role/${role}/${file}.json`,
  getUiSpinePath: (folder: string, name: Id, ext = 'json'): string =>
    `res/ui/${folder}/${name}/${name}.${ext}`,
  getAtlasPath: (name: string): string => `resource/assets/${name}/${name}.json`,
  getChapterIcon: createPathFunction(`${IMG}/chapter/chapter_`),
};
