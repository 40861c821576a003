import type { BattleModel } from '../../battle/core/scene/battleModel';
import { buildAvatar } from '../../battle/define/avatar/avatarProxyFactory';
import type { BaseSceneObject } from '../../battle/define/object/sceneObjects';
import { BattlePluginModels } from '../../battle/rules/battlePluginModels';
import type { Node } from '../../engine/display/node';
import type { UIModel } from './uiModel';

/** Returns the node that shows an object. Returns null if there is none, or if it was destroyed. */
export function findNode(object: BaseSceneObject | undefined): Node | null {
  const node = object?.getAvatarProxy()?.getContainer() as Node | null | undefined;
  return node && !node.destroyed ? node : null;
}

/** Base class for plugins that display a battle. They must not change its state. */
export abstract class BattleViewPlugin extends BattlePluginModels {
  protected readonly ui: UIModel;

  constructor(model: BattleModel) {
    super(model);
    this.ui = model.getModel('uiModel')!;
  }
  /** True while the battle runs behind the lobby, where effects and overlays would be invisible. */
  protected get isInBackground(): boolean {
    return !this.ui.isHelperEnabled;
  }
  /** Plays an effect once, and disposes it. `addToScene` must add and position its node. */
  protected playOnce(path: string, clip: string, addToScene: (effect: Node) => void): void {
    const avatar = buildAvatar('spn', path, this.getEnterParam().pathHandler);
    const animator = avatar?.getAnimator();
    if (!avatar || !animator) return;
    addToScene(avatar.getContainer() as Node);
    this.dispatcher.fire('UE_timelineAddAvatar', { avatar });
    animator.loop = false;
    animator.resetAnim(clip);
    animator.setPlayCallback(() => {
      this.dispatcher.fire('UE_timelineAvatarDispose', { avatar });
      avatar.dispose();
    });
  }
}
