// Requests of the rules to the view. Headless battles don't need them.

import type { AnimatedProp, Avatar, AvatarContainer } from './avatar/avatarProxy';
import type { SceneRoleSkillInfo } from './info/sceneRoleSkillInfo';
import type { BattleSceneRole } from './object/battleSceneRole';

/** Request to flip an effect horizontally whenever the object that shows it is flipped. */
export interface FollowRequest {
  /** The effect. */
  avatarContainer: AvatarContainer;
  /** View of the object that shows the effect. */
  itemContainer: AvatarContainer | null;
  /** View of the object that causes the effect, if that is another one. */
  followContainer?: AvatarContainer;
  /** Role that causes the effect. At the start, the effect is rotated towards the target of this role. */
  followRoleId?: number;
  /** Rotates the effect in each frame to the direction of the role `followRoleId`. */
  followDir?: boolean;
  /** Unused so far: the effect is always flipped. */
  fixedDir?: boolean;
}

export interface BattleEffectView {
  entityId: string;
  avatar: Avatar;
}
export interface RoleEffect {
  entityId: string;
  avatarType: string;
  avatarPath: string;
  targetRoleId: number;
  /** Layer of the role's avatar that contains the effect. */
  targetRoleLayer: string;
  /** Despite its name, flips the effect horizontally together with the role. */
  fixedDir?: boolean;
  scale?: number;
  aniName: string;
  isLoop?: boolean;
  /** Animation that is repeated after `aniName` has ended. */
  loopAniName?: string;
  /** Removes the effect when its animation has ended. */
  autoDel?: boolean;
  callback?: (view: BattleEffectView) => void;
  caller?: unknown;
}

/** An effect at a position on the field, which isn't attached to a role. */
export interface SceneEffect {
  avatar: Avatar;
  sceneLayer: string;
  x: number;
  y: number;
}

export interface TweenRequest {
  avatar?: Avatar;
  container: AvatarContainer | null;
  propName: AnimatedProp;
  /** Duration in ms. */
  fadeTime: number;
  initValue: number;
  finalValue: number;
}

/** The only shake type that excludes buttons and cards. All others shake the whole view. */
export const FIELD_SHAKE_TYPE = 100;

/** Animations of roles that play the sound with the same name. */
export const animationsWithSound = ['slash', 'thrust', 'shoot', 'charge', 'cast'];

export interface SkillSound {
  sourceRole: BattleSceneRole | null;
  skillInfo: SceneRoleSkillInfo | null;
  soundPath: string;
  /** Stops the sound instead of playing it. */
  isStop: boolean;
}
