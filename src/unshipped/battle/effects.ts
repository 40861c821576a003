// For effects that skill scripts don't show.

import type { BattleModel } from '../../battle/core/scene/battleModel';
import { RoleAvatar } from '../../game/avatar/roleAvatar';
import { MovieClipEffect } from '../ui/movieClipEffect';

/** Effect with the same layers as a role. */
export class EffectAvatarBase extends RoleAvatar {}

interface EffectFrames {
  sheet: string;
  /** Start of the frames' names. */
  prefix: string;
  /** Whether the effect's position is the centre of the frames, not their corner. */
  isCentered: boolean;
}
/** By name of the effect. There are none so far. */
const framesByEffect = new Map<string, EffectFrames>();
export const MovieClipEffectFactory = {
  getEffect(name: string): MovieClipEffect | null {
    const frames = framesByEffect.get(name);
    return frames ? new MovieClipEffect(frames.sheet, frames.prefix, frames.isCentered) : null;
  },
};

/** Plays an animation on a role, for code that isn't a plugin of the battle. */
export class BattleSpineEffect {
  private readonly _id: string;
  private _target: { targetRoleId: number; targetRoleLayer: string; fixedDir: boolean } | null = null;

  constructor(
    private readonly _model: BattleModel,
    private readonly _path: string,
    /** Called at the end of a clip that doesn't loop. */
    private readonly _onEnd: (effect: BattleSpineEffect) => void = () => {},
  ) {
    this._id = _model.getModel('roleModel').buildEffectEntityId();
  }
  /** `isMirrored`: mirrors the animation together with the role. */
  bind(roleId: number, layer: string, isMirrored: boolean): this {
    this._target = { targetRoleId: roleId, targetRoleLayer: layer, fixedDir: isMirrored };
    return this;
  }
  /** `loopClip` is repeated after the first clip has ended. */
  play(clip: string, loop = false, loopClip = ''): this {
    this.clear();
    if (!this._target) return this;
    // Despite its name, the event plays any animation on a role, with or without a buff.
    this._model.dispatcher.fire('EE_afterBuffAdded', {
      ...this._target,
      entityId: this._id,
      avatarType: 'spn',
      avatarPath: this._path,
      aniName: clip,
      isLoop: loop,
      loopAniName: loopClip,
      callback: () => this._onEnd(this),
    });
    return this;
  }
  clear(): void {
    this._model.dispatcher.fire('EE_afterBuffRemoved', this._id);
  }
}
