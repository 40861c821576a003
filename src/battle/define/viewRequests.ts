// What the rules ask the screen to show. Battles without pictures ask nobody.

import type { Avatar, AvatarContainer } from './avatar/avatarProxy';
import type { SceneRoleSkillInfo } from './info/sceneRoleSkillInfo';
import type { BattleSceneRole } from './object/battleSceneRole';

export interface FollowLink {
  avatarContainer: AvatarContainer;
  itemContainer: AvatarContainer | null;
  followContainer?: AvatarContainer;
  followRoleId?: number;
  followDir?: boolean;
  fixedDir?: boolean;
}

export interface BattleEffectView {
  entityId: string;
  avatar: Avatar;
}
export interface EffectData {
  entityId: string;
  avatarType: string;
  avatarPath: string;
  targetRoleId: number;
  targetRoleLayer: string;
  fixedDir?: boolean;
  scale?: number;
  aniName: string;
  isLoop?: boolean;
  loopAniName?: string;
  autoDel?: boolean;
  callback?: (view: BattleEffectView) => void;
  caller?: unknown;
}

/** A picture that stands on the field by itself. */
export interface SceneEffect {
  avatar: Avatar;
  sceneLayer: string;
  x: number;
  y: number;
}

export interface TweenRequest {
  avatar?: Avatar;
  container: AvatarContainer | null;
  /** A number of the container. */
  propName: keyof AvatarContainer;
  /** ms */
  fadeTime: number;
  initValue: number;
  finalValue: number;
}

/** The one type of shaking that leaves buttons and cards alone. Any other, or none, shakes the whole view. */
export const FIELD_SHAKE_TYPE = 100;

/** Movements of fighters that have a sound of that name. */
export const audibleMovements = ['slash', 'thrust', 'shoot', 'charge', 'cast'];

export interface SkillSound {
  sourceRole: BattleSceneRole | null;
  skillInfo: SceneRoleSkillInfo | null;
  soundPath: string;
  isStop: boolean;
}
