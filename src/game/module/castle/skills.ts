// Two dialogs: the next level of a house skill, and the cards that a camp unlocks for a price.

import { BonusWrapper } from '../../../base/bonus';
import { BattleRogueData } from '../../../data/cardData';
import { CastleData } from '../../../data/castleData';
import { FeatureId } from '../../../data/features';
import type { BuildingUnlockRow } from '../../../data/rows';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { CC_CostComp } from '../../comp/common/amounts';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList } from '../../comp/rewardList';
import { showSuccessToast } from '../../comp/successEffects';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { CastleUnlockSkillBinder, CastleUnlockSkillMain } from '../../ui/CastleUnlockSkill';
import { CastleUpgradeSkillBinder, CastleUpgradeSkillMain } from '../../ui/CastleUpgradeSkill';
import { setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil } from '../../utils/costs';
import { showPlainToast } from '../../utils/toasts';
import { castleService, formatSkillText, getSkillIcon, getSkillLevel } from './skillRows';

/** The dialog with the next level of a house skill. */
export class CastleUpgradeSkillCntlr extends PopupCntlr<CastleUpgradeSkillMain, BuildingUnlockRow> {
  constructor() {
    super(CastleUpgradeSkillMain, { binder: CastleUpgradeSkillBinder });
  }
  private get cost(): string {
    return CastleData.getBaseSkillLevelCfg(getSkillLevel(this._data))?.levelCost ?? '';
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    // In this dialog, `btn_battle` is the upgrade button.
    this.ui.btn_battle.onClick(this.onLevelUp, this);
  }
  private onLevelUp(): void {
    if (getSkillLevel(this._data) >= castleService().skillMaxLv) {
      showPlainToast('已满级');
      return;
    }
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(this.cost);
    if (isMaterialMissing) return;
    castleService().levelUpSkill(this._data.id, () => showSuccessToast('升级成功'));
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const { ui, _data: row, cost } = this;
    const level = getSkillLevel(row);
    ui.lb_curr.text = formatSkillText(row, level);
    ui.lb_next.text = formatSkillText(row, level + 1);
    ui.img_camp.url = getSkillIcon(row);
    ui.sp_check.visible = cost !== '';
    if (cost) CC_CostComp.of(ui.sp_check).setCost(cost);
    const isMaxLevel = cost === '';
    setButtonAvailable(ui.btn_battle, !isMaxLevel && MatNotEnoughUtil.checkMatEnough(cost));
  }
}
export const CastleUpgradeSkillModule = screenModule(CastleUpgradeSkillCntlr, [
  ['CastleService', 'CASTLE_INFO_UPGRADE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);

/** The dialog with the cards that a camp unlocks for a price. */
export class CastleUnlockSkillCntlr extends PopupCntlr<CastleUnlockSkillMain, BuildingUnlockRow> {
  constructor() {
    super(CastleUnlockSkillMain, { binder: CastleUnlockSkillBinder });
  }
  protected override onBindGCompents(): void {
    super.onBindGCompents();
    bindBattleComponents();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.btn_unlock.onClick(() => {
      const { id, unlockCost } = this._data;
      const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(unlockCost);
      if (isMaterialMissing) {
        // The player now leaves to get the material, so close the screen below, too.
        this.closeMe();
        GameModuleMgr.me.closeModule(FeatureId.CastleUpgrade);
        return;
      }
      const close = this.closeCallback();
      castleService().CampSkillUnlock(id, () => {
        showPlainToast('解锁成功');
        close();
      });
    });
  }
  protected override onShow(): void {
    createRewardList(this.ui.list).refresh(BonusWrapper.parseOrEmpty(this._data.unlockCost).getAllBonuses());
    setButtonAvailable(this.ui.btn_unlock, MatNotEnoughUtil.checkMatEnough(this._data.unlockCost));
    const cfg = BattleRogueData.getRogueOptionCfg(this._data.rogueCardId);
    const card = B_BattleRoguelikeItem.createInstance();
    if (!cfg || !card) return;
    card.cntlr.refresh({ cfg, isSuggest: false });
    // Contains no other card, because the UI is created again each time the dialog opens.
    this.ui.sp_item.addChild(card);
  }
}
export const CastleUnlockSkillModule = screenModule(CastleUnlockSkillCntlr);
