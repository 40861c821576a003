import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { Attr } from '../../../data/props';
import type { PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';
import { type AvatarProxy, tryUpdateView } from '../../define/avatar/avatarProxy';
import { buildFieldAvatar } from '../../define/avatar/battleUIModel';
import { formatErrors, sanitizeRoleRecord } from '../../define/battleConfigCheck';
import { type DamageInfo, DamageReason, type RoleDeathNotice } from '../../define/damage/damageRecords';
import type { RoleDefineData, RoleInfoRecord } from '../../define/info/roleRecord';
import type { SceneRoleBuffState } from '../../define/info/sceneRoleBuffState';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { SceneItemDataFactory, SceneItemFactory } from '../../define/object/sceneItemFactory';
import { BattlePluginModels } from '../battlePluginModels';

/** Dead roles are removed from the field after this time. */
const DEAD_ROLE_LIFETIME_MS = 5000;
// Visual effects of deaths. Unused by the view so far.
const NORMAL_DEATH_EFFECT = 0;
const INSTANT_KILL_EFFECT = 1;

/** Adds roles to the field, reports their changes, and removes dead ones. */
export class SceneRoleManagerPlugin extends BattlePluginModels {
  /** Dead roles that are still on the field. */
  private readonly _deadRoles = new Map<number, { sceneRole: BattleSceneRole; disposeTime: number }>();

  override onActive(): void {
    this.addExistRoleToModel();
    super.onActive();
  }

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('RE_addRoleByInfo', this.onAddRole, this);
    dispatcher[method]('UE_enterBackground', this.onBackground, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    dispatcher[method]('RDE_onStartCalcRoleDamage', this.onStartDamage, this);
    dispatcher[method]('RE_roleBeforeDead', this.onBeforeDead, this);
    dispatcher[method]('RE_roleDead', this.onDead, this);
    dispatcher[method]('RE_roleRevived', this.removeDeadRole, this);
    dispatcher[method]('RE_rolePrevDispose', this.removeDeadRole, this);
    dispatcher[method]('BRE_notifyBattleEnd', this.onBattleEnd, this);
  }

  protected addExistRoleToModel(): void {
    for (const camp of this._infoModel.getAllCampInfo().values()) {
      for (const role of camp.roleInfoList ?? []) {
        if (this.canAddExistRoleToScene(role)) this.addRoleToModel(role);
      }
    }
  }
  protected canAddExistRoleToScene(_role: RoleInfoRecord): boolean {
    return true;
  }

  addRoleToModel(record: RoleInfoRecord): void {
    const errors: string[] = [];
    const isValid = sanitizeRoleRecord(record, 'role', errors);
    if (errors.length > 0) reportError(`role for the battle: ${formatErrors(errors)}`);
    if (!isValid) return;
    const view = this.buildSceneRoleView(record.defineData);
    const info = SceneItemDataFactory.buildRoleInfo(record);
    const role = SceneItemFactory.buildSceneRole(view, info);
    info.onAliveStateChange = () => this._roleModel.invalidateLists();
    info.setPropChangeHook(this.onRolePropChange, this);
    info.setBuffStateChangeHook(this.onRoleBuffStateChange, this);
    this.beforeAddRole(role);
    this._roleModel.addRole(role);
  }
  /** Hook that adjusts the role's view. */
  protected beforeAddRole(_role: BattleSceneRole): void {}

  protected buildSceneRoleView(define: RoleDefineData): AvatarProxy | null {
    return buildFieldAvatar(this._uiModel, define, this.getEnterParam().pathHandler);
  }

  protected onOtherRoleBeforeDie(role: BattleSceneRole, dyingRole: BattleSceneRole): void {
    role.getInfo().onOtherRoleDie(dyingRole.getInfo().id);
  }

  private onRolePropChange(info: SceneRoleInfo, prop: PropertyComplexInfo): void {
    const { dispatcher } = this;
    // Checked first, because properties change very often, and mostly nobody listens.
    const isHpProp = prop.propKey === Attr.hp || prop.propKey === Attr.maxHp;
    const hasHpListeners = isHpProp && dispatcher.has('RE_roleHpMpChange');
    const hasPropListeners = dispatcher.has('RE_rolePropChange');
    if (!hasHpListeners && !hasPropListeners) return;
    if (this.isBattleOver()) return;
    if (hasHpListeners) dispatcher.fire('RE_roleHpMpChange', { sceneRoleId: info.id });
    if (hasPropListeners) dispatcher.fire('RE_rolePropChange', { sceneRoleId: info.id, prop });
  }
  private onRoleBuffStateChange(info: SceneRoleInfo, buffState: SceneRoleBuffState): void {
    if (!this.isBattleOver())
      this.dispatcher.fire('RE_roleBuffStateChange', { sceneRoleId: info.id, buffState });
  }
  private isBattleOver(): boolean {
    return this.hasDisposed() || this._recordModel.hasBattleEnd;
  }

  private onAddRole({ data }: AppEvent<{ roleInfo: RoleInfoRecord }>): void {
    this.addRoleToModel(data.roleInfo);
  }

  /** The last hit determines the death effects of a role. */
  private onStartDamage({ data }: AppEvent<DamageInfo>): void {
    const { targetRole, reason, buffDieEffectType } = data;
    const avatar = targetRole.getAvatarProxy();
    // Ends the flash of a previous hit.
    if (avatar) tryUpdateView(() => avatar.getAnimator()?.setMixedColor(0));
    const info = targetRole.getInfo();
    info.addDieEffects(NORMAL_DEATH_EFFECT, /* clear */ true);
    if (reason === DamageReason.buffKill && buffDieEffectType === INSTANT_KILL_EFFECT)
      info.addDieEffects(INSTANT_KILL_EFFECT, /* clear */ false);
  }

  private onBeforeDead({ data }: AppEvent<RoleDeathNotice>): void {
    for (const role of this._roleModel.aliveRoles()) this.onOtherRoleBeforeDie(role, data.sceneRole);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    const { sceneRole } = data;
    this._roleModel.addRoleDieInfo(sceneRole);
    const disposeTime = this._clockModel.getLogicTime() + DEAD_ROLE_LIFETIME_MS;
    this._deadRoles.set(sceneRole.getInfo().id, { sceneRole, disposeTime });
  }
  private removeDeadRole({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._deadRoles.delete(data.sceneRole.getInfo().id);
  }

  private onTick(): void {
    if (this._deadRoles.size === 0 || this._recordModel.hasBattleEnd) return;
    const now = this._clockModel.getLogicTime();
    for (const [id, { sceneRole, disposeTime }] of this._deadRoles) {
      if (disposeTime > now) continue;
      this._deadRoles.delete(id);
      this._roleModel.disposeRole(sceneRole);
    }
  }

  private onViewTick(): void {
    if (!this._uiModel) return;
    const dt = this._clockModel.getViewDeltTime();
    for (const role of this._roleModel.aliveRoles()) role.tick(dt);
    for (const { sceneRole } of this._deadRoles.values()) sceneRole.tick(dt);
  }

  /** Removes all avatars when the battle enters the background, and creates them again when it returns. */
  private onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (!this._uiModel) return;
    const isInBackground = data.isBack;
    const aliveRoles = this._roleModel.aliveRoles();
    if (isInBackground) {
      for (const role of [...aliveRoles, ...this._roleModel.getAllDeadRoles()]) role.disposeAvatar();
      return;
    }
    for (const role of aliveRoles) {
      if (!role.getAvatarProxy()) role.setupAvatar(this.buildSceneRoleView(role.getInfo().getDefineInfo()!));
    }
  }

  private onBattleEnd(): void {
    for (const role of this._roleModel.aliveRoles()) {
      const info = role.getInfo();
      info.setSpeed(0);
      info.canUseSkill = false;
    }
  }

  override dispose(): void {
    super.dispose();
    this._deadRoles.clear();
  }
}
