import { FeatureId } from '../../../data/features';
import { bindBattleComponents } from '../../battle/hud/binder';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { RogueSkillInfo } from '../../services/battle/towerServices';
import {
  BattleRogueSkillBinder,
  type BattleRogueSkillItem,
  BattleRogueSkillMain,
} from '../../ui/BattleRogueSkill';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const battleRogueSkillService = () => serviceOf('BattleRogueSkillService');

/** The dialog with the cards that a career can use in battles. */
export class BattleRogueSkillCntlr extends PopupCntlr<BattleRogueSkillMain, number> {
  private _cardList!: CL_ListComp<RogueSkillInfo, BattleRogueSkillItem>;

  constructor() {
    super(BattleRogueSkillMain, { binder: BattleRogueSkillBinder });
  }
  protected override onBindGCompents(): void {
    super.onBindGCompents();
    bindBattleComponents();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._cardList = createVirtualList(this.ui.list, (info: RogueSkillInfo, cell) => {
      cell.ctrl.selectedIndex = info.state; // 0: locked, 1: unlocked, 2: claimable
      cell.comp_redPoint.visible = info.red;
      cell.txt_lock.text = info.locktip;
      if (info.rogueCfg)
        B_BattleRoguelikeItem.of(cell.sp_item).refresh({ cfg: info.rogueCfg, isSuggest: false });
    });
    this._cardList.onClick((info) => this.openModule(FeatureId.BattleRogueSkillTree, info));
  }
  protected override onShow(): void {
    this.updateView();
  }
  updateView(): void {
    this.panel.titleUrl = ImagePathUtils.getCastleImg(`title_m_${this._data}`);
    this._cardList.refresh(battleRogueSkillService().getRogueSkillInfosByJob(this._data));
  }
}
export const BattleRogueSkillModule = screenModule(BattleRogueSkillCntlr, [
  ['BattleRogueSkillService', 'BattleRogueSkill_UPDATA_INFO', 'updateView'],
]);
