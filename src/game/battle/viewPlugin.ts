import type { BattleModel } from '../../battle/core/scene/battleModel';
import { buildAvatar } from '../../battle/define/avatar/avatarProxyFactory';
import { BattlePluginModels } from '../../battle/rules/battlePluginModels';
import type { Node } from '../../engine/display/node';
import type { UIModel } from './uiModel';

/** Base of what draws a battle. It listens as long as it lives, and changes nothing of the fight. */
export abstract class BattleViewPlugin extends BattlePluginModels {
  protected readonly ui: UIModel;

  constructor(model: BattleModel) {
    super(model);
    this.ui = model.getModel('uiModel')!;
  }
  /** Plays a clip of an effect once, where `place` puts it. */
  protected playOnce(path: string, clip: string, place: (effect: Node) => void): void {
    const avatar = buildAvatar('spn', () => null, path, this.getEnterParam().pathHandler);
    const animator = avatar?.getAnimator();
    if (!avatar || !animator) return;
    place(avatar.getContainer() as Node);
    this.dispatcher.fire('UE_timelineAddAvatar', { avatar });
    animator.loop = false;
    animator.resetAnim(clip);
    animator.setPlayCallback(() => {
      this.dispatcher.fire('UE_timelineAvatarDispose', { avatar });
      avatar.dispose();
    });
  }
}
