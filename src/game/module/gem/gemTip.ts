import { EQUIP_GEM_LIMIT, GemData } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { CC_GemBox, GemTipSource } from '../../comp/common/equips';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import {
  equipService,
  formatCampScope,
  formatQuality,
  layoutGemSlots,
  showGemSlot,
} from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { GemComparison, type UserGemMaterial } from '../../services/equip/userGemMaterial';
import { GemTipsBinder, GemTipsMain, GemTipsWearComp } from '../../ui/GemTips';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import { gemService } from './gems';

/** Position of the use button next to the reroll button, and alone. */
const USE_BUTTON_X = { nextToReroll: 310, alone: 180 };

/** Reasons why a gem can't be inserted, by the result of comparing it with the inserted ones. */
const INSERT_ERRORS: Record<number, string | undefined> = {
  [GemComparison.INSERTED]: '宝石已在镶嵌状态',
  [GemComparison.NO_ITEM]: '宝石对应的装备栏需要先穿戴装备',
  [GemComparison.NOT_BETTER]: '装备上已镶嵌词条一致且品质相同或更好的宝石',
};

/** A gem slot of the equipped item. */
class GemSlotCntlr extends ComponentCntlr<GemTipsWearComp, UserGemMaterial | null> {
  protected override onRefresh(): void {
    showGemSlot(this._ui, this._data);
  }
}
export class M_GemTipsWearComp extends withCntlr(GemTipsWearComp, GemSlotCntlr) {}

interface GemTipData {
  gem: UserGemMaterial;
  /** A value of `GemTipSource`, and a page of `showCtrl`. */
  type: number;
}
/** The dialog about a gem, next to the gems that are inserted in the same item. */
export class GemTipsCntlr extends PopupCntlr<GemTipsMain, GemTipData> {
  /** True while the player selects the inserted gem to replace. */
  private _isReplacing = false;
  private _insertedGemList!: CL_ListComp<UserGemMaterial | null>;

  constructor() {
    super(GemTipsMain, { binder: GemTipsBinder, logic: [M_GemTipsWearComp] });
  }
  private get gem(): UserGemMaterial {
    return this._data.gem;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._insertedGemList = createVirtualList(ui.list_wear, M_GemTipsWearComp).onClick((insertedGem) => {
      if (this._isReplacing && insertedGem) this.replace(insertedGem);
    });
    ui.btn_use.onClick(this.onUse, this);
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_wash.onClick(this.onReroll, this);
    ui.btn_lock.onClick(() => gemService().reqLockGem(this.gem.gId));
    ui.btn_unlock.onClick(() => gemService().reqUnlockGem(this.gem.gId));
  }
  protected override onShow(): void {
    const { ui, gem } = this;
    const { quality, material, effectCfg } = gem;
    const { type: source } = this._data;
    ui.showCtrl.selectedIndex = source;
    const box = CC_GemBox.of(ui.comp_gem);
    box.hasClick = false;
    box.showCount(false);
    box.refresh(gem);
    ui.txt_name.text = material.name;
    ui.loader_bg.url = ImagePathUtils.getTipsQualityBg(quality);
    ui.txt_quality.text = formatQuality(quality);
    ui.txt_desc.text = gem.effectDesc;
    ui.txt_valid.text = formatCampScope(effectCfg?.entryEffectType);
    // "Washing" a gem replaces its effect by a random one.
    const canReroll = quality >= GemData.defaultCfg.refineQuality;
    ui.btn_wash.visible = canReroll && source === GemTipSource.inventory;
    ui.btn_use.x = canReroll ? USE_BUTTON_X.nextToReroll : USE_BUTTON_X.alone;
    this.setReplacing(false);
    this.refresh();
  }
  private setReplacing(isReplacing: boolean): void {
    this._isReplacing = isReplacing;
    this.ui.img_replace.visible = isReplacing;
  }
  refresh(): void {
    const insertedGems = equipService().getBodyEquip(this.gem.type)?.gems ?? [];
    const slots = Array.from({ length: EQUIP_GEM_LIMIT }, (_, i) => insertedGems[i] ?? null);
    this._insertedGemList.refresh(slots);
    layoutGemSlots(this._insertedGemList.getItemCells(), slots);
    this.fitHeight(this.ui.list_wear);
    this.ui.lockCtrl.selectedState = this.gem.lockFlag ? 'locked' : 'unlocked';
    this.ui.btn_use.grayed = Boolean(this.insertError);
  }

  /** A `GemComparison`. */
  private get comparison(): number {
    return this.gem.compare;
  }
  /** Reason why the gem can't be inserted. */
  private get insertError(): string | undefined {
    return INSERT_ERRORS[this.comparison];
  }
  private onUse(): void {
    const { gem } = this;
    if (this.insertError) {
      showPlainToast(this.insertError);
      return;
    }
    switch (this.comparison) {
      case GemComparison.SLOTS_FULL:
        this.setReplacing(true);
        break;
      case GemComparison.BETTER: {
        const insertedGem = gemService().findWearGem(gem.type, gem.entryId);
        if (insertedGem) this.replace(insertedGem);
        break;
      }
      default:
        gemService().reqUseGem(gem.gId, this.createSuccessCallback('镶嵌成功'));
    }
  }
  private replace(insertedGem: UserGemMaterial): void {
    gemService().reqReplaceGem(this.gem.gId, insertedGem.gId, this.createSuccessCallback('替换成功'));
  }
  private createSuccessCallback(text: string): () => void {
    const close = this.closeCallback();
    return () => {
      showPlainToast(text);
      close();
    };
  }
  private onReroll(): void {
    const { gem } = this;
    if (gem.rerollError) showPlainToast(gem.rerollError);
    else {
      this.openModule(FeatureId.GemWash, gem.gId);
      this.closeMe();
    }
  }
}
export const GemTipsModule = screenModule(GemTipsCntlr, [['GemService', 'Gem_UPDATA_INFO', 'refresh']]);
