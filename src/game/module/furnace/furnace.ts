import { BonusItem } from '../../../base/bonus';
import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { FurnaceData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { Currency } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { ResearchBranch } from '../../../data/research';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { CC_CostComp } from '../../comp/common/amounts';
import { registerComponents } from '../../comp/componentCntlr';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { FurnaceBinder, FurnaceMain } from '../../ui/Furnace';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil } from '../../utils/costs';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { showPlainToast } from '../../utils/toasts';
import { type DetailsCntlr, FurnaceDetailsView, FurnaceItem, researchService } from './researchCell';
import { showResearchDone } from './success';
import { ResearchTree } from './tree';
import { suggestResearch } from './treeLayout';

/** The two research pages: one for the economy, one for battles. */
export class FurnaceCntlr extends GameCntlr<FurnaceMain> implements IFrameListener {
  private _tree!: ResearchTree;
  private _selected!: ResearchInfo;
  /** Price for finishing the running research now. */
  private _speedUpPrice: BonusItem | null = null;

  constructor() {
    super(FurnaceMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override get backgrounds(): string[] {
    return [ImagePathUtils.getFGuiBg('furnace', 'BeiJing')];
  }
  protected override onBindGCompents(): void {
    FurnaceBinder.bindAll();
    registerComponents(FurnaceItem, FurnaceDetailsView);
  }
  private get branch(): number {
    return this.moduleID === FeatureId.FurnaceBattle ? ResearchBranch.battle : ResearchBranch.economy;
  }
  private get runningResearch(): ResearchInfo | undefined {
    return researchService().getCurrentResearch(this.branch);
  }
  private get details(): DetailsCntlr {
    return FurnaceDetailsView.of(this.ui.sp_details);
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = this.backgrounds[0];
    const researchList = researchService()
      .getAllResearchList()
      .filter(({ branch }) => branch === this.branch);
    this._tree = new ResearchTree(ui.gp_list, researchList, (research) => {
      this._selected = research;
      this.refreshView();
    });
    this._selected = suggestResearch(researchList, this.runningResearch);
    // The screen's layout calls research "fuse".
    ui.btn_fuse.onClick(this.onStartResearch, this);
    ui.btn_speedUp.onClick(() => {
      if (MatNotEnoughUtil.checkMatEnough(this._speedUpPrice)) researchService().speedUpResearch(this.branch);
      else showPlainToast('道具不足');
    });
    ui.btn_watchAd.onClick(this.onWatchAd, this);
  }
  protected override onShow(): void {
    this.refreshView();
    this._tree.scrollTo(this._selected);
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    researchService()[method]('FE_INFO_UPDATE', this.refreshView, this);
    EnterFrameDispatcher.instance[method](this); // Calls `onEnterFrame`.
  }

  /** Shows the running research, else whether the selected one is locked, complete, or can start. */
  refreshView(): void {
    if (!this._ui) return; // The player has left before the server responded.
    const { ui, _selected: research, runningResearch } = this;
    this._tree.refresh(research);
    this.details.refresh(research);
    const { isUnlocked, isMaxLevel } = research;
    const canStart = !runningResearch && isUnlocked && !isMaxLevel;
    ui.gp_research.visible = Boolean(runningResearch);
    ui.gp_locked.visible = !runningResearch && !isUnlocked;
    ui.img_maxLv.visible = !runningResearch && isUnlocked && isMaxLevel;
    ui.gp_price.visible = ui.btn_fuse.visible = canStart;
    if (runningResearch) this.showRunningResearch();
    else if (!isUnlocked) this.showCondition();
    else if (canStart) {
      CC_CostComp.of(ui.gp_price).setCost(research.cost);
      setButtonAvailable(ui.btn_fuse, MatNotEnoughUtil.checkMatEnough(research.cost));
    }
  }
  private showCondition(): void {
    const { prerequisites } = this._selected;
    const conditions = prerequisites.map(({ name, maxLevel }) => `${name}达到${maxLevel}级`);
    this.ui.lbl_cond.text = `${conditions.join('，')}解锁`;
  }
  private get adLimit(): number {
    return FurnaceData.basicConfig.freeAdTimes;
  }
  private showRunningResearch(): void {
    const remainingAds = Math.max(0, this.adLimit - researchService().todayWatchedAds);
    this.ui.lbl_adTimes.txt_num.text = `(${remainingAds}/${this.adLimit})`;
    this.ui.btn_watchAd.grayed = remainingAds === 0;
    this.onEnterFrame();
  }

  /** Shows the remaining time, and the price for finishing now, which falls with the time. */
  onEnterFrame(): void {
    const { ui } = this;
    if (!ui?.gp_research.visible) return;
    const endTime = researchService().getServerResearchTime(this.branch);
    const remainingMs = endTime - DateUtil.getServerTimeInMs();
    if (remainingMs <= 0) {
      this.refreshView();
      return;
    }
    this.details.time = remainingMs;
    const count = FurnaceData.basicConfig.forgeSpeedCost * Math.ceil(remainingMs / MINUTE_MS);
    // The component is new, and empty, each time the screen opens.
    if (this._speedUpPrice?.count !== count || !CC_CostComp.of(ui.lbl_speed).data) {
      this._speedUpPrice = BonusItem.parseFromTypeIdCount(MaterialType.MONEY, Currency.diamonds, count);
      CC_CostComp.of(ui.lbl_speed).setBonusItem(this._speedUpPrice);
    }
    setButtonAvailable(ui.btn_speedUp, MatNotEnoughUtil.checkMatEnough(this._speedUpPrice), NO_BADGE);
  }
  private onStartResearch(): void {
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatNotEnough(this._selected.cost);
    if (isMaterialMissing) return;
    researchService().upgradeResearch(this._selected.type, () => this.refreshView());
  }
  private onWatchAd(): void {
    if (researchService().todayWatchedAds >= this.adLimit) showPlainToast('广告观看次数已达上限');
    else
      PlatformUtils.playOrSkipAd(
        () => researchService().speedUpResearchByAds(this.branch, () => this.refreshView()),
        /* onFailure */ null,
        AdTypeEnum.FURNACE,
      );
  }
}

/** Also announces finished research of both branches, on any screen. */
export class FurnaceEcoModule extends screenModule(FurnaceCntlr) {
  protected override onGlobalListeners(method: ListenerMethod): void {
    serviceOf('FurnaceService')[method]('RESEARCH_FINISHED', showResearchDone, this);
  }
}
export const FurnaceBattleModule = screenModule(FurnaceCntlr);
