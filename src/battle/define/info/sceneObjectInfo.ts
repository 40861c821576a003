import type { CampId } from '../../../base/ids';
import { Point } from '../../../base/point';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import { PLAYER_CAMP } from '../camps';
import { MathUtil, type XY } from '../geometry/mathUtil';

// Directions in degrees.
const DOWN = 90;
const UP = 270;
export const SceneObjectType = { role: 1, bullet: 2, avatarView: 3, snare: 4 } as const;

export interface SceneObjectBase {
  id: number;
  /** 1: player, 2: enemy. */
  campId: CampId;
  teamId?: number;
  x: number;
  y: number;
  // Direction of movement. By default, objects face down.
  vx?: number;
  vy?: number;
  /** Vertical offset, negative in the air. */
  z?: number;
  vz?: number;
  speed?: number;
  /** Depth offset in logic units. Moves the image closer to the viewer than its position. */
  deepOffset?: number;
}
/** Fields shared by the records of all objects on the field. */
export interface SceneObjectRecord {
  baseInfo: SceneObjectBase;
  defineData: { defineId: number; quality: number; height: number };
}

/**
 * Top of the player's half for `inSelfArea`, which no script uses so far. Fields are only 918 high by default, so that all
 * objects are in the enemy's half.
 */
const SELF_AREA_MIN_Y = 1836;

/** Logic state of an object on the field, independent of its view. */
export class SceneObjectInfo<R extends SceneObjectRecord = SceneObjectRecord> {
  z = 0;
  vz = 0;
  /** Added to the depth: objects with a higher depth are drawn later. */
  deepOffset = 0;
  /** Temporary value for rules that sort objects. */
  tmpSortData = 0;
  /** Variables that scripts store by name. On bullets and snares, the name includes the role's ID. */
  readonly shareObj = new Map<string, unknown>();
  /** Displayed position, which moves towards the logic position. */
  viewPos: Point | null = null;
  protected _infoData: R | null = null;
  protected _id = 0;
  protected _campId = 0 as CampId;
  protected _teamId = 0;
  protected _speed = 0;
  protected _direction = 0;
  protected readonly _position = new Point();
  protected readonly _velocity = new Point();

  constructor(readonly type: number) {}

  parse(record: R): void {
    const base = record.baseInfo;
    this._infoData = record;
    this._id = base.id;
    this._campId = base.campId;
    this._teamId = base.teamId || base.campId;
    this._position.setTo(base.x, base.y);
    // Only the direction of the movement matters, because `speed` is separate. By default, it is down.
    this._velocity.setTo(base.vx ?? 0, base.vy ?? 1);
    this.z = base.z ?? 0;
    this.vz = base.vz ?? 0;
    this._speed = base.speed ?? 0;
    this.deepOffset = base.deepOffset ?? 0;
    this.viewPos = this._position.clone();
    // Faces the other camp until the object turns.
    this._direction = this.campId === PLAYER_CAMP ? UP : DOWN;
  }

  /** Returns the record from which the object was created. */
  getInfoData(): R | null {
    return this._infoData;
  }
  /** Returns the values that all objects of this kind have in common. */
  getDefineInfo(): R['defineData'] | null {
    return this._infoData?.defineData ?? null;
  }
  getDefineId(): number {
    return this._infoData?.defineData.defineId ?? 0;
  }
  get id(): number {
    return this._id;
  }
  get campId(): CampId {
    return this._campId;
  }
  get teamId(): number {
    return this._teamId;
  }
  get quality(): number {
    return this._infoData?.defineData.quality ?? 0;
  }
  /** Diameter of the body, despite the name, which skill scripts use. */
  get radius(): number {
    return this._infoData?.defineData.height ?? 0;
  }

  get speed(): number {
    return this._speed;
  }
  setSpeed(value: number): void {
    this._speed = value;
  }

  /** Returns the mutable position. Changing it moves the object. */
  getPosition(): Point {
    return this._position;
  }
  getPosClone(): Point {
    return this._position.clone();
  }
  /** Moves the object immediately, including its view. */
  resetPos(x: number, y: number): void {
    this._position.setTo(x, y);
    this.viewPos ??= new Point();
    this.viewPos.setTo(x, y);
  }

  getVelocity(): Point {
    return this._velocity;
  }
  get faceRight(): boolean {
    return this._velocity.x > 0;
  }

  /** Degrees, clockwise from the right. */
  get dir(): number {
    return this._direction;
  }
  updateDir(angle: number): void {
    this._direction = angle;
  }
  /** Returns the direction of a position, in degrees. */
  countToTargetDir(point: XY): number {
    return MathUtil.getDisAngle(this._position.x, this._position.y, point.x, point.y);
  }
  /** Turns the object towards a position. */
  dirLookPos(point: XY): void {
    this._direction = this.countToTargetDir(point);
  }

  onDie(): void {
    this._speed = 0;
  }

  dispose(): void {
    this._infoData = null;
    this._direction = 0;
  }

  // All below is unused so far, meant for scripts that check on which half of the field an object is, or store values
  // in it.
  private readonly _centerPos = new Point();
  private readonly _editorPos = new Point();
  private _customParams?: Map<string, unknown>;
  /** Returns a reused point, valid until the next call. */
  getEditorPosition(): Point {
    return this._editorPos.copyFrom(this._position);
  }
  /** Returns a reused point, valid until the next call. */
  getCenterPosition(): Point {
    return this._centerPos.copyFrom(this._position);
  }
  changeFaceDir(): void {}

  get inSelfArea(): boolean {
    return this.campId === PLAYER_CAMP
      ? this._position.y >= SELF_AREA_MIN_Y
      : this._position.y < SELF_AREA_MIN_Y;
  }

  setCustomParam(key: string, value: unknown): void {
    this._customParams ??= new Map();
    this._customParams.set(`custom_param_${key}`, value);
  }
  getCustomParam(key: string): unknown {
    return this._customParams?.get(`custom_param_${key}`) || 0;
  }
}

exposeToScripts(
  Point,
  ['length', 'clone', 'setTo', 'copyFrom', 'add', 'sub', 'mul', 'dot', 'normalize'],
  ['x', 'y'],
);
exposeToScripts(SceneObjectInfo, [
  'id',
  'type',
  'campId',
  'teamId',
  'quality',
  'radius',
  'speed',
  'dir',
  'faceRight',
  'z',
  'inSelfArea',
  'getDefineId',
  'getPosition',
  'getPosClone',
  'getCenterPosition',
  'getVelocity',
  'countToTargetDir',
  'dirLookPos',
  'updateDir',
  'setCustomParam',
  'getCustomParam',
]);
