// What the two screens about the tavern's guests have in common.

import { BartenderData } from '../../../data/featureData';
import type { BarGuestSettingRow } from '../../../data/rows';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { UIProgressBar } from '../../../engine/ui/uiProgressBar';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { serviceOf } from '../../framework/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const bartenderService = () => serviceOf('BartenderService');
export const guests = (): BarGuestSettingRow[] => BartenderData.showChessattendantCfg;
export const levelOf = (id: number): number => bartenderService().getBartenderCfgById(id)?.level ?? 1;
export const isAwake = ({ unlockChapter, id, maxLevel }: BarGuestSettingRow): boolean =>
  Number(unlockChapter) < 0 || (bartenderService().getBartenderCfgById(id)?.level ?? 0) >= maxLevel;

interface FavourUI {
  gp_favor: UIObject;
  bar_favor: UIObject;
}
/** Shows how much a guest likes the player. At the top level the bar stays full. */
export function showFavour({ gp_favor, bar_favor }: FavourUI, { id, maxLevel }: BarGuestSettingRow): void {
  gp_favor.visible = maxLevel > 0;
  const level = levelOf(id);
  const top = level >= maxLevel;
  const needed =
    BartenderData.getChessAttentantLvUpCfg(id, top ? Math.max(1, maxLevel - 1) : level)?.costNum ?? 1;
  const progress = bar_favor as UIProgressBar;
  progress.max = needed;
  progress.value = top ? needed : (bartenderService().getBartenderCfgById(id)?.exp ?? 0);
}

/** The figure of a guest. Its looks may change with its friendship. */
export class GuestFigure {
  private _name = '';
  private _suffix = '';
  private _figure: AnimAvatarWrapper | null = null;

  constructor(private readonly _place: UIObject) {}
  /** Answers whether another guest, or another look of the same one, is shown now. */
  show({ ani, id }: BarGuestSettingRow): boolean {
    const suffix = BartenderData.getChessAttentantLvUpCfg(id, levelOf(id))?.avatarChange ?? '';
    if (ani === this._name && suffix === this._suffix) return false;
    if (ani !== this._name) {
      this._figure?.destroy();
      const place = this._place.displayObject;
      this._figure = new AnimAvatarWrapper().setFigure(ImagePathUtils.getAniSpinePath(ani), place.scaleX);
      place.addChild(this._figure);
    }
    this._name = ani;
    this._suffix = suffix;
    this.rest();
    return true;
  }
  private rest(): void {
    this._figure?.playAnim(`idle${this._suffix}`, true);
  }
  move(anim: string): void {
    this._figure?.playAnim(`${anim}${this._suffix}`, false, () => this.rest());
  }
  clear(): void {
    this._figure?.destroy();
    this._figure = null;
    this._name = this._suffix = '';
  }
}
