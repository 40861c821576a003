import { PointUtils } from '../../base/pointUtils';
import { randArray } from '../../base/randomUtil';
import type { ScriptNode } from '../core/timeline/actionBase';
import type { ActionRunStack } from '../core/timeline/runStack';
import { type SelectTargetData, TargetFilter } from '../define/actions';
import { BattleLog } from '../define/battleLog';
import { type BaseCollider, ColliderFactory, ColliderType } from '../define/geometry/colliders';
import type { XY } from '../define/geometry/mathUtil';
import { SpecialJob } from '../define/info/roleRecord';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import { TargetReason } from '../define/info/sceneRoleLockCntlr';
import { BattleSceneRole } from '../define/object/battleSceneRole';
import { BattleAction, positionOf } from './battleAction';

const toList = (role: BattleSceneRole | undefined): BattleSceneRole[] => (role ? [role] : []);

const INCLUDE_HOUSES = 1;
const SORT_RANDOMLY = 1;

/** Selects roles by a filter and an area, up to a maximum count. Snares and range checks use it, too. */
export class SelectTargetAction extends BattleAction<SelectTargetData> {
  /** Value of `maxTargetCount` in the last run. Direct calls of `doSelectTarget` use it, too, or no limit before a run. */
  private _limit: number | undefined;

  constructor(node: ScriptNode<SelectTargetData>) {
    super(node);
    // Compiles the fields that can contain expressions.
    this.initCfgExps([
      'positionBaseVarName',
      'varName',
      'maxTargetCount',
      'targetFilterType',
      'game_targetFilterHouseType',
      'selfRoleRadius',
    ]);
    const lines = (this.data.excludeRoleList ?? '').split(/\r?\n/).map((line) => line.trim());
    this.initCfgArray(
      'exclude',
      lines.filter((line) => line !== ''),
    );
    this.initCfgArray('areaParam', this.data.areaParam);
    this.initCfgArray('offsetXY', this.data.offsetXY);
  }

  override runLogic(_stack: ActionRunStack): void {
    const existingList = this.getExpValue<BattleSceneRole[]>('varName');
    this._limit = this.getExpValue('maxTargetCount');
    const targets = this.prepareList(existingList);
    try {
      this.doSelectTarget(targets);
    } catch (error) {
      BattleLog.e(`${this.__DEBUG_getSkillInfo()}\n${error}`);
    }
    if (this.data.forceChangeAtkTarget !== true || targets.length !== 1) return;
    const source = this.source.getInfo();
    const target = targets[0].getInfo();
    if (target.campId !== source.campId) source.lockCntlr.setSkillChooseTarget(target.id);
  }

  /** Returns the list in the script's variable `varName`. Creates it if the variable isn't set. */
  private prepareList(existingList: unknown): BattleSceneRole[] {
    const { varName, keepExistRole } = this.data;
    if (Array.isArray(existingList)) {
      if (keepExistRole !== true) existingList.length = 0;
      return existingList;
    }
    const newList: BattleSceneRole[] = [];
    this.setExpValue('varName', varName, newList);
    return newList;
  }

  /**
   * Adds the selected roles to `out`. The area is around `base`, by default around the position that the script names.
   */
  doSelectTarget(out: BattleSceneRole[] = [], base?: unknown): BattleSceneRole[] {
    const { data } = this;
    const center = base ?? this.getExpValue('positionBaseVarName');
    const filter = Number(this.getExpValue('targetFilterType'));
    const includeHouses = Number(this.getExpValue('game_targetFilterHouseType')) === INCLUDE_HOUSES;
    const centerPosition = positionOf(center);
    if (!centerPosition) {
      this.logError(`select target targetPos not support! ${data.positionBaseVarName},`);
      console.error('targetPos:', center);
      return out;
    }
    const areaParam = this.getExpArray<number>('areaParam');
    const [offsetX, offsetY] = this.getExpArray<number | undefined>('offsetXY');
    // `|| 0` also replaces missing offsets and NaN.
    const point = { x: centerPosition.x + (offsetX || 0), y: centerPosition.y + (offsetY || 0) };
    const isInRange = this.createRangeCheck(point, areaParam);

    const roles = this.filterRoles(filter, includeHouses, this.source.getInfo()).filter(isInRange);
    const limit = Number(this._limit);
    const exceedsLimit = limit > 0 && roles.length > limit;
    if (exceedsLimit) this.sort(roles, point);
    let remainingCount = exceedsLimit ? limit : roles.length;
    for (const role of roles) {
      if (remainingCount <= 0) break;
      if (out.includes(role)) continue;
      out.push(role);
      remainingCount--;
    }
    return out;
  }

  /** Returns a function that checks whether a role is in the area, and not excluded. */
  private createRangeCheck(point: XY, areaParam: number[]): (role: BattleSceneRole) => boolean {
    const excludedRoles = this.getExpArray('exclude').flat();
    // Roles within this distance of the source are selected even if they are outside the area.
    const selfRadius = this.getExpValue<number>('selfRoleRadius') ?? 0;
    const source = this.source.getInfo();
    const area = getAreaCollider(Number(this.data.areaType), point, areaParam, source.dir);
    return (role) => {
      if (excludedRoles.includes(role)) return false;
      const position = role.getInfo().getPosition();
      const isInSelfRadius =
        selfRadius > 0 && PointUtils.distance2(position, source.getPosition()) <= selfRadius * selfRadius;
      return isInSelfRadius || !area || area.containsXY(position.x, position.y);
    };
  }

  private filterRoles(
    filter: number,
    includeHouses: boolean,
    source: SceneRoleInfo,
  ): readonly BattleSceneRole[] {
    const roles = this.model.getModel('roleModel');
    // For bewitched roles, allies are enemies and the other way round.
    const isBewitched = source.getBuffState().bewitch.isLock();
    if (filter === TargetFilter.lockTarget) return toList(roles.getAliveRoleById(source.lockTargetId));
    if (filter === TargetFilter.ownHouse || filter === TargetFilter.enemyHouse) {
      const isOwnHouse = (filter === TargetFilter.ownHouse) !== isBewitched;
      return toList(isOwnHouse ? roles.getHouse(source.campId) : roles.getHouseEnemy(source.campId));
    }
    return roles.aliveRoles().filter((role) => {
      const info = role.getInfo();
      if (!info.isAlive() || (info.roleJob === SpecialJob.house && !includeHouses)) return false;
      const isAlly = (info.teamId === source.teamId) !== isBewitched;
      switch (filter) {
        case TargetFilter.enemies:
          return !isAlly && info !== source;
        case TargetFilter.enemiesNotAttacked:
          return (
            !isAlly && info !== source && info.id !== source.lockCntlr.getLockId(TargetReason.currentAttack)
          );
        case TargetFilter.alliesAndSelf:
          return isAlly;
        case TargetFilter.allies:
          return isAlly && info !== source;
        case TargetFilter.all:
          return info !== source;
        default:
          return false;
      }
    });
  }

  /** Sorts by the property that the script names, then by hit points and distance. Equal roles keep their order. */
  private sort(roles: BattleSceneRole[], point: XY): void {
    const { sortType, sortPropName, propLowFirst, hpPercentLowFirst, nearFirst } = this.data;
    if (Number(sortType) === SORT_RANDOMLY) {
      randArray(roles, () => this.model.random());
      return;
    }
    const sortsByProp = sortPropName !== undefined && sortPropName !== '' && propLowFirst !== undefined;
    const propId = sortsByProp ? Number(sortPropName) : null;
    // Keys are negated for a descending order, and 0 if the script doesn't sort by them.
    const keys = roles.map((role) => {
      const info = role.getInfo();
      return {
        role,
        prop: propId === null ? 0 : info.getPropValue(propId) * (propLowFirst ? 1 : -1),
        hp: hpPercentLowFirst === undefined ? 0 : (info.hp / info.maxHp) * (hpPercentLowFirst ? 1 : -1),
        distance: PointUtils.distance2(info.getPosition(), point) * (nearFirst === false ? -1 : 1),
      };
    });
    keys.sort((a, b) => a.prop - b.prop || a.hp - b.hp || a.distance - b.distance);
    for (const [i, { role }] of keys.entries()) roles[i] = role;
  }
}

/** Returns a shared collider with the shape of the area, valid until the next call, or null for the whole field. */
function getAreaCollider(type: number, point: XY, params: number[], dir: number): BaseCollider | null {
  const { circle, rect, sector } = ColliderFactory.me;
  if (type === ColliderType.circle) {
    const [radius = 0] = params;
    return circle.setOwner(point).setData(radius);
  }
  if (type === ColliderType.rect) {
    const [length = 0, width = 0] = params;
    // The rectangle starts at the point. The pivot is the middle of its near edge.
    return rect.setOwner(point).setData(length, width, dir, /* pivotX */ 0, /* pivotY */ width / 2);
  }
  if (type === ColliderType.sector) {
    const [radius = 0, angle = 0] = params;
    return sector.setOwner(point).setData(dir - angle / 2, dir + angle / 2, radius);
  }
  return null;
}

export const isRole = (value: unknown): value is BattleSceneRole =>
  value instanceof BattleSceneRole && !value.hasDisposed();
