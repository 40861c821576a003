import { BattlePluginModels } from '../battlePluginModels';

/** Into 0 to `max`, also what is no number. */
const clampToRange = (value: number, max: number): number => (value > 0 ? Math.min(value, max) : 0);

/** After all moves of a tick, nobody stands outside the field. Who arrives may still come from there. */
export class BattleRolePosLimitInScenePlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    const { battleLogicWidth, battleLogicHeight } = this._infoModel.getSceneSizeInfo();
    for (const role of this._roleModel.aliveRoles()) {
      const info = role.getInfo();
      if (!info.canUseSkill) continue;
      const position = info.getPosition();
      position.x = clampToRange(position.x, battleLogicWidth);
      position.y = clampToRange(position.y, battleLogicHeight);
    }
  }
}
