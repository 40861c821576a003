import { BattlePluginModels } from '../battlePluginModels';

/** Limits a value to the range from 0 to `max`. Returns 0 for NaN. */
const clampToRange = (value: number, max: number): number => (value > 0 ? Math.min(value, max) : 0);

/** Keeps roles on the field, after all moves of a tick. Roles that are still appearing may be outside. */
export class BattleRolePosLimitInScenePlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    const { battleLogicWidth, battleLogicHeight } = this._infoModel.getSceneSizeInfo();
    for (const role of this._roleModel.aliveRoles()) {
      const info = role.getInfo();
      // Roles that are still appearing can't use skills yet.
      if (!info.canUseSkill) continue;
      const position = info.getPosition();
      position.x = clampToRange(position.x, battleLogicWidth);
      position.y = clampToRange(position.y, battleLogicHeight);
    }
  }
}
