// Events on the dispatcher of a battle. Scripts listen to them by these names.

function names<K extends string, P extends string>(
  prefix: P,
  ...keys: K[]
): { readonly [N in K]: `${P}_${N}` } {
  return Object.fromEntries(keys.map((key) => [key, `${prefix}_${key}`])) as { [N in K]: `${P}_${N}` };
}

/** Roles. */
export const RE = names(
  'RE',
  'addRoleByInfo',
  'addShield',
  'changeManualCtrl',
  'heal',
  'roleAdded',
  'roleBeforeDead',
  'roleBeginFallDown',
  'roleBuffStateChange',
  'roleDamage',
  'roleDead',
  'roleDisposed',
  'roleDying',
  'roleHpMpChange',
  'rolePrevDispose',
  'rolePropChange',
  'roleRemoved',
  'roleRemoving',
  'roleRevived',
  'sharedObjUpdated',
  'shieldAttacked',
);
export const RME = names('RME', 'bossAdded');
/** Blows and heals: the first seven and the last three ask for one, the others tell how it goes. */
export const RDE = names(
  'RDE',
  'skillDirectDamage',
  'skillDirectHeal',
  'bulletDirectDamage',
  'bulletDirectHeal',
  'snareDirectDamage',
  'snareDirectHeal',
  'geneCauseHeal',
  'onStartCalcRoleDamage',
  'damageMiss',
  'beforeCalcRoleDamage',
  'beforeRoleDamage',
  'beforeDeathblow',
  'hpChange',
  'buffCauseDamage',
  'buffCauseHeal',
  'buffKill',
);
/** Skills. */
export const SE = names(
  'SE',
  'addRoleExtraSkill',
  'changeRoleAtkSkill',
  'resetRoleSkillTriggerEnv',
  'roleSkillBreak',
  'roleSkillBroken',
  'roleSkillFinish',
  'roleSkillSoundPlayStop',
  'roleUseSkill',
  'roleUseSpecSkillEffect',
);
/** Buffs. */
export const BE = names(
  'BE',
  'addBuffToRole',
  'afterBuffAdded',
  'afterBuffRemoved',
  'buffAdded',
  'buffRemoved',
  'burstRoleTagBuff',
  'dispelRoleBuff',
  'onBuffAdd',
  'onBuffRemove',
  'onBurstRoleTagBuff',
  'removeBuffFromRole',
  'roleSpecBuffChanged',
);
/** Bullets, snares, and both once they are on the field. */
export const BBE = names('BBE', 'addBulletByInfo');
export const BSE = names('BSE', 'addSnareByInfo');
export const IE = names('IE', 'itemAdded', 'itemDisposed', 'itemPrevDispose', 'itemRemoved', 'itemRemoving');
/** Moves that are forced on a role. */
export const BRLE = names('BRLE', 'roleMove', 'strikeFlyRole');
export const BRE = names('BRE', 'notifyBattleEnd', 'battleEnd', 'battleRestart', 'switchBackground');
/** What the screen should show. */
export const EE = names('EE', 'afterBuffAdded');
export const UE = names(
  'UE',
  'addSceneEffect',
  'enterBackground',
  'hideUI',
  'removeSceneEffect',
  'shakeSceneEffect',
  'timelineAddAvatar',
  'timelineAvatarDispose',
  'timelineAvatarFollow',
  'timelineAvatarTweenAnim',
  'timelineSceneAvatarViewAdd',
);
export const BattleHeroEvent = names('BattleHeroEvent', 'awake_hero', 'hero_level_up');

/** For scripts: the last monster has fallen, a card was picked. */
export const BG = names('BG', 'gamePlayOver', 'rogue');

type TextsOf<T> = T extends unknown ? T[keyof T] : never;
/** What scripts may listen to. */
export type ScriptEvent = TextsOf<
  | typeof RE
  | typeof RDE
  | typeof SE
  | typeof BE
  | typeof IE
  | typeof BRLE
  | typeof BattleHeroEvent
  | typeof BG
>;
