import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { BattleLog } from '../../define/battleLog';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';
import { type BattleRoleAI, BattleRoleAIFactory } from './battleRoleAI';

/** Assigns an AI to every role on the field. AIs are pooled, because roles come in waves. */
export class SceneRoleAIManagerPlugin extends BattlePluginModels {
  /** AIs by role ID. */
  readonly roleAIs = new Map<number, BattleRoleAI>();
  private readonly _poolsByType = new Map<number, BattleRoleAI[]>();

  override onActive(): void {
    for (const role of this._roleModel.aliveRoles()) this.addAI(role);
    super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('RE_roleRemoved', this.onRoleRemoved, this);
  }

  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.addAI(data.sceneRole);
  }
  private onRoleRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { id } = data.sceneRole.getInfo();
    const ai = this.roleAIs.get(id);
    if (!ai) return;
    this.roleAIs.delete(id);
    this.release(ai);
  }
  private addAI(role: BattleSceneRole): void {
    const { aiType, id } = role.getInfo();
    const ai =
      this._poolsByType.get(aiType)?.pop() ??
      BattleRoleAIFactory.buildRoleAI(aiType, this.model, this.dispatcher);
    if (!ai) {
      BattleLog.w(`无法创建此ai:${aiType}`);
      return;
    }
    ai.bind(role);
    ai.start();
    this.roleAIs.set(id, ai);
  }
  private release(ai: BattleRoleAI): void {
    ai.unbind();
    const pool = this._poolsByType.get(ai.aiType);
    if (pool) pool.push(ai);
    else this._poolsByType.set(ai.aiType, [ai]);
  }

  private onTick(): void {
    const dt = this._clockModel.getDeltTime();
    for (const ai of this.roleAIs.values()) {
      try {
        ai.tick(dt);
      } catch (error) {
        reportError(`AI of role ${ai.sceneRole?.getInfo().id}`, error);
      }
    }
  }

  override dispose(): void {
    super.dispose();
    for (const ai of this.roleAIs.values()) this.release(ai);
    this.roleAIs.clear();
    for (const pool of this._poolsByType.values()) for (const ai of pool) ai.dispose();
    this._poolsByType.clear();
  }
}
