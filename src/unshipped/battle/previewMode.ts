// For screens that demonstrate a skill, on a battlefield without houses, waves and an end. Only the developer tool `npm
// run preview -- 1023` shows it already.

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
import { PveModeEnemyAttackedLightEffectPlugin } from '../../game/battle/field/hitFlashPlugin';
import { BattleBgmPlugin, SceneShowBgPlugin } from '../../game/battle/field/scenePlugins';
import { BattleOfflinePausePlugin } from '../../game/battle/mode/offlinePausePlugin';
import { BattleResourceCommand, FIELD_VIEW_PLUGINS, RegisterViewModelCommand } from '../../game/battle/modes';
import { UIModel } from '../../game/battle/uiModel';

/** Previews have no background or music, and also work offline. */
const EXCLUDED_PLUGINS: readonly PluginClass[] = [
  SceneShowBgPlugin,
  BattleBgmPlugin,
  BattleOfflinePausePlugin,
];

/** Keeps all roles alive: restores their hit points after each hit, and cancels lethal hits. */
class PreviewModeRoleNotDeadPlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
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

/** Centres the battlefield at the origin of its parent, whatever the size of the screen. */
class PreviewUIModel extends UIModel {
  /** Does nothing, because the position doesn't depend on the screen. */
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

/** Registers the plugins of a preview. Base classes call the hooks. */
class PreviewNormalRegisterPluginCommand extends GeneralRegisterPluginCommand {
  /** "Rogue" effects are those of cards. */
  protected override initRogueEffectPlugins(): void {
    for (const plugin of CARD_EFFECTS) this.registerPlugin(plugin);
  }
  protected override addGeneralUIPlugin(): void {
    const view = FIELD_VIEW_PLUGINS.filter((plugin) => !EXCLUDED_PLUGINS.includes(plugin));
    for (const plugin of [...view, PveModeEnemyAttackedLightEffectPlugin]) this.registerPlugin(plugin);
  }
  protected override addCustomPlugin(): void {
    this.registerPlugin(PreviewModeRoleNotDeadPlugin);
  }
}

/** Steps for entering a preview. */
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
