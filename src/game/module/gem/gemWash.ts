// Two dialogs: one changes the effect of a gem at random, the other lists the possible effects.

import { getTimer } from '../../../base/getTimer';
import { careerNames, HeroCareer } from '../../../data/careers';
import { GemData } from '../../../data/equipData';
import { splitList } from '../../../data/tables';
import { CC_CostComp } from '../../comp/common/amounts';
import { CC_GemBox } from '../../comp/common/equips';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { type GemEffect, GemEffectFilter } from '../../services/equip/gemService';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { GemWashBinder, GemWashMain } from '../../ui/GemWash';
import { RoleGemBookBinder, RoleGemBookMain } from '../../ui/RoleGemBook';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil } from '../../utils/costs';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import { M_GemPropRollComp } from './effectReel';
import { gemService } from './gems';

/** If the server doesn't respond, the player can try again after this time. */
const REPLY_TIMEOUT_MS = 2000;

/** The dialog that changes the effect of a gem at random. */
export class GemWashCntlr extends PopupCntlr<GemWashMain, number> {
  /** ID of the displayed gem. It changes if the gem joins a stack of gems with the same effect. */
  private _gId = 0;
  /** ID of its effect. */
  private _entryId = -1;
  private _requestTime = Number.NEGATIVE_INFINITY;

  constructor() {
    super(GemWashMain, { binder: GemWashBinder, logic: [M_GemPropRollComp] });
  }
  private get gem(): UserGemMaterial | null | undefined {
    return gemService().getMyMaterialById(this._gId);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.loader_baner.url = ImagePathUtils.getFGuiBg('gem', 'gemWashBanner');
    this.ui.btn_lib.onClick(() => gemService().showRoleGemBook(GemEffectFilter.possible, this.gem));
    this.ui.btn_wash.onClick(this.onReroll, this);
  }
  private onReroll(): void {
    const isPending = getTimer() - this._requestTime < REPLY_TIMEOUT_MS;
    if (isPending || M_GemPropRollComp.of(this.ui.comp_effect).isSpinning) {
      showPlainToast('宝石洗炼中,请稍后');
      return;
    }
    // The last change may have moved the gem into a locked stack of gems with the same effect.
    if (this.gem?.rerollError) {
      showPlainToast(this.gem.rerollError);
      return;
    }
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(
      this.gem?.material.basicCfg?.refineCost,
    );
    if (isMaterialMissing) return;
    this._requestTime = getTimer();
    gemService().reqWashGem(this._gId, (gId) => {
      this._requestTime = Number.NEGATIVE_INFINITY;
      this._gId = gId;
      if (this._ui) this.refresh(/* isFirst */ false);
    });
  }
  protected override onShow(): void {
    this._gId = this._data;
    this.refresh(/* isFirst */ true);
  }
  refreshButton(): void {
    const { gem } = this;
    if (!gem) return;
    const canPay = MatNotEnoughUtil.checkMatEnough(gem.material.basicCfg?.refineCost);
    setButtonAvailable(this.ui.btn_wash, canPay && !gem.rerollError, NO_BADGE);
  }
  private refresh(isFirst: boolean): void {
    const { ui, gem } = this;
    if (!gem) return;
    const gemCell = CC_GemBox.of(ui.comp_gem);
    gemCell.hasClick = false;
    gemCell.showCount(false);
    gemCell.refresh(gem);
    CC_CostComp.of(ui.comp_cost).setCost(gem.material.basicCfg?.refineCost ?? '');
    this.refreshButton();
    const effectReel = M_GemPropRollComp.of(ui.comp_effect);
    // After a change, the texts scroll from the previous effect to the new one.
    if (isFirst) effectReel.setEffectDesc(gem.effectDesc);
    else effectReel.scrollTo(gem, /* oldEffect */ this._entryId);
    this._entryId = gem.entryId;
  }
}
export const GemWashModule = screenModule(GemWashCntlr, [
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshButton'],
  ['GemService', 'Gem_UPDATA_INFO', 'refreshButton'],
]);

/** Effects to list. */
interface GemBookData {
  type: GemEffectFilter;
  gembooks: GemEffect[];
}
/** Matches the value at the end of an effect, such as "12.5%", which has its own column. */
const VALUE_PATTERN = /[\d.]+%$/;

/** The dialog that lists the effects of gems. */
export class RoleGemBookCntlr extends PopupCntlr<RoleGemBookMain, GemBookData> {
  constructor() {
    super(RoleGemBookMain, { binder: RoleGemBookBinder });
  }
  protected override onShow(): void {
    const { type, gembooks } = this._data;
    const { ctrl, txt_tip, list_desc } = this.ui;
    ctrl.selectedIndex = type;
    txt_tip.visible = gembooks.length === 0;
    createVirtualList(list_desc, ({ id, desc }: GemEffect, cell) => {
      const careers = splitList(GemData.getGemEffectCfg(id)?.entryEffectType);
      const career = careers.length === 1 ? Number(careers[0]) : HeroCareer.ALL;
      cell.img_job.url = ImagePathUtils.getJobImg(career);
      // The icon of the row already shows the career.
      cell.text_desc.title.text = desc.replace(VALUE_PATTERN, '').replace(careerNames[career], '');
      cell.txt_value.text = desc.match(VALUE_PATTERN)?.[0] ?? '';
    }).refresh(gembooks);
    this.fitHeight(list_desc, txt_tip.height);
  }
}
export const RoleGemBookModule = screenModule(RoleGemBookCntlr);
