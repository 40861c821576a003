import type { ScriptNode } from '../core/timeline/actionBase';
import type { BuffData, DispelData } from '../define/actions';
import { BuffEnd, BuffTrigger } from '../define/actions';
import { effectOf, effects } from '../define/effects';
import type { BuffCallback, BuffInfo } from '../model/battleBuff';
import { BattleAction } from './battleAction';
import { isRole } from './selectTargetAction';

/** Adds a buff to a role. */
export class AddSkillBuffAction extends BattleAction<BuffData> {
  /** Name of the effect parameter that is evaluated for each new buff, if there is one. */
  private readonly _expressionParam: string | undefined;

  constructor(node: ScriptNode<BuffData>) {
    super(node);
    const { data } = this;
    this.requireExpression('targetRoleId', data.targetRoleId);
    this.requireExpression('defineId', data.defineId);
    this.requireExpression('maxComposeNum', data.maxComposeNum);
    this.initCfgExps(['masterBuffId']);
    const effect = effectOf(Number(data.effectType));
    if (!effect) throw new Error(`unknown buff effect ${data.effectType}`);
    const name = effects[effect].expressionParam;
    if (name) this.requireExpression(name, this.effectParams[name]);
    this._expressionParam = name;
    if (this.hasInterval) this.requireExpression('deltTime', data.triggerParam?.deltTime);
    if (this.hasDuration) this.requireExpression('fixedTime', data.endTriggerParam?.fixedTime);
  }
  private get effectParams(): Record<string, unknown> {
    return (this.data.effectParam ?? {}) as Record<string, unknown>;
  }
  private get hasInterval(): boolean {
    return Number(this.data.triggerType) !== BuffTrigger.immediately;
  }
  private get hasDuration(): boolean {
    return Number(this.data.endTriggerType) === BuffEnd.fixedTime;
  }

  override runLogic(): void {
    const { data } = this;
    const target = this.getExpValue('targetRoleId');
    const maxComposeNum = this.getExpValue<number>('maxComposeNum')!;
    const defineId = this.getExpValue<number>('defineId')!;
    const effectParam = this.buildEffectParam();
    const triggerParam = this.hasInterval ? { deltTime: this.evaluateNested<number>('deltTime') } : {};
    const endTriggerParam = this.hasDuration ? { fixedTime: this.evaluateNested<number>('fixedTime') } : {};
    const masterBuffId = this.getExpValue<number>('masterBuffId') ?? -1;
    if (!isRole(target) || !effectParam) {
      this.logError('a buff needs a role ');
      return;
    }
    const { source } = this;
    const buffInfo: BuffInfo = {
      defineId,
      effectType: Number(data.effectType),
      effectParam,
      isBad: Boolean(data.isBad),
      masterBuffId,
      skillInfo: this.skill,
      triggerType: Number(data.triggerType),
      triggerParam,
      endTriggerType: Number(data.endTriggerType),
      endTriggerParam,
      composeType: Number(data.composeType),
      maxComposeNum,
      ownerRoleId: source.getInfo().id,
      ownerRole: source,
      targetRoleId: target.getInfo().id,
      targetRole: target,
      viewType: data.viewType ?? 0,
      viewParam: data.viewParam,
      dispelType: data.dispelType ?? 0,
      buffTagType: data.buffTagType,
      buffCallback: this.buildCallbacks(target),
    };
    this.fire('BE_addBuffToRole', { buffInfo });
  }

  /** Returns null if the role for a taunt doesn't exist. */
  private buildEffectParam(): Record<string, unknown> | null {
    const name = this._expressionParam;
    if (!name) return { ...this.effectParams };
    const value = this.evaluateNested(name);
    if (name !== 'sneerTargetRoleId') return { ...this.effectParams, [name]: value };
    // The role that a taunt ("sneer") forces the target to attack is stored by its ID.
    return isRole(value) ? { ...this.effectParams, [name]: value.getInfo().id } : null;
  }

  /** The parameters are named like the script variables that contain them. */
  private buildCallbacks(_buffTargetRole_: object): BuffCallback | null {
    const { buffAddEffectTag, buffBeforeTriggerTag, buffEndEffectTag } = this.data;
    const variables = (_sourceBuff_: unknown) => ({ _sourceBuff_, _buffTargetRole_ });
    return this.createCallbacks<BuffCallback>({
      onAddBuff: [buffAddEffectTag, variables],
      onBuffBeforeTrigger: [buffBeforeTriggerTag, variables],
      onRemoveBuff: [buffEndEffectTag, variables],
    });
  }
}

/** Removes buffs from a role, by ID or effect. */
export class DispelRoleBuffAction extends BattleAction<DispelData> {
  constructor(node: ScriptNode<DispelData>) {
    super(node);
    this.requireExpression('varName', this.data.varName);
    this.initCfgExps(['defineId']);
  }
  override runLogic(): void {
    const { isBad, dispelEffectList, revertDispel } = this.data;
    const sceneRole = this.getExpValue('varName');
    if (!isRole(sceneRole)) return;
    this.fire('BE_dispelRoleBuff', {
      sceneRole,
      buffDefineId: this.getExpValue('defineId') ?? -1,
      isBad: Boolean(isBad),
      // "5, 11" → [5, 11]
      dispelEffectList: dispelEffectList ? dispelEffectList.split(',').map(Number) : [],
      revertDispel: Boolean(revertDispel),
    });
  }
}
