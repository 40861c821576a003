import { AppEventDispatcher } from '../../../base/events';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import { type AvatarProxy, tryUpdateView } from '../avatar/avatarProxy';
import type { SceneAvatarViewInfo } from '../info/sceneAvatarViewInfo';
import type { SceneBulletInfo } from '../info/sceneBulletInfo';
import type { SceneObjectInfo } from '../info/sceneObjectInfo';
import type { SceneSnareInfo } from '../info/sceneSnareInfo';

/** Objects on the field: their logic state, and the avatar that shows it, if any. */
export class BaseSceneObject<I extends SceneObjectInfo = SceneObjectInfo> extends AppEventDispatcher {
  protected _info!: I;
  protected _avatar: AvatarProxy | null = null;

  setupInfo(info: I): this {
    this._info = info;
    return this;
  }
  setupAvatar(proxy: AvatarProxy | null): this {
    this._avatar = proxy;
    return this;
  }
  getInfo(): I {
    return this._info;
  }
  getAvatarProxy(): AvatarProxy | null {
    return this._avatar;
  }
  /** `dt` is view time in ms. */
  tick(dt: number): void {
    this._avatar?.tick(dt);
  }
  disposeAvatar(): void {
    const avatar = this._avatar;
    this._avatar = null;
    if (avatar) tryUpdateView(() => avatar.dispose());
  }
  override dispose(): void {
    if (this.hasDisposed()) return;
    this._info.dispose();
    this.disposeAvatar();
    super.dispose();
  }
}
exposeToScripts(BaseSceneObject, ['getInfo', 'hasDisposed']);
/** Like `instanceof`, after which the compiler wouldn't know the type of `getInfo`. */
export const isSceneObject = (value: unknown): value is BaseSceneObject => value instanceof BaseSceneObject;

export class BattleSceneBullet extends BaseSceneObject<SceneBulletInfo> {}
export class BattleSceneSnare extends BaseSceneObject<SceneSnareInfo> {}
export class BattleSceneAvatarView extends BaseSceneObject<SceneAvatarViewInfo> {}
