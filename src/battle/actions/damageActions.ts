import type { ScriptNode } from '../core/timeline/actionBase';
import { AmountType, type DamageData, type HealData } from '../define/actions';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import { BattleRoleUtil } from '../define/prop/battleRoleUtil';
import { BattleAction, scriptEnv } from './battleAction';
import { isRole } from './selectTargetAction';

/** Damages a role, and stores the result in variables of the script. */
export class SkillDamageAction extends BattleAction<DamageData> {
  constructor(node: ScriptNode<DamageData>) {
    super(node);
    this.initCfgExps(['varName', 'expression', 'damageType', 'realDamageType', 'damageSource']);
  }

  override runLogic(): void {
    const { mustHit, mustCrit, addHit, addCrit } = this.data;
    const scriptPlayer = this.getBindPlayer();
    const amount = this.getNumber('expression');
    const target = this.getExpValue('varName');
    if (!isRole(target)) return;
    const type = this.getExpValue('damageType');
    const element = Number(this.getExpValue('realDamageType')) || 0;
    const source = this.getExpValue('damageSource') ?? this.source;
    // NaN for a missing type, because `Number(null)` would be the valid type 0.
    const damage = this.computeDamage(Number(type ?? Number.NaN), amount, element, target.getInfo());
    if (damage === null || !isRole(source)) return;
    const request = this.fire('RDE_skillDirectDamage', {
      sourceRoleId: source.getInfo().id,
      targetRoleId: target.getInfo().id,
      realDamageType: element,
      damage,
      skillInfo: this.skill,
      mustCrit,
      mustHit,
      addHit,
      addCrit,
      isSpecAtk: scriptEnv.isSpecAtk(scriptPlayer),
      retMiss: false,
      retCritical: false,
      retLostHp: 0,
    });
    // The damage can have effects that remove the attacker together with its scripts.
    if (this.hasDisposed()) return;
    scriptPlayer.setEnv('_targetMiss_', request.retMiss);
    scriptPlayer.setEnv('_targetCrit_', request.retCritical);
    scriptPlayer.setEnv('_targetDeltHp_', request.retLostHp);
  }

  /**
   * Converts an amount, mostly a percentage, to damage. Returns null for unknown types. Percentages of the attack refer to
   * the script's own role, even if `damageSource` is another one.
   */
  private computeDamage(type: number, amount: number, element: number, target: SceneRoleInfo): number | null {
    const scriptOwner = this.source.getInfo();
    if (type === AmountType.attack)
      return BattleRoleUtil.me.countElementAtkValue(scriptOwner, element, scriptOwner.atk) * amount * 0.01;
    if (type === AmountType.fixed) return amount;
    if (type === AmountType.maxHp) return target.maxHp * amount * 0.01;
    if (type === AmountType.hp) return target.hp * amount * 0.01;
    return null;
  }
}

/** Heals a role. */
export class SkillHealAction extends BattleAction<HealData> {
  constructor(node: ScriptNode<HealData>) {
    super(node);
    this.initCfgExps(['varName', 'expression', 'damageType']);
  }

  override runLogic(): void {
    const amount = this.getNumber('expression');
    const target = this.getExpValue('varName');
    if (Array.isArray(target)) {
      this.logError("use 'forEach' to traversal a list!");
      return;
    }
    if (!isRole(target)) return;
    const type = Number(this.getExpValue('damageType') ?? Number.NaN);
    const source = this.source.getInfo();
    const info = target.getInfo();
    let heal = amount;
    if (type === AmountType.attack) heal = (source.atk * amount) / 100;
    else if (type === AmountType.maxHp) heal = (info.maxHp * amount) / 100;
    else if (type === AmountType.hp) heal = (info.hp * amount) / 100;
    else if (type !== AmountType.fixed) return;
    this.fire('RDE_skillDirectHeal', {
      sourceRoleId: source.id,
      targetRoleId: info.id,
      heal,
      mustCrit: Boolean(this.data.mustCrit),
      skillInfo: this.skill,
      retHealHp: 0,
    });
  }
}
