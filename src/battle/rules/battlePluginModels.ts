import type { BattleModel } from '../core/scene/battleModel';
import { BattlePluginBase } from '../core/scene/plugins';
import type { BattleUIModel } from '../define/avatar/battleUIModel';
import type { BattleConfig } from '../define/battleConfig';
import type { BuffModel } from '../model/buffModel';
import type { ClockModel } from '../model/clockModel';
import type { HeroModel } from '../model/heroModel';
import type { InfoModel } from '../model/infoModel';
import type { ItemsModel } from '../model/itemsModel';
import type { RecordModel } from '../model/recordModel';
import type { RogueModel } from '../model/rogue/rogueModel';
import type { RoleModel } from '../model/roleModel';
import type { SkillModel } from '../model/skillModel';

/** Base class of battle plugins. Provides the models, and registers listeners while the plugin is active. */
export class BattlePluginModels extends BattlePluginBase {
  protected readonly _infoModel: InfoModel;
  protected readonly _roleModel: RoleModel;
  protected readonly _heroModel: HeroModel;
  protected readonly _skillModel: SkillModel;
  protected readonly _clockModel: ClockModel;
  protected readonly _itemModel: ItemsModel;
  protected readonly _buffModel: BuffModel;
  protected readonly _recordModel: RecordModel;
  /** Cards that the player picks during a battle ("rogue"). */
  protected readonly _rogueModel: RogueModel;
  /** Undefined in headless battles. */
  protected readonly _uiModel: BattleUIModel | undefined;

  constructor(model: BattleModel) {
    super(model);
    // All models are registered before the first plugin is created.
    this._infoModel = model.getModel('infoModel');
    this._roleModel = model.getModel('roleModel');
    this._heroModel = model.getModel('heroModel');
    this._skillModel = model.getModel('skillModel');
    this._clockModel = model.getModel('clockModel');
    this._itemModel = model.getModel('itemModel');
    this._buffModel = model.getModel('buffModel');
    this._recordModel = model.getModel('recordModel');
    this._rogueModel = model.getModel('cardModel');
    this._uiModel = model.getModel('uiModel');
  }

  getEnterParam(): BattleConfig {
    return this.model.battleScene.enterBattleParam!.enterParam;
  }

  /**
   * Subscribes or unsubscribes all handlers, like the same method of screens: `dispatcher[method](event, this.onEvent, this)`.
   * `isOn` is true if `method` is 'on', for plugins that also start or stop other work.
   */
  protected setListeners(_isOn: boolean, _method: 'on' | 'off'): void {}

  override onActive(): void {
    this.setListeners(true, 'on');
  }
  override onDeactive(): void {
    this.setListeners(false, 'off');
  }
  override dispose(): void {
    this.setListeners(false, 'off');
    super.dispose();
  }
}
