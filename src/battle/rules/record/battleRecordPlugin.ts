import type { AppEvent } from '../../../base/events';
import type { PlayerInput } from '../../core/record/recordModelBase';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../define/camps';
import type { DamageInfo, RoleDeathNotice } from '../../define/damage/damageRecords';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

/** Statistics of a hero, which are sent to the server. */
export const StatisticKind = {
  /** Damage that the hero has caused. */
  damage: 0,
  heal: 1,
  /** Damage that the hero has taken. */
  damageTaken: 2,
  kill: 3,
  killMonster: 4,
  killBoss: 5,
  appear: 6,
} as const;

/** Damage, heals and appearances are only recorded for the player's heroes. */
const isRecordedHero = (info: SceneRoleInfo): boolean =>
  info.heroEntityId !== 0 && info.campId === PLAYER_CAMP;

/** Records the statistics of the player's heroes, the duration, and all accepted inputs with their frame. */
export class BattleRecordPlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    dispatcher[method]('RE_roleDamage', this.onDamage, this);
    dispatcher[method]('RE_heal', this.onHeal, this);
    dispatcher[method]('RE_roleDead', this.onDead, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('BUCE_triggerBtnSucc', this.onInput, this);
  }

  private addValue(info: SceneRoleInfo, kind: number, value: number): void {
    this._recordModel.addRecordValue(info.heroEntityId, kind, value);
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const info = data.sceneRole.getInfo();
    if (isRecordedHero(info)) this.addValue(info, StatisticKind.appear, 1);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { sourceRoleId, targetRole, deltHp } = data;
    const source = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId)?.getInfo();
    // All damage has a source, which is only missing if another listener has just removed it.
    if (this._recordModel.hasBattleEnd || !source) return;
    if (isRecordedHero(source)) this.addValue(source, StatisticKind.damage, Math.abs(deltHp));
    const target = targetRole.getInfo();
    if (isRecordedHero(target)) this.addValue(target, StatisticKind.damageTaken, Math.abs(deltHp));
  }
  private onHeal({ data }: AppEvent<DamageInfo>): void {
    const source = this._roleModel.getRoleByIdIgnoreAlive(data.sourceRoleId)?.getInfo();
    if (this._recordModel.hasBattleEnd || !source) return;
    if (isRecordedHero(source)) this.addValue(source, StatisticKind.heal, Math.abs(data.deltHp));
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    const killer = this._roleModel.getRoleByIdIgnoreAlive(data.killerRoleId)?.getInfo();
    const deadRole = data.sceneRole.getInfo();
    if (killer?.campId !== PLAYER_CAMP || deadRole.campId !== ENEMY_CAMP) return;
    // All kills of the camp are recorded. Those of the house and of summoned units have the hero ID 0.
    this.addValue(killer, StatisticKind.kill, 1);
    if (deadRole.isMonster)
      this.addValue(killer, deadRole.isBoss ? StatisticKind.killBoss : StatisticKind.killMonster, 1);
  }
  private onTick(): void {
    const record = this._recordModel;
    if (record.hasBattleEnd || record.battleRecordTimePaused) return;
    record.battleRecordTime += this._clockModel.getDeltTime();
  }
  private onInput({ data }: AppEvent<PlayerInput>): void {
    if (this._recordModel.hasBattleEnd) return;
    const { campId, btnType, btnParam } = data;
    this._recordModel.addTriggerBtnInfo(this._clockModel.getFrameIndex(), campId, btnType, btnParam);
  }
}
