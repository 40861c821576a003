import { Point } from '../../../base/point';
import { UnitKind } from '../../../data/careers';
import { Attr, PropNumberType } from '../../../data/props';
import { MainRoleData } from '../../../data/roleData';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';
import { PLAYER_CAMP } from '../camps';
import type { XY } from '../geometry/mathUtil';
import { type HeroRecord, type RoleInfoRecord, type SkillList, SpecialJob } from './roleRecord';
import { SceneObjectInfo, SceneObjectType } from './sceneObjectInfo';
import { SceneRoleBuffState } from './sceneRoleBuffState';
import { SceneRoleDieInfo } from './sceneRoleDieInfo';
import { isBasicAttack, SceneRoleInfoSkillCntlr, SkillOwnerType } from './sceneRoleInfoSkillCntlr';
import { SceneRoleLockCntlr } from './sceneRoleLockCntlr';
import { SceneRoleProps } from './sceneRoleProps';

type PropChangeHook = (info: SceneRoleInfo, prop: PropertyComplexInfo) => void;
type BuffStateHook = (info: SceneRoleInfo, state: SceneRoleBuffState) => void;

/** Enemies without a target move to this y, roles of the player to 0. */
const MARCH_TARGET_Y = 918;
const DEFAULT_HIT_MS = 300;
/** Battle level from which `isAwake` is true for scripts. Heroes awaken earlier: see `AWAKENED_MIN_BATTLE_LEVEL`. */
const SCRIPT_AWAKE_MIN_LEVEL = 6;

/** Parses "1#2:3#4" to [[1, 2], [3, 4]]. Other lists have the separators the other way round. */
const parseNumberGroups = (text: string | undefined): number[][] =>
  text ? text.split(':').map((group) => group.split('#').map((part) => Number(part) || 0)) : [];

/** Minimum diameter of giants, bosses and houses. */
const LARGE_BODY_DIAMETER = 80;

/** State of a role on the battlefield: attributes, skills, targets and buffs. `BattleSceneRole` shows it. */
export class SceneRoleInfo extends SceneObjectInfo<RoleInfoRecord> {
  readonly dataType = SkillOwnerType.role;
  /** An `AnimState`. */
  animState = 0;
  /** False while the role appears, and after the battle. */
  canUseSkill = true;
  /** True while a script or the player controls the role. */
  manualCtrl = false;
  skillInfo: SkillList | undefined;
  /** ID of the basic attack, or -1. */
  mainSkillId = -1;
  /** Level that the role reaches by cards during a battle. `roleLevel` is its level outside of battles. */
  battleLevel = 1;
  /** Called when the role dies or revives, before any events. */
  onAliveStateChange: (() => void) | null = null;
  private _propHook: PropChangeHook | null = null;
  private _buffStateHook: BuffStateHook | null = null;
  private _roleLevel = 1;
  private _aiType = 0;
  private _heroInfo: HeroRecord | undefined;
  private _props!: SceneRoleProps;
  private _skillInfoCntlr!: SceneRoleInfoSkillCntlr;
  private _lockCntlr!: SceneRoleLockCntlr;
  private _buffState!: SceneRoleBuffState;
  private _marchTarget: Point | null = null;
  private readonly _animNames = new Map<string, string>();
  private _dieEffects: number[] = [];
  // Numbers for the scripts of the role's skills, parsed when they are first read.
  private _qualityParams?: number[][];
  private _cardParams?: number[][];

  constructor() {
    super(SceneObjectType.role);
  }

  override parse(record: RoleInfoRecord): void {
    super.parse(record);
    const base = record.baseInfo;
    this.skillInfo = record.skillInfo;
    this._skillInfoCntlr = new SceneRoleInfoSkillCntlr(this);
    this._lockCntlr = new SceneRoleLockCntlr(this);
    this._heroInfo = record.heroInfo;
    this._aiType = base.aiType;
    this._lockCntlr.setSkillChooseTarget(base.atkTargetId);
    this._roleLevel = base.roleLevel || 1;
    this.battleLevel = base.battleLevel || 1;
    this.mainSkillId = record.skillInfo?.skillInfoList?.find(isBasicAttack)?.skillId ?? -1;
    this._props = new SceneRoleProps(record.propInfo.propValues, (prop, hasAliveStateChanged) => {
      if (hasAliveStateChanged) this.onAliveStateChange?.();
      this._propHook?.(this, prop);
    });
    this.setBaseValue(Attr.moveSpeed, record.defineData.maxSpeed);
    this.notifyInfoParsed();
    this._marchTarget = Point.create(base.x, this.campId === PLAYER_CAMP ? 0 : MARCH_TARGET_Y);
  }

  /** Creates the state of buffs. Called once after `parse`. */
  initRoleInfo(): void {
    this._buffState = this.buildBuffState();
  }
  protected buildBuffState(): SceneRoleBuffState {
    return new SceneRoleBuffState((state) => this._buffStateHook?.(this, state));
  }
  /** Hook for subclasses, called by `parse` when the attributes are set. */
  protected notifyInfoParsed(): void {}

  /** True if the role belongs to the player. */
  get isSelfCamp(): boolean {
    return this.campId === PLAYER_CAMP;
  }
  get heroId(): number {
    return this._heroInfo?.defineId ?? 0;
  }
  get heroEntityId(): number {
    return this._heroInfo?.id ?? 0;
  }
  get star(): number {
    return this._heroInfo?.star ?? 0;
  }
  get isMonster(): boolean {
    return (this._infoData?.defineData.monsterId ?? 0) > 0;
  }
  get isBoss(): boolean {
    return this._infoData?.defineData.refreshCfg?.kind === UnitKind.boss;
  }
  /** True for giants, bosses and houses. */
  get isLarge(): boolean {
    return this.radius >= LARGE_BODY_DIAMETER;
  }
  get roleJob(): number {
    return this._infoData?.defineData.roleJob ?? 0;
  }
  get isHouse(): boolean {
    return this.roleJob === SpecialJob.house;
  }
  get isLeader(): boolean {
    return this.roleJob === SpecialJob.leader;
  }
  get roleLevel(): number {
    return this._roleLevel;
  }
  get aiType(): number {
    return this._aiType;
  }
  get isAvatarSpn(): boolean {
    return this._infoData?.defineData.avatarType === 'spn';
  }
  /** Duration of the hit animation in ms. */
  get hitLastTime(): number {
    return this._infoData?.defineData.hitLastTime || DEFAULT_HIT_MS;
  }

  getPropInfo(id: number): PropertyComplexInfo {
    return this._props.get(id);
  }
  getPropValue(id: number): number {
    return this._props.get(id).value;
  }
  setBaseValue(id: number, value: number): void {
    this._props.get(id).setBaseValue(value);
  }
  forEachProp(visitor: (id: string, value: number) => void): void {
    this._props.forEach(visitor);
  }
  get hp(): number {
    return this._props.hp;
  }
  get maxHp(): number {
    return this.getPropValue(Attr.maxHp);
  }
  get atk(): number {
    return this.getPropValue(Attr.atk);
  }
  /** Armour, which is the attribute "defence". */
  get arm(): number {
    return this.getPropValue(Attr.def);
  }
  get shield(): number {
    return this.getPropValue(Attr.shield);
  }
  get specAtkRate(): number {
    return this.getPropValue(Attr.addSpecialAtk);
  }
  get atkSpeed(): number {
    return this.getPropValue(Attr.atkSpeed);
  }
  get attackRange(): number {
    return this.getPropValue(Attr.atkRange);
  }
  /** Distance at which the role finds targets. */
  get lookRange(): number {
    return this.getPropValue(Attr.findRange);
  }
  /** At least 5 % of the speed remain, however much the role is slowed. */
  get maxSpeed(): number {
    const prop = this._props.get(Attr.moveSpeed);
    return Math.max(prop.value, 0.05 * prop.getBaseValue());
  }
  /** Unlike `SceneHeroInfo.isAwake`, which means that a hero is deployed. */
  get isAwake(): boolean {
    return this.battleLevel >= SCRIPT_AWAKE_MIN_LEVEL;
  }
  isAlive(): boolean {
    return this._props.hp > 0;
  }

  /** Returns the extra damage against a job, or the reduction of its damage, in basis points. */
  getRepression(job: number, isAttack: boolean): number {
    const repression = this._infoData?.defineData.repression;
    const ratesByJob = isAttack ? repression?.damageAdd : repression?.damageReduce;
    return ratesByJob?.[job] ?? 0;
  }
  /** Parameters that scripts read as `_qualityParam_`. */
  get qualityParams(): number[][] {
    this._qualityParams ??= parseNumberGroups(this._infoData?.defineData.qualityParams);
    return this._qualityParams;
  }
  /** Parameters that scripts read as `_cardParam_`. */
  get cardParams(): number[][] {
    this._cardParams ??= parseNumberGroups(this._infoData?.defineData.cardParams);
    return this._cardParams;
  }
  /** Hook that changes the duration of harmful buffs. */
  getBadEffectTime(time: number): number {
    return time;
  }

  get skillInfoCntlr(): SceneRoleInfoSkillCntlr {
    return this._skillInfoCntlr;
  }
  /** Selects the role's targets. */
  get lockCntlr(): SceneRoleLockCntlr {
    return this._lockCntlr;
  }
  get lockTargetId(): number {
    return this._lockCntlr.getLockRole();
  }
  /** Sets a hook for property changes. Also called if a new calculation gives the same value. */
  setPropChangeHook(hook: PropChangeHook, thisArg: unknown): void {
    this._propHook = hook.bind(thisArg);
  }
  setBuffStateChangeHook(hook: BuffStateHook, thisArg: unknown): void {
    this._buffStateHook = hook.bind(thisArg);
  }
  getBuffState(): SceneRoleBuffState {
    return this._buffState;
  }
  /** Returns the animation that replaces this one, or the same name. */
  getAnimName(name: string): string {
    return this._animNames.get(name) || name;
  }
  /** Adds a death effect, by default instead of all previous ones. */
  addDieEffects(effect: number, clear = true): void {
    if (clear) this._dieEffects = [];
    this._dieEffects.push(effect);
  }

  override onDie(): void {
    super.onDie();
    this._lockCntlr.clear();
  }
  /** Removes a dead role from the possible targets. */
  onOtherRoleDie(roleId: number): void {
    if (roleId !== this.id) this._lockCntlr.clearLockRole(roleId);
  }
  /** Returns the position to which the role marches while it has no target. */
  getInitMovePos(): Point {
    this._marchTarget ??= new Point();
    return this._marchTarget;
  }
  buildDieInfo(): SceneRoleDieInfo {
    return new SceneRoleDieInfo(this);
  }

  override dispose(): void {
    this._props.dispose();
    this._buffState?.dispose();
    this._lockCntlr.dispose();
    this._skillInfoCntlr.dispose();
    this.onAliveStateChange = null;
    this._propHook = null;
    this._buffStateHook = null;
    this._marchTarget?.recover();
    this._marchTarget = null;
    super.dispose();
  }

  // All below is unused so far, meant for scripts that make a role follow another one or a click, or replace its
  // animations, and for special death effects.
  private _clickPoint: XY | null = null;
  private _followRoleId = 0;
  private _followDistance = 0;
  getHeroDefineInfo(): HeroRecord | undefined {
    return this._heroInfo;
  }
  /** Multiplies attributes that are shown in percent, and adds to all others. */
  changePercentProp(id: number, key: string, value: number): void {
    const prop = this._props.get(id);
    if (MainRoleData.getPropData(id)?.numberType === PropNumberType.PER_MILLION) prop.setParamA(key, value);
    else prop.setParamB(key, value);
  }
  get hasLockTarget(): boolean {
    return this.lockTargetId !== 0;
  }
  clearLockTarget(): void {
    this._lockCntlr.clearLockType();
  }

  remapAnim(reset: boolean, animationPairs: readonly (readonly [string, string])[]): void {
    if (reset) this._animNames.clear();
    for (const [name, replacement] of animationPairs)
      if (name && replacement) this._animNames.set(name, replacement);
  }
  get dieEffects(): readonly number[] {
    return this._dieEffects;
  }

  getClickPoint(): XY | null {
    return this._clickPoint;
  }
  setClickPoint(point: XY | null): void {
    this._clickPoint = point;
  }
  setFollowRoleId(id: number, distance: number): void {
    this._followRoleId = id;
    this._followDistance = distance;
  }
  getFollowRoleId(): number {
    return this._followRoleId;
  }
  getFollowDistance(): number {
    return this._followDistance;
  }
}

exposeToScripts(SceneRoleInfo, [
  'hp',
  'maxHp',
  'atk',
  'arm',
  'shield',
  'specAtkRate',
  'atkSpeed',
  'attackRange',
  'lookRange',
  'maxSpeed',
  'roleJob',
  'roleLevel',
  'battleLevel',
  'heroId',
  'star',
  'mainSkillId',
  'animState',
  'lockTargetId',
  'isSelfCamp',
  'isMonster',
  'isBoss',
  'isHouse',
  'isLeader',
  'isAwake',
  'manualCtrl',
  'hasLockTarget',
  'isAlive',
  'getPropValue',
  'getBuffState',
  'getInitMovePos',
  'qualityParams',
  'cardParams',
  'remapAnim',
  'getClickPoint',
  'setClickPoint',
  'setFollowRoleId',
  'getFollowRoleId',
  'getFollowDistance',
]);
