import { type ItemName, itemUrl } from './itemUrl';

type Id = number | string;
type IdOrNone = Id | null | undefined;

const IMAGE_FOLDER = 'res/img';
const MATERIAL_FOLDER = `${IMAGE_FOLDER}/material`;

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
  materialDir: `${MATERIAL_FOLDER}/`,

  getBattleFontPath: (): string => 'res/battle/font/battlefont.json',
  /** Large images that belong to a package, but are separate files. */
  getFGuiBg: (pkg: string, name: Id, ext = 'png'): string => `res/fguibg/${pkg}/${name}.${ext}`,

  getHeadPath: createPathFunction(`${MATERIAL_FOLDER}/head/middle/`),
  getHeadFramePath: createPathFunction(`${MATERIAL_FOLDER}/headframe/middle/`),
  getMiddleHeroHeadPath: createPathFunctionWithDefault(`${MATERIAL_FOLDER}/hero/`),
  getSmallHeroHeadPath: createPathFunction(`${MATERIAL_FOLDER}/hero/small/`),
  getMiddleSkillItemPath: createPathFunctionWithDefault(`${MATERIAL_FOLDER}/fightskill/`),
  getMiddleSkillPath: createPathFunctionWithDefault(`${IMAGE_FOLDER}/fightskill/`),
  getEquipIconPath: createPathFunction(`${MATERIAL_FOLDER}/equip/middle/`),
  getGemIconPath: createPathFunction(`${MATERIAL_FOLDER}/gem/middle/`),
  getHeroNameImg: createPathFunction(`${MATERIAL_FOLDER}/heroname/`),
  getHeroBoxQualityImg: createPathFunction(`${MATERIAL_FOLDER}/heroframe/item_`),
  getHeroBoxMaskImg: (): string => `${MATERIAL_FOLDER}/heroframe/item_mask.png`,
  getItemBoxQualityImg: createPathFunction(`${MATERIAL_FOLDER}/itemframe/item_`),

  getModuleIconPath: createPathFunction(`${IMAGE_FOLDER}/module/`),
  getUIImgPath: (folder: string, name: Id, ext = 'png'): string => `${IMAGE_FOLDER}/${folder}/${name}.${ext}`,
  getCastleImg: createPathFunction(`${IMAGE_FOLDER}/castle/`),
  getActBanner: createPathFunction(`${IMAGE_FOLDER}/gift/banner`),
  getPushGiftImgPath: createPathFunction(`${IMAGE_FOLDER}/gift/`),
  getChapterBannerImg: createPathFunction(`${IMAGE_FOLDER}/chapterreward/bg_`),
  getCampaignBg: createPathFunction(`${IMAGE_FOLDER}/campaign/act_`),
  getAdventureIcon: createPathFunction(`${IMAGE_FOLDER}/adventure/`),
  getAdventureIcon2: (name: Id, state: Id): string => `${IMAGE_FOLDER}/adventure/${name}_${state}.png`,
  getSkillImg: createPathFunction(`${IMAGE_FOLDER}/skill/`),
  // The names of guests are images next to their portraits.
  getBartenderImg: createPathFunction(`${IMAGE_FOLDER}/barguest/`),
  getBartenderNameImg: createPathFunction(`${IMAGE_FOLDER}/barguest/`),
  getBartenderQualityImg: createPathFunction(`${IMAGE_FOLDER}/bartender/`),
  getFashionItem: createPathFunction(`${IMAGE_FOLDER}/fashion/fashionshow/`),
  getFashionName: createPathFunction(`${IMAGE_FOLDER}/fashion/fashionname/`),
  /** Small image of a costume's name. */
  getFashionSName: createPathFunction(`${IMAGE_FOLDER}/fashion/fashionname/s_`),
  /** Icon of a feature ("function"). */
  getFunIcon: createPathFunction(`${IMAGE_FOLDER}/funicon/`),
  getEquipPropertyImg: createPathFunction(`${IMAGE_FOLDER}/equip/`),
  getEmojiImg: createPathFunction(`${IMAGE_FOLDER}/emotion/`),

  getBattleBg: (id: Id): string => `${IMAGE_FOLDER}/battlebg/bg${id}.jpg`,
  /** Enemy house in the style of this biome. */
  getEnemyHouse: (biome: Id): string => `res/battle/role/enemyhouse/enemyhouse${biome}.json`,
  getEnemyHouseImg: (biome: Id): string => `res/battle/avatar/castle${biome}-0.webp`,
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
  /** Small pennant behind the icon of a career, in the colour of the hero's quality. */
  getBannercImg: createItemUrlFunction((id) => `Common/bannerc_${id}`),
  getBanneracImg: createItemUrlFunction((id) => `BattleUI/bannerac_${id}`),
  getHeroQualityIcon: createItemUrlFunction((id) => `Common/heroQuality_${id}`),
  getHeroQualityBg: createItemUrlFunction((id) => `Common/qualityBg_${id}`),
  getJobImg: createItemUrlFunction((id) => `Common/job_${id}`),
  getJobsImg: createItemUrlFunction((id) => `Common/job_s_${id}`),
  getTipsQualityBg: createItemUrlFunction((id) => `Common/tipBgQuality_${id}`),

  // All below is unused so far, meant for screens that need one of these files.
  resImgDir: IMAGE_FOLDER,
  getGameTTFPath: (): string => 'res/font/mkwtyt.ttf',
  getRolePhotoPath: createPathFunction(`${MATERIAL_FOLDER}/role/middle/`),
  getFashionIcon: createPathFunction(`${MATERIAL_FOLDER}/equip/`),
  getSoldierPic: (folder: string, id: Id, ext = 'png'): string =>
    `${MATERIAL_FOLDER}/${folder}/soldier_show_${id}.${ext}`,
  getModuleRes: (folder: string, name: Id): string => `${IMAGE_FOLDER}/${folder}/${name}.png`,
  getCardQualityImg: createPathFunction(`${IMAGE_FOLDER}/lottery/card_`),
  getHeroCardImg: createPathFunction(`${IMAGE_FOLDER}/card/card`),
  getFirstPayImg: createPathFunction(`${IMAGE_FOLDER}/firstPay/firstPay_`),
  getFashionPirce: createPathFunction(`${IMAGE_FOLDER}/fashion/fashionspirce/`),
  getLotteryQualityImg: (a: Id, b: Id): string => `${IMAGE_FOLDER}/lotteryquality/q${a}_${b}.png`,
  getTimelinePath: (role: string, file: Id): string => `res/battle/role/${role}/${file}.json`,
  getUiSpinePath: (folder: string, name: Id, ext = 'json'): string =>
    `res/ui/${folder}/${name}/${name}.${ext}`,
  getAtlasPath: (name: string): string => `resource/assets/${name}/${name}.json`,
  getChapterIcon: createPathFunction(`${IMAGE_FOLDER}/chapter/chapter_`),
};
