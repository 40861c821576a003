// Shared by the tavern and its gift dialog.

import { BartenderData } from '../../../data/featureData';
import type { GuestRow } from '../../../data/rows';
import type { UIObject } from '../../../engine/ui/uiObject';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { serviceOf } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** Service for the guests of the tavern, which it calls bartenders. */
export const bartenderService = () => serviceOf('BartenderService');
export const getGuests = (): GuestRow[] => BartenderData.showChessattendantCfg;
/** Returns the player's friendship with a guest, or null if there is none yet. */
const findFriendship = (id: number) => bartenderService().getBartenderCfgById(id);
/** Returns the table row with the cost, bonus and appearance of a friendship level. */
export const findLevelRow = (id: number, level: number) => BartenderData.getChessAttentantLvUpCfg(id, level);
export const getGuestLevel = (id: number): number => findFriendship(id)?.level ?? 1;
/** True if the guest's privilege is active: at the maximum level, or always if `unlockChapter` is negative. */
export const isAwake = ({ unlockChapter, id, maxLevel }: GuestRow): boolean =>
  // Level 0 instead of `getGuestLevel`, because guests without a friendship haven't even reached level 1.
  Number(unlockChapter) < 0 || (findFriendship(id)?.level ?? 0) >= maxLevel;

interface FriendshipUI {
  gp_favor: { visible: boolean };
  bar_favor: { max: number; value: number };
}
/** Shows the friendship progress of a guest. The bar is full at the maximum level. */
export function showFriendship({ gp_favor, bar_favor }: FriendshipUI, { id, maxLevel }: GuestRow): void {
  gp_favor.visible = maxLevel > 0;
  const level = getGuestLevel(id);
  const isMaxLevel = level >= maxLevel;
  // The maximum level has no cost, so its bar uses the one of the level before.
  const costLevel = isMaxLevel ? Math.max(1, maxLevel - 1) : level;
  const requiredExp = findLevelRow(id, costLevel)?.costNum ?? 1;
  bar_favor.max = requiredExp;
  bar_favor.value = isMaxLevel ? requiredExp : (findFriendship(id)?.exp ?? 0);
}

/** The animated character of a guest. Its appearance depends on the friendship level. */
export class GuestCharacter {
  private _name = '';
  private _suffix = '';
  private _character: AnimAvatarWrapper | null = null;

  constructor(private readonly _anchor: UIObject) {}
  /** Returns true if the guest or its appearance has changed. */
  show({ ani, id }: GuestRow): boolean {
    const suffix = findLevelRow(id, getGuestLevel(id))?.avatarChange ?? '';
    if (ani === this._name && suffix === this._suffix) return false;
    if (ani !== this._name) {
      this._character?.destroy();
      const container = this._anchor.displayObject;
      this._character = new AnimAvatarWrapper().setCharacter(
        ImagePathUtils.getAniSpinePath(ani),
        container.scaleX,
      );
      container.addChild(this._character);
    }
    this._name = ani;
    this._suffix = suffix;
    this.playIdle();
    return true;
  }
  private playIdle(): void {
    this._character?.loopAnim(`idle${this._suffix}`);
  }
  playOnce(anim: string): void {
    this._character?.playOnce(`${anim}${this._suffix}`, () => this.playIdle());
  }
  clear(): void {
    this._character?.destroy();
    this._character = null;
    this._name = this._suffix = '';
  }
}
