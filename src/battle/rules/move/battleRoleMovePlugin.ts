import type { AppEvent } from '../../../base/events';
import { HashMap } from '../../../base/hashMap';
import type { SceneRoleBuffState } from '../../define/info/sceneRoleBuffState';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';
import { type MoveStep, ROLE_MOVES } from './roleMoves';

export interface MoveRequest {
  /** Role that causes the move. */
  fromRole: BattleSceneRole;
  /** Role that is moved. */
  sourceRoleId: number;
  moveType: number;
  /** Parameters of the move: see `roleMoves.ts`. */
  moveParam: unknown[];
}
const LOCK_KEY = 'roleMove';

/** Runs the forced moves, at most one per role. Meanwhile, the role doesn't start to walk by itself. */
export class BattleRoleMovePlugin extends BattlePluginModels {
  private readonly _activeMoves = new HashMap<number, { role: BattleSceneRole; step: MoveStep }>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BRLE_roleMove', this.onMove, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('RE_roleDead', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleBuffStateChange', this.onBuffStateChange, this);
  }

  private onMove({ data }: AppEvent<MoveRequest>): void {
    const { fromRole, sourceRoleId: movedRoleId, moveType, moveParam } = data;
    const role = this._roleModel.getAliveRoleById(movedRoleId);
    const createMove = ROLE_MOVES[moveType];
    if (!role || !createMove || this._activeMoves.get(movedRoleId)) return;
    const info = role.getInfo();
    const state = info.getBuffState();
    // Houses can't be moved.
    if (info.isHouse || !state.canMove()) return;
    const isMovedByEnemy = fromRole.getInfo().campId !== info.campId;
    const resistsEnemies = state.isImmuneControl() || state.isInvincible() || state.isUnTeleport();
    if (isMovedByEnemy && resistsEnemies) return;
    const step = createMove(role, moveParam as never, this.model);
    if (!step) return;
    state.move.setLock(LOCK_KEY, true);
    this._activeMoves.set(movedRoleId, { role, step });
  }
  private onTick(): void {
    if (this._activeMoves.size === 0) return;
    const dt = this._clockModel.getDeltTime();
    this._activeMoves.forEach((roleId, { step }) => {
      if (step(dt)) this.endMove(roleId);
    });
  }
  private onRoleDeadOrRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.endMove(data.sceneRole.getInfo().id);
  }
  private onBuffStateChange({
    data,
  }: AppEvent<{ sceneRoleId: number; buffState: SceneRoleBuffState }>): void {
    if (!data.buffState.canMove()) this.endMove(data.sceneRoleId);
  }
  private endMove(roleId: number): void {
    const move = this._activeMoves.get(roleId);
    if (!move) return;
    this._activeMoves.remove(roleId);
    const info = move.role.getInfo();
    // Dead roles keep the lock, because they don't move any more.
    if (info.isAlive()) info.getBuffState().move.setLock(LOCK_KEY, false);
  }

  override dispose(): void {
    super.dispose();
    this._activeMoves.forEach((roleId) => {
      this.endMove(roleId);
    });
  }
}
