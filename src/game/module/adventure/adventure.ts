import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { AdventureData, VentureType } from '../../../data/adventureData';
import { FeatureId } from '../../../data/features';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { registerComponents } from '../../comp/componentCntlr';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { AdventureBinder, AdventureMain } from '../../ui/Adventure';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { oncePerFrame } from '../../utils/timers';
import {
  adventureService,
  type FeatureLinkCntlr,
  M_AdResFlyComp,
  M_AdventureBubbleComp,
  M_AdventureEntryACMJComp,
  M_AdventureEntryCBHWComp,
  M_AdventureEntryDLXGComp,
  M_AdventureEntryDYSLComp,
  M_AdventureEntryFMCComp,
  M_AdventureEntrySMDXComp,
  M_AdventureEntryYBYDComp,
  M_AdventureEntryZZComp,
  type OutpostCntlr,
  PRODUCTION_INTERVAL_MS,
} from './mapEntries';

/** Returns whether a full-screen panel covers the map. */
function isMapCovered(): boolean {
  const { openModuleMap } = GameModuleMgr.me.$cntlr;
  return [...openModuleMap].some(
    ([id, { cntlr }]) => id !== FeatureId.Lobby && cntlr?.isShow && cntlr.view.fullScreenPanel(),
  );
}

/** The lobby page with the adventure map. */
export class AdventureCntlr extends GameCntlr<AdventureMain> implements IFrameListener {
  private _outposts: OutpostCntlr[] = [];
  private _entries: (OutpostCntlr | FeatureLinkCntlr)[] = [];
  /** Redraws the map, at most once per frame. A covered map is redrawn once the covering screen closes. */
  readonly refreshView = oncePerFrame(() => {
    if (this.isShow && !isMapCovered()) this.redraw();
  });

  constructor() {
    super(AdventureMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    AdventureBinder.bindAll();
    registerComponents(
      M_AdResFlyComp,
      M_AdventureBubbleComp,
      M_AdventureEntryACMJComp,
      M_AdventureEntryCBHWComp,
      M_AdventureEntryDLXGComp,
      M_AdventureEntryDYSLComp,
      M_AdventureEntryFMCComp,
      M_AdventureEntrySMDXComp,
      M_AdventureEntryYBYDComp,
      M_AdventureEntryZZComp,
    );
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.imgBg.url = ImagePathUtils.getFGuiBg('adventure', 'adventureBg', 'jpg');
    // In the order of their IDs, which start at 1. `VentureType` explains the abbreviations.
    this._outposts = [
      M_AdventureEntryCBHWComp.of(ui.comp_cbhw),
      M_AdventureEntryACMJComp.of(ui.comp_acmj),
      M_AdventureEntryDYSLComp.of(ui.comp_dysl),
      M_AdventureEntryFMCComp.of(ui.comp_fmc),
    ];
    this._outposts.forEach((outpost, i) => {
      outpost.ventureId = i + 1;
    });
    this._entries = [
      ...this._outposts,
      M_AdventureEntryDLXGComp.of(ui.comp_dlxg),
      M_AdventureEntrySMDXComp.of(ui.comp_smdx),
      M_AdventureEntryYBYDComp.of(ui.comp_ybyd),
      M_AdventureEntryZZComp.of(ui.comp_zz),
    ];
    for (const entry of this._entries) entry.clickHandler = (id) => this.enter(id);
    ui.btnOnekey.onClick(() => this.openModule(FeatureId.AdventureQuickDispatch));
  }
  protected override setListeners(isOn: boolean, method: ListenerMethod): void {
    GameModuleMgr.me[method](ModuleEvent.CLOSE, this.refreshView, this);
    if (isOn) EnterFrameDispatcher.instance.addTimeListener(this, PRODUCTION_INTERVAL_MS);
    else EnterFrameDispatcher.instance.removeEventListener(this);
  }
  protected override onShow(): void {
    this.redraw();
    this.ui.btnOnekey.visible = AdventureData.instance.adventureCfgs.some(({ id }) =>
      adventureService().ventureIsOpen(id),
    );
  }
  private redraw(): void {
    for (const entry of this._entries) entry.refresh();
    this.ui.btnOnekey.comp_redPoint.visible = adventureService().haveVentureHeroSeat;
  }
  /** Called every `PRODUCTION_INTERVAL_MS`. */
  onEnterFrame(): void {
    for (const outpost of this._outposts) outpost.animateOutput();
  }

  /** Opens the screen of an unlocked location. */
  private enter(id: number): void {
    const { DLXG: research, SMDX: mine, YBYD: soldierStore, ZZ: campaign } = VentureType;
    if (id === research)
      this.openModule(FeatureId.FurnaceEco); // The first page of `Smithing`.
    else if (id === mine) this.openModule(FeatureId.MineCave);
    else if (id === soldierStore) serviceOf('SoldierStoreService').showStore();
    else if (id === campaign) this.openModule(FeatureId.Campaign);
    else this.openModule(FeatureId.AdventureBuildings, id);
  }
}
export const AdventureModule = screenModule(AdventureCntlr, [
  ['BasicItemService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['AdventureService', 'VENTURE_INFO_CHANGE', 'refreshView'],
  ['LevelService', 'MAIN_LEVEL_INFO_CHANGE', 'refreshView'],
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN', 'refreshView'],
  ['UserDataService', 'GUDE_userInfoUpdate', 'refreshView'],
]);
