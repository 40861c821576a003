import { FashionData } from '../../../data/featureData';
import { HeroCharacter } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { heroTacticsService, showTacticSlot } from '../../comp/tacticsCells';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { TacticsUpForamtionBinder, TacticsUpForamtionMain } from '../../ui/TacticsUpForamtion';
import { showPlainToast } from '../../utils/toasts';
import { buildTacticIdsReplacing, deployTactics } from './deploy';

const CHARACTER_SCALE = 1.3;

/** The dialog in which the player selects the tactic of the team to replace. (`Foramtion` is a formation.) */
export class TacticsUpForamtionCntlr extends PopupCntlr<TacticsUpForamtionMain, TacticsInfo> {
  private _character!: HeroCharacter;

  constructor() {
    super(TacticsUpForamtionMain, { binder: TacticsUpForamtionBinder });
  }
  private get slots() {
    const { ui } = this;
    return [ui.sp_skill0, ui.sp_skill1, ui.sp_skill2];
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._character = new HeroCharacter(this.ui.loader_avatar, CHARACTER_SCALE);
    this.slots.forEach((cell, i) => {
      cell.onClick(() => this.onSlotClick(i));
    });
  }
  protected override onShow(): void {
    const tacticSlots = heroTacticsService().battleTacticsList;
    this.slots.forEach((cell, i) => {
      showTacticSlot(cell, tacticSlots[i]);
    });
    const fashion = FashionData.getFashionBasicSetting(serviceOf('UserDataService').useFashionId);
    this._character.showAvatar((fashion ?? FashionData.fashionBasicSettings[0]).avatar);
  }
  protected override onHide(): void {
    this._character.clear();
  }
  private onSlotClick(index: number): void {
    this.slots.forEach((cell, i) => {
      cell.selected = i === index;
    });
    const { tacticsInfo, unlock, unlockTips } = heroTacticsService().battleTacticsList[index];
    if (!unlock) {
      showPlainToast(unlockTips);
      return;
    }
    if (!tacticsInfo) return; // Never empty, because this dialog only opens if no slot is free.
    const close = this.closeCallback();
    deployTactics(buildTacticIdsReplacing({ oldId: tacticsInfo.id, newId: this._data.id }), (result) => {
      close();
      if (result === 0) showPlainToast('上阵成功');
    });
  }
}
export const TacticsUpForamtionModule = screenModule(TacticsUpForamtionCntlr);
