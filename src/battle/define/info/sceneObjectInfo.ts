import type { CampId } from '../../../base/ids';
import { Point } from '../../../base/point';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import { PLAYER } from '../camps';
import { MathUtil, type XY } from '../geometry/mathUtil';

export const SceneObjectType = { role: 1, bullet: 2, avatarView: 3, snare: 4 } as const;

export interface SceneObjectBase {
  id: number;
  /** 1 the player's, 2 the enemy's. */
  campId: CampId;
  teamId?: number;
  x: number;
  y: number;
  vx?: number;
  vy?: number;
  z?: number;
  vz?: number;
  speed?: number;
  deepOffset?: number;
}
/** The members that all records of things on the field share. */
export interface SceneObjectRecord {
  baseInfo: SceneObjectBase;
  defineData: { defineId: number; quality: number; height: number };
}

const SELF_AREA_Y = 1836;

/** The logic state of a thing on the field. It keeps the record it was made from, and never touches a view. */
export class SceneObjectInfo<R extends SceneObjectRecord = SceneObjectRecord> {
  z = 0;
  vz = 0;
  deepOffset = 0;
  /** Scratch number of rules that sort. */
  tmpSortData = 0;
  /** Variables that scripts leave here by their name; on bullets and snares each role has its own. */
  readonly shareObj = new Map<string, any>();
  /** Where the view draws it, on the way to the position. */
  viewPos: Point | null = null;
  protected _infoData: R | null = null;
  protected _id = 0;
  protected _campId = 0 as CampId;
  protected _teamId = 0;
  protected _speed = 0;
  protected _dir = 0;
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
    this._velocity.setTo(base.vx ?? 0, base.vy ?? 1);
    this.z = base.z ?? 0;
    this.vz = base.vz ?? 0;
    this._speed = base.speed ?? 0;
    this.deepOffset = base.deepOffset ?? 0;
    this.viewPos = this._position.clone();
    this._dir = this.campId === PLAYER ? 270 : 90;
  }

  getInfoData(): R | null {
    return this._infoData;
  }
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
  get radius(): number {
    return this._infoData?.defineData.height ?? 0;
  }

  get speed(): number {
    return this._speed;
  }
  setSpeed(value: number): void {
    this._speed = value;
  }

  /** The point itself: changing it moves the object. */
  getPosition(): Point {
    return this._position;
  }
  getPosClone(): Point {
    return this._position.clone();
  }
  /** Moves it at once, on the screen too. */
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

  get dir(): number {
    return this._dir;
  }
  updateDir(angle: number): void {
    this._dir = angle;
  }
  countToTargetDir(point: XY): number {
    return MathUtil.getDisAngle(this._position.x, this._position.y, point.x, point.y);
  }
  dirLookPos(point: XY): void {
    this._dir = this.countToTargetDir(point);
  }

  onDie(): void {
    this._speed = 0;
  }

  dispose(): void {
    this._infoData = null;
    this._dir = 0;
  }

  // Unused so far: for scripts that ask on whose half of the field a thing is, or mark it to find
  // it again.
  private readonly _centerPos = new Point();
  private readonly _editorPos = new Point();
  private _customParams?: Map<string, any>;
  /** Valid until the next call. */
  getEditorPosition(): Point {
    return this._editorPos.copyFrom(this._position);
  }
  /** Valid until the next call. */
  getCenterPosition(): Point {
    return this._centerPos.copyFrom(this._position);
  }
  changeFaceDir(): void {}

  get inSelfArea(): boolean {
    return this.campId === PLAYER ? this._position.y >= SELF_AREA_Y : this._position.y < SELF_AREA_Y;
  }

  setCustomParam(key: string, value: any): void {
    this._customParams ??= new Map();
    this._customParams.set(`custom_param_${key}`, value);
  }
  getCustomParam(key: string): any {
    return this._customParams?.get(`custom_param_${key}`) || 0;
  }
}

exposeToScripts(
  Point,
  ['length', 'clone', 'setTo', 'copyFrom', 'add', 'sub', 'mul', 'dot', 'normalize'],
  ['x', 'y'],
);
exposeToScripts(SceneObjectInfo, [
  ...['id', 'type', 'campId', 'teamId', 'quality', 'radius', 'speed', 'dir', 'faceRight', 'z', 'inSelfArea'],
  ...['getDefineId', 'getPosition', 'getPosClone', 'getCenterPosition', 'getVelocity'],
  ...['countToTargetDir', 'dirLookPos', 'updateDir', 'setCustomParam', 'getCustomParam'],
]);
