// Unused so far: for screens that show what a skill does, on a field without houses, waves and an
// end. `npm run preview -- 1023` draws skills on it.

import type { AppEvent } from '../../base/events';
import { BaseLoadBattleCommand, BattleModeFactory } from '../../battle/core/scene/battleCommands';
import type { BattleModelBase } from '../../battle/core/scene/battleModel';
import type { PluginClass } from '../../battle/core/scene/plugins';
import type { DamageInfo } from '../../battle/define/damage/damageRecords';
import { CARD_EFFECTS } from '../../battle/mode/pveCommands';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../battle/model/battleGeneralUtils';
import { FixAssetPathCommand, GeneralRegisterPluginCommand } from '../../battle/rules/battleCommands';
import { BattlePluginModels } from '../../battle/rules/battlePluginModels';
import { ModeType } from '../../data/modeType';
import { Attr } from '../../data/props';
import { PveModeEnemyAttackedLightEffectPlugin } from './field/hitFlashPlugin';
import { BattleBgmPlugin, SceneShowBgPlugin } from './field/scenePlugins';
import { BattleConnectionPlugin } from './mode/connectionPlugin';
import { BattleResourceCommand, FIELD_VIEW, RegisterViewModelCommand } from './modes';
import { UIModel } from './uiModel';

/** Nothing is played here, so nobody needs to be logged in. */
const EXCLUDED_PLUGINS: readonly PluginClass[] = [SceneShowBgPlugin, BattleBgmPlugin, BattleConnectionPlugin];

/** Whoever is hurt is well again at once; a deadly blow is taken back. */
class PreviewModeRoleNotDeadPlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('RDE_beforeDeathblow', this.onDeathblow, this);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const info = data.targetRole.getInfo();
    info.setBaseValue(Attr.hp, info.maxHp);
  }
  private onDeathblow(event: AppEvent<DamageInfo>): void {
    event.data.isInvalid = true;
    this.onDamage(event);
  }
}

/** The middle of the field lies where its owner has put it, whatever the size of the screen. */
class PreviewUIModel extends UIModel {
  protected override setSizeChangeListeners(): void {}
  protected override onResize(): void {
    const scene = this.getSceneUI();
    scene.x = -FIELD_WIDTH / 2;
    scene.y = -FIELD_HEIGHT / 2;
  }
}

class PreviewRegisterModelCommand extends RegisterViewModelCommand {
  protected override viewModels(): BattleModelBase[] {
    return [new PreviewUIModel()];
  }
}

class PreviewNormalRegisterPluginCommand extends GeneralRegisterPluginCommand {
  protected override initRogueEffectPlugins(): void {
    for (const cls of CARD_EFFECTS) this.registerPlugin(cls);
  }
  protected override addGeneralUIPlugin(): void {
    const view = FIELD_VIEW.filter((cls) => !EXCLUDED_PLUGINS.includes(cls));
    for (const cls of [...view, PveModeEnemyAttackedLightEffectPlugin]) this.registerPlugin(cls);
  }
  protected override addCustomPlugin(): void {
    this.registerPlugin(PreviewModeRoleNotDeadPlugin);
  }
}

class PreviewNormalEnterBattleCommand extends BaseLoadBattleCommand {
  protected override initPreHandleCmd(): void {
    this.registerCommand(new FixAssetPathCommand());
  }
  protected override initCollectResCmd(): void {
    this.registerCommand(new BattleResourceCommand());
  }
  protected override initModelsCmd(): void {
    this.registerCommand(new PreviewRegisterModelCommand());
  }
  protected override initPluginsCmd(): void {
    this.registerCommand(new PreviewNormalRegisterPluginCommand());
  }
}

export const registerPreviewMode = (): void =>
  BattleModeFactory.registerMode(ModeType.preview, PreviewNormalEnterBattleCommand);
