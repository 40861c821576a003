// Unused so far: for effects that the fight's own scripts don't show.

import type { BattleModel } from '../../../../battle/core/scene/battleModel';
import { MovieClipEffect } from '../../../../projectCore/ui/movieClipEffect';
import { RoleAvatar } from '../roleAvatar';

/** An effect with layers, as figures have them. */
export class EffectAvatarBase extends RoleAvatar {}

/** Effects by name. `prefix` begins the names of their pictures; `center`: they lie around the effect's point. */
const CLIPS: Record<string, [sheet: string, prefix: string, center: boolean]> = {};
export const MovieClipEffectFactory = {
  getEffect: (name: string): MovieClipEffect | null =>
    Object.hasOwn(CLIPS, name) ? new MovieClipEffect(...CLIPS[name]) : null,
};

/** An animation on a role, which can be shown from outside the battle. */
export class BattleSpineEffect {
  private readonly _id: string;
  private _place: { targetRoleId: number; targetRoleLayer: string; fixedDir: boolean } | null = null;

  constructor(
    private readonly _model: BattleModel,
    private readonly _path: string,
    /** Called when a clip has ended that doesn't loop. */
    private readonly _onEnd: (effect: BattleSpineEffect) => void = () => {},
  ) {
    this._id = _model.getModel('roleModel').buildEffectEntityId();
  }
  /** `follow`: it is mirrored with the role. */
  bind(roleId: number, layer: string, follow: boolean): this {
    this._place = { targetRoleId: roleId, targetRoleLayer: layer, fixedDir: follow };
    return this;
  }
  /** `next` loops after the first clip. */
  play(clip: string, loop = false, next = ''): this {
    this.clear();
    if (!this._place) return this;
    this._model.dispatcher.fire('EE_afterBuffAdded', {
      ...this._place,
      entityId: this._id,
      avatarType: 'spn',
      avatarPath: this._path,
      aniName: clip,
      isLoop: loop,
      loopAniName: next,
      callback: () => this._onEnd(this),
    });
    return this;
  }
  clear(): void {
    this._model.dispatcher.fire('EE_afterBuffRemoved', this._id);
  }
}
