// Which tactic of the team makes room for another one.

import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../services/featureService';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { TacticsUpForamtionBinder, TacticsUpForamtionMain } from '../../ui/TacticsUpForamtion';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showSlot, tactics } from './cells';
import { deploy, replaced, tip } from './deploy';

const USER = 1;

export class TacticsUpForamtionCntlr extends PopupCntlr<TacticsUpForamtionMain, TacticsInfo> {
  private _player: AnimAvatarWrapper | null = null;

  constructor() {
    super(TacticsUpForamtionMain, { binder: TacticsUpForamtionBinder });
  }
  private get slots() {
    const { ui } = this;
    return [ui.sp_skill0, ui.sp_skill1, ui.sp_skill2];
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.slots.forEach((cell, i) => {
      cell.onClick(() => this.onSlot(i));
    });
  }
  protected override onShow(): void {
    const list = tactics().battleTacticsList;
    this.slots.forEach((cell, i) => {
      showSlot(cell, list[i]);
    });
    const path = ImagePathUtils.getAniSpinePath(`fashion${serviceOf(USER).useFashionId || 0}`);
    this._player = new AnimAvatarWrapper().setAnimAvatar('spn', path, 'idle');
    this.ui.loader_avatar.displayObject.addChild(this._player);
  }
  protected override onHide(): void {
    this._player?.destroy();
    this._player = null;
  }
  private onSlot(index: number): void {
    this.slots.forEach((cell, i) => {
      cell.selected = i === index;
    });
    const { tacticsInfo, unlock, unlockTips } = tactics().battleTacticsList[index];
    if (!unlock) tip(unlockTips);
    else if (tacticsInfo)
      deploy(replaced(tacticsInfo.id, this._data.id), (result) => {
        this.closeMe();
        if (result === 0) tip('上阵成功');
      });
  }
}
export const TacticsUpForamtionModule = screenModule(TacticsUpForamtionCntlr);
