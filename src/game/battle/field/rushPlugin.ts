import type { AppEvent } from '../../../base/events';
import { RoleMove } from '../../../battle/define/actions';
import { isSceneObject } from '../../../battle/define/object/sceneObjects';
import type { MoveRequest } from '../../../battle/rules/move/battleRoleMovePlugin';
import { BattleViewPlugin, findNode } from '../viewPlugin';

const EFFECTS_PATH = 'res/battle/role/effect/tactics/tactics.json';
/** Length of the streak in its file, in px. */
const STREAK_LENGTH = 100;

/** Shows a streak of wind when a role rushes at a target, because it hits the target before it arrives. */
export class BattleRushPlugin extends BattleViewPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRLE_roleMove', this.onMove, this);
  }
  private onMove({ data }: AppEvent<MoveRequest>): void {
    const { moveType, sourceRoleId, moveParam } = data;
    const target: unknown = moveParam[0];
    if (moveType !== RoleMove.dashToTarget || !isSceneObject(target)) return;
    const source = findNode(this._roleModel.getAliveRoleById(sourceRoleId));
    const destination = findNode(target);
    if (this.isInBackground || !source || !destination) return;
    const [dx, dy] = [destination.x - source.x, destination.y - source.y];
    this.playOnce(EFFECTS_PATH, 'rush', (streak) => {
      [streak.x, streak.y] = [source.x, source.y];
      streak.rotation = (Math.atan2(dy, dx) * 180) / Math.PI;
      streak.scaleX = Math.hypot(dx, dy) / STREAK_LENGTH;
      this.ui.addBattleSceneView('role_belowBattleArea', streak);
    });
  }
}
