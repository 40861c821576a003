import { Point } from '../../../base/point';
import { MainRoleData } from '../../../data/roleData';
import { openToScripts } from '../../core/expression/scriptAccess';
import { PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';
import { PLAYER } from '../camps';
import type { XY } from '../geometry/mathUtil';
import { PROP_MAX_HP, RolePropStrTypes } from '../prop/rolePropTypes';
import {
  type HeroRecord,
  type RoleDefineData,
  type RoleInfoRecord,
  RoleJob,
  type SkillSection,
  SkillType,
} from './roleRecord';
import { SceneObjectInfo, SceneObjectType } from './sceneObjectInfo';
import { SceneRoleBuffState } from './sceneRoleBuffState';
import { SceneRoleDieInfo } from './sceneRoleDieInfo';
import { SceneRoleInfoSkillCntlr } from './sceneRoleInfoSkillCntlr';
import { SceneRoleLockCntlr } from './sceneRoleLockCntlr';

type PropChangeHook = (info: SceneRoleInfo, prop: PropertyComplexInfo) => void;
type BuffStateHook = (info: SceneRoleInfo, state: SceneRoleBuffState) => void;

const P = RolePropStrTypes;
/** Where a role without a target marches to. */
const MARCH_Y = 918;
const DEFAULT_HIT_TIME = 300;
const AWAKE_LEVEL = 6;
/** A percentage change of such a property scales it, of any other it is added. */
const PER_TEN_THOUSAND = 2;

const groupsOfNumbers = (text: string | undefined): number[][] =>
  text ? text.split(':').map((group) => group.split('#').map((part) => Number(part) || 0)) : [];

export class SceneRoleInfo extends SceneObjectInfo<RoleInfoRecord> {
  readonly dataType = 1;
  animState = 0;
  /** Off while the role is born, and after the battle. */
  canUseSkill = true;
  /** A script or the player moves the role. */
  manualCtrl = false;
  skillInfo: SkillSection | undefined;
  /** The normal attack, -1 without one. */
  mainSkillId = -1;
  battleLevel = 1;
  private _roleLevel = 1;
  private _aiType = 0;
  private _heroInfo: HeroRecord | undefined;
  private readonly _props = new Map<number, PropertyComplexInfo>();
  /** Property 3 as a plain number: every walk over roles asks for it. */
  private _hp = 0;
  private _skillCntlr!: SceneRoleInfoSkillCntlr;
  private _lockCntlr!: SceneRoleLockCntlr;
  private _buffState!: SceneRoleBuffState;
  private _initMovePos: Point | null = null;
  private readonly _animNames = new Map<string, string>();
  private readonly _dieEffects: number[] = [];
  private _propHook: PropChangeHook | null = null;
  private _propReceiver: unknown = null;
  private _buffHook: BuffStateHook | null = null;
  private _buffReceiver: unknown = null;
  private _lifeHook: (() => void) | null = null;
  private _qualityParams?: number[][];
  private _cardParams?: number[][];
  private _clickPoint: XY | null = null;
  private _followRoleId = 0;
  private _followDistance = 0;

  constructor() {
    super(SceneObjectType.role);
  }

  override parse(record: RoleInfoRecord): void {
    this._skillCntlr = new SceneRoleInfoSkillCntlr(this);
    this._lockCntlr = new SceneRoleLockCntlr(this);
    super.parse(record);
    const base = record.baseInfo;
    this.skillInfo = record.skillInfo;
    this._heroInfo = record.heroInfo;
    this._aiType = base.aiType;
    this._lockCntlr.setSkillChooseTarget(base.atkTargetId);
    this._roleLevel = base.roleLevel || 1;
    this.battleLevel = base.battleLevel || 1;
    this.mainSkillId =
      this.skillInfo?.skillInfoList?.find((skill) => skill.skillType === SkillType.normal && !skill.isPassive)
        ?.skillId ?? -1;
    this._props.clear();
    // Whole-number keys come in ascending order.
    for (const id of Object.keys(record.propInfo.propValues)) this.getPropInfo(Number(id));
    this.setBaseValue(P.moveSpeed, record.defineData.maxSpeed);
    this.notifyInfoParsed();
    this._initMovePos = Point.create(base.x, this.campId === PLAYER ? 0 : MARCH_Y);
  }

  initRoleInfo(): void {
    this._buffState = this.buildBuffState();
    this._buffState.updateChangeCallback(this.onBuffStateChange, this);
  }
  protected buildBuffState(): SceneRoleBuffState {
    return new SceneRoleBuffState();
  }
  protected notifyInfoParsed(): void {}

  override get campId(): number {
    return this._infoData?.baseInfo.campId ?? this._campId;
  }
  get isSelfCamp(): boolean {
    return this.campId === PLAYER;
  }
  override getDefineInfo(): RoleDefineData | null {
    return this._infoData?.defineData ?? null;
  }
  getHeroDefineInfo(): HeroRecord | undefined {
    return this._heroInfo;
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
    return this._infoData?.defineData.refreshCfg?.kind === 2;
  }
  get roleJob(): number {
    return this._infoData?.defineData.roleJob ?? 0;
  }
  get isHouse(): boolean {
    return this.roleJob === RoleJob.house;
  }
  get isLeader(): boolean {
    return this.roleJob === RoleJob.leader;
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
  get hitLastTime(): number {
    return this._infoData?.defineData.hitLastTime || DEFAULT_HIT_TIME;
  }

  get hp(): number {
    return this._hp;
  }
  get maxHp(): number {
    return this.getPropValue(PROP_MAX_HP);
  }
  get atk(): number {
    return this.getPropValue(P.atk);
  }
  get arm(): number {
    return this.getPropValue(P.def);
  }
  get shield(): number {
    return this.getPropValue(P.shield);
  }
  get specAtkRate(): number {
    return this.getPropValue(P.addSpecialAtk);
  }
  get atkSpeed(): number {
    return this.getPropValue(P.atkSpeed);
  }
  get attackRange(): number {
    return this.getPropValue(P.atkRange);
  }
  get lookRange(): number {
    return this.getPropValue(P.findRange);
  }
  /** However much a role is slowed, a twentieth of its speed is left. */
  get maxSpeed(): number {
    const prop = this.getPropInfo(P.moveSpeed);
    return Math.max(prop.value, 0.05 * prop.getBaseValue());
  }
  get isAwake(): boolean {
    return this.battleLevel >= AWAKE_LEVEL;
  }
  isAlive(): boolean {
    return this._hp > 0;
  }

  getPropInfo(id: number): PropertyComplexInfo {
    return this._props.get(id) ?? this.createProp(id);
  }
  getPropValue(id: number): number {
    return this.getPropInfo(id).value;
  }
  setBaseValue(id: number, value: number): void {
    this.getPropInfo(id).setBaseValue(value);
  }
  forEachProp(visitor: (id: string, value: number) => void): void {
    const ids = [...this._props.keys()].sort((a, b) => a - b);
    for (const id of ids) visitor(String(id), this.getPropValue(id));
  }
  changePercentProp(id: number, key: string, value: number): void {
    const prop = this.getPropInfo(id);
    if (MainRoleData.getPropData(id)?.numberType === PER_TEN_THOUSAND) prop.setParamA(key, value);
    else prop.setParamB(key, value);
  }

  /** What the role's job adds against another one, or takes off its blows; in ten-thousandths. */
  getRepression(job: number, isAttack: boolean): number {
    const repression = this._infoData?.defineData.repression;
    return (isAttack ? repression?.damageAdd?.[job] : repression?.damageReduce?.[job]) ?? 0;
  }
  get qualityParams(): number[][] {
    this._qualityParams ??= groupsOfNumbers(this._infoData?.defineData.qualityParams);
    return this._qualityParams;
  }
  get cardParams(): number[][] {
    this._cardParams ??= groupsOfNumbers(this._infoData?.defineData.cardParams);
    return this._cardParams;
  }
  getBadEffectTime(time: number): number {
    return time;
  }

  get skillInfoCntlr(): SceneRoleInfoSkillCntlr {
    return this._skillCntlr;
  }
  get lockCntlr(): SceneRoleLockCntlr {
    return this._lockCntlr;
  }
  get lockTargetId(): number {
    return this._lockCntlr.getLockRole();
  }
  get hasLockTarget(): boolean {
    return this.lockTargetId !== 0;
  }
  clearLockTarget(): void {
    this._lockCntlr.clearLockType();
  }
  getBuffState(): SceneRoleBuffState {
    return this._buffState;
  }

  setPropChangeHook(hook: PropChangeHook, receiver: unknown): void {
    this._propHook = hook;
    this._propReceiver = receiver;
  }
  setBuffStateChangeHook(hook: BuffStateHook, receiver: unknown): void {
    this._buffHook = hook;
    this._buffReceiver = receiver;
  }
  /** Called when the role dies or comes back to life, before anybody else hears of it. */
  setLifeChangeHook(hook: (() => void) | null): void {
    this._lifeHook = hook;
  }

  remapAnim(reset: boolean, pairs: readonly (readonly [string, string])[]): void {
    if (reset) this._animNames.clear();
    for (const [name, replacement] of pairs) if (name && replacement) this._animNames.set(name, replacement);
  }
  getAnimName(name: string): string {
    return this._animNames.get(name) || name;
  }
  addDieEffects(effect: number, clear = true): void {
    if (clear) this._dieEffects.length = 0;
    this._dieEffects.push(effect);
  }
  get dieEffects(): readonly number[] {
    return this._dieEffects;
  }

  override onDie(): void {
    super.onDie();
    this._lockCntlr.clear();
  }
  onOtherRoleDie(roleId: number): void {
    if (roleId !== this.id) this._lockCntlr.clearLockRole(roleId);
  }
  getInitMovePos(): Point {
    this._initMovePos ??= new Point();
    return this._initMovePos;
  }
  buildDieInfo(): SceneRoleDieInfo {
    return new SceneRoleDieInfo(this);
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

  override dispose(): void {
    for (const prop of this._props.values()) prop.dispose();
    this._props.clear();
    this._buffState?.dispose();
    this._lockCntlr.dispose();
    this._skillCntlr.dispose();
    this._propHook = this._buffHook = this._lifeHook = null;
    this._propReceiver = this._buffReceiver = null;
    this._hp = 0;
    this._initMovePos?.recover();
    this._initMovePos = null;
    super.dispose();
  }

  private createProp(id: number): PropertyComplexInfo {
    const prop = new PropertyComplexInfo(id, this.onPropChange, this);
    // Of a role that has left nothing is kept.
    if (!this._infoData) return prop;
    this._props.set(id, prop);
    const start = this._infoData.propInfo.propValues[id] ?? MainRoleData.getPropData(id)?.defaultValue;
    prop.setBaseValue(Number(start) || 0);
    return prop;
  }

  private onPropChange(prop: PropertyComplexInfo): void {
    if (prop.propKey === P.hp) {
      const lived = this._hp > 0;
      this._hp = prop.value;
      if (lived !== this._hp > 0) this._lifeHook?.();
    }
    this._propHook?.call(this._propReceiver, this, prop);
  }

  private onBuffStateChange(state: SceneRoleBuffState): void {
    this._buffHook?.call(this._buffReceiver, this, state);
  }
}

openToScripts(SceneRoleInfo, [
  ...[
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
  ],
  ...['roleJob', 'roleLevel', 'battleLevel', 'heroId', 'star', 'mainSkillId', 'animState', 'lockTargetId'],
  ...['isSelfCamp', 'isMonster', 'isBoss', 'isHouse', 'isLeader', 'isAwake', 'manualCtrl', 'hasLockTarget'],
  ...[
    'isAlive',
    'getPropValue',
    'getBuffState',
    'getInitMovePos',
    'qualityParams',
    'cardParams',
    'remapAnim',
  ],
  ...['getClickPoint', 'setClickPoint', 'setFollowRoleId', 'getFollowRoleId', 'getFollowDistance'],
]);
