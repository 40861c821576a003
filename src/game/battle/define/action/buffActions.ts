import type { TimelineNode } from '../../../../btcore/timeline/actionBase';
import type { BuffCallback, BuffInfo } from '../../model/battleBuff';
import { BE } from '../battleEvents';
import { BattleAction } from './battleAction';
import { isRole } from './selectTargetAction';

interface BuffData {
  /** Yields the role itself. */
  targetRoleId: string;
  defineId: string;
  maxComposeNum: string;
  masterBuffId?: string;
  effectType: number;
  effectParam?: Record<string, any>;
  triggerType: number;
  triggerParam?: { deltTime?: string };
  endTriggerType: number;
  endTriggerParam?: { fixedTime?: string };
  composeType: number;
  isBad?: boolean;
  dispelType?: number;
  viewType?: number;
  viewParam?: object;
  buffTagType?: number;
  buffAddEffectTag?: string;
  buffBeforeTriggerTag?: string;
  buffEndEffectTag?: string;
}

/** Parameters that an effect takes as they stand, and the one that is worked out each time. */
const EFFECT_PARAMS: Readonly<Record<number, { values: string[]; expression?: string }>> = {
  1: { values: ['propType', 'propParamType', 'propParamKeep'], expression: 'propParamValue' },
  2: { values: ['causeDamageType', 'causeRealDamageType'], expression: 'causeDamageValue' },
  3: { values: ['causeDamageType', 'causeRealDamageType'], expression: 'causeDamageValue' },
  7: { values: [], expression: 'sneerTargetRoleId' },
  15: { values: ['kill_DieType', 'killType', 'realKillType'] },
  17: { values: ['causeDamageType', 'causeRealDamageType'], expression: 'causeDamageValue' },
  18: { values: ['causeDamageType', 'causeRealDamageType'], expression: 'causeDamageValue' },
};

export class AddSkillBuffAction extends BattleAction<BuffData> {
  constructor(node: TimelineNode<BuffData>) {
    super(node);
    const { data } = this;
    this.requireExp('targetRoleId', data.targetRoleId);
    this.requireExp('defineId', data.defineId);
    this.requireExp('maxComposeNum', data.maxComposeNum);
    this.initCfgExps(['masterBuffId']);
    const effect = EFFECT_PARAMS[Number(data.effectType)]?.expression;
    if (effect) this.requireExp('effect', data.effectParam?.[effect]);
    if (this.hasInterval) this.requireExp('deltTime', data.triggerParam?.deltTime);
    if (this.hasTime) this.requireExp('fixedTime', data.endTriggerParam?.fixedTime);
  }
  private get hasInterval(): boolean {
    return Number(this.data.triggerType) !== 0;
  }
  private get hasTime(): boolean {
    return Number(this.data.endTriggerType) === 1;
  }

  override runLogic(): void {
    const { data } = this;
    const target = this.getExpValue('targetRoleId');
    const maxComposeNum = this.getExpValue('maxComposeNum');
    const defineId = this.getExpValue('defineId');
    const effectParam = this.buildEffectParam();
    const triggerParam = this.hasInterval ? { deltTime: this.getExpValue('deltTime') } : {};
    const endTriggerParam = this.hasTime ? { fixedTime: this.getExpValue('fixedTime') } : {};
    const masterBuffId = this.getExpValue('masterBuffId') ?? -1;
    if (!isRole(target) || !effectParam) {
      this.complain('a buff needs a role ');
      return;
    }
    const source = this.source;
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
      buffCallback: this.buildCallback(target),
    };
    this.fire(BE.addBuffToRole, { buffInfo });
  }

  private buildEffectParam(): Record<string, any> | null {
    const kind = EFFECT_PARAMS[Number(this.data.effectType)];
    const given = this.data.effectParam ?? {};
    const params: Record<string, any> = {};
    for (const name of kind?.values ?? []) params[name] = given[name];
    if (!kind?.expression) return params;
    const value = this.getExpValue('effect');
    if (kind.expression !== 'sneerTargetRoleId') params[kind.expression] = value;
    else if (isRole(value)) params.sneerTargetRoleId = value.getInfo().id;
    else return null;
    return params;
  }

  private buildCallback(_buffTargetRole_: object): BuffCallback | null {
    const { buffAddEffectTag, buffBeforeTriggerTag, buffEndEffectTag } = this.data;
    const variables = (_sourceBuff_: unknown) => ({ _sourceBuff_, _buffTargetRole_ });
    return this.callbacks<BuffCallback>({
      onAddBuff: [buffAddEffectTag, variables],
      onBuffBeforeTrigger: [buffBeforeTriggerTag, variables],
      onRemoveBuff: [buffEndEffectTag, variables],
    });
  }
}

interface DispelData {
  varName: string;
  defineId?: string;
  isBad?: boolean;
  /** "5, 11" */
  dispelEffectList?: string;
  revertDispel?: boolean;
}

export class DispelRoleBuffAction extends BattleAction<DispelData> {
  constructor(node: TimelineNode<DispelData>) {
    super(node);
    this.requireExp('varName', this.data.varName);
    this.initCfgExps(['defineId']);
  }
  override runLogic(): void {
    const { isBad, dispelEffectList, revertDispel } = this.data;
    const sceneRole = this.getExpValue('varName');
    if (!isRole(sceneRole)) return;
    this.fire(BE.dispelRoleBuff, {
      sceneRole,
      buffDefineId: this.getExpValue('defineId') ?? -1,
      isBad: Boolean(isBad),
      dispelEffectList: dispelEffectList ? dispelEffectList.split(',').map(Number) : [],
      revertDispel: Boolean(revertDispel),
    });
  }
}
