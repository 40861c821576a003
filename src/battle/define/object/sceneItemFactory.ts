import type { AvatarProxy } from '../avatar/avatarProxy';
import type { RoleInfoRecord } from '../info/roleRecord';
import type { SceneAvatarViewInfo } from '../info/sceneAvatarViewInfo';
import { type BulletRecord, SceneBulletInfo } from '../info/sceneBulletInfo';
import { SceneHeroInfo } from '../info/sceneHeroInfo';
import { SceneObjectType } from '../info/sceneObjectInfo';
import { SceneRoleInfo } from '../info/sceneRoleInfo';
import { SceneSnareInfo, type SnareRecord } from '../info/sceneSnareInfo';
import { BattleSceneRole } from './battleSceneRole';
import { BattleSceneAvatarView, BattleSceneBullet, BattleSceneSnare } from './sceneObjects';

export const SceneItemFactory = {
  buildSceneRole: (proxy: AvatarProxy | null, info: SceneRoleInfo): BattleSceneRole =>
    new BattleSceneRole().setupInfo(info).setupAvatar(proxy),
  buildSceneBullet: (proxy: AvatarProxy | null, info: SceneBulletInfo): BattleSceneBullet =>
    new BattleSceneBullet().setupInfo(info).setupAvatar(proxy),
  buildSceneSnare: (proxy: AvatarProxy | null, info: SceneSnareInfo): BattleSceneSnare =>
    new BattleSceneSnare().setupInfo(info).setupAvatar(proxy),
  buildSceneAvatarView: (proxy: AvatarProxy | null, info: SceneAvatarViewInfo): BattleSceneAvatarView =>
    new BattleSceneAvatarView().setupInfo(info).setupAvatar(proxy),
};

/** Creates the states of objects from records. */
export const SceneItemDataFactory = {
  buildRoleInfo(record: RoleInfoRecord, InfoClass: new () => SceneRoleInfo = SceneRoleInfo): SceneRoleInfo {
    const info = new InfoClass();
    info.parse(record);
    info.initRoleInfo();
    return info;
  },
  buildHeroInfo(record: RoleInfoRecord, InfoClass: new () => SceneHeroInfo = SceneHeroInfo): SceneHeroInfo {
    const info = new InfoClass();
    info.parse(record);
    return info;
  },
  buildBulletInfo(record: BulletRecord): SceneBulletInfo {
    const info = new SceneBulletInfo();
    info.parse(record);
    return info;
  },
  buildSnareInfo(record: SnareRecord): SceneSnareInfo {
    const info = new SceneSnareInfo();
    info.parse(record);
    return info;
  },

  // All below is unused so far, meant for callers that don't know the type of a record.
  /** Creates the info by the type in the record. Returns null for all types except roles. */
  buildSceneInfo: (record: RoleInfoRecord): SceneRoleInfo | null =>
    record.defineData.defineType === SceneObjectType.role ? SceneItemDataFactory.buildRoleInfo(record) : null,
};
