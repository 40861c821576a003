import type { AppEvent } from '../../../base/events';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import type { SceneHeroInfo } from '../../../battle/define/info/sceneHeroInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { RoleAvatar } from '../../avatar/roleAvatar';
import { BattleViewPlugin } from '../viewPlugin';

const LEVEL_UP_EFFECTS = 'res/battle/role/effect/hit/hit.json';
const AWAKEN_EFFECTS = 'res/battle/role/effect/tongyong/tongyong.json';
const AWAKENED_SCALE = 1.16;

/** Shows an effect on the roles of a hero that levels up, and enlarges those of awakened heroes. */
export class BattleLevelUpEffectPlugin extends BattleViewPlugin {
  private _effectCount = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BattleHeroEvent_hero_level_up', this.onLevelUp, this);
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
  }
  private onLevelUp({ data }: AppEvent<SceneHeroInfo>): void {
    const { heroId, campId, isAwaken } = data;
    for (const role of this._roleModel.aliveRolesOfCamp(campId)) {
      if (role.getInfo().heroId !== heroId) continue;
      this.dispatcher.fire('EE_afterBuffAdded', {
        entityId: `growth_${++this._effectCount}`,
        avatarType: 'spn',
        avatarPath: isAwaken ? AWAKEN_EFFECTS : LEVEL_UP_EFFECTS,
        aniName: isAwaken ? 'qizi_shangzhen' : 'boost',
        targetRoleId: role.getInfo().id,
        targetRoleLayer: 'layer_aboveRole',
        autoDel: true,
      });
      if (isAwaken) this.enlarge(role);
    }
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { campId, heroId } = data.sceneRole.getInfo();
    if (campId === PLAYER_CAMP && heroId > 0 && this._heroModel.getHero(heroId)?.isAwaken)
      this.enlarge(data.sceneRole);
  }
  private enlarge(role: BattleSceneRole): void {
    const avatar = role.getAvatarProxy();
    const character = avatar instanceof RoleAvatar ? avatar.getLayer('layer_role') : null;
    if (character) character.scaleX = character.scaleY = AWAKENED_SCALE;
  }
}
