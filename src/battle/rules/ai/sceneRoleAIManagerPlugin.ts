import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { BattleLog } from '../../define/battleLog';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';
import { type BattleRoleAI, BattleRoleAIFactory } from './battleRoleAI';

/** Gives every role a mind while it is on the field. Roles come in waves, so minds are used again. */
export class SceneRoleAIManagerPlugin extends BattlePluginModels {
  /** By the id of their role. */
  readonly roleAIs = new Map<number, BattleRoleAI>();
  private readonly _free = new Map<number, BattleRoleAI[]>();

  override onActive(): void {
    for (const role of this._roleModel.aliveRoles()) this.addAI(role);
    super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('RE_roleRemoved', this.onRoleRemoved, this);
  }

  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.addAI(data.sceneRole);
  }
  private onRoleRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { id } = data.sceneRole.getInfo();
    const mind = this.roleAIs.get(id);
    if (!mind) return;
    this.roleAIs.delete(id);
    this.free(mind);
  }
  private addAI(role: BattleSceneRole): void {
    const { aiType, id } = role.getInfo();
    const mind =
      this._free.get(aiType)?.pop() ?? BattleRoleAIFactory.buildRoleAI(aiType, this.model, this.dispatcher);
    if (!mind) {
      BattleLog.w(`无法创建此ai:${aiType}`);
      return;
    }
    mind.bind(role);
    mind.start();
    this.roleAIs.set(id, mind);
  }
  private free(mind: BattleRoleAI): void {
    mind.unbind();
    const pool = this._free.get(mind.aiType);
    if (pool) pool.push(mind);
    else this._free.set(mind.aiType, [mind]);
  }

  private onTick(): void {
    const dt = this._clockModel.getDeltTime();
    for (const mind of this.roleAIs.values()) {
      try {
        mind.tick(dt);
      } catch (error) {
        reportError(`mind of role ${mind.sceneRole?.getInfo().id}`, error);
      }
    }
  }

  override dispose(): void {
    super.dispose();
    for (const mind of this.roleAIs.values()) this.free(mind);
    this.roleAIs.clear();
    for (const pool of this._free.values()) for (const mind of pool) mind.dispose();
    this._free.clear();
  }
}
