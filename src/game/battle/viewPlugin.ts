import type { BattleModel } from '../../battle/core/scene/battleModel';
import { BattlePluginModels } from '../../battle/rules/battlePluginModels';
import type { UIModel } from './uiModel';

/** Base of what draws a battle. It listens as long as it lives, and changes nothing of the fight. */
export abstract class BattleViewPlugin extends BattlePluginModels {
  protected readonly ui: UIModel;

  constructor(model: BattleModel) {
    super(model);
    this.ui = model.getModel('uiModel')!;
  }
  override dispose(): void {
    if (this.hasDisposed()) return;
    this.setListeners(false, 'off');
    super.dispose();
  }
}
