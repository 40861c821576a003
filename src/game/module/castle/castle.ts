import { HOUSE } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { bindBadge } from '../../badges/badgeTree';
import { CC_PowerNum } from '../../comp/common/stars';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { BuildingInfo } from '../../services/home/castleService';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { CastleBinder, CastleItem, CastleMain } from '../../ui/Castle';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const castleImg = ImagePathUtils.getCastleImg;

/** The house or a camp in the list. */
class BuildingCardCntlr extends ComponentCntlr<CastleItem, BuildingInfo> {
  protected override onRefresh(): void {
    const { id, lv: level, power, open } = this._data;
    const ui = this._ui;
    const isHouse = id === HOUSE;
    ui.img_name.url = castleImg(`name_${id}`);
    ui.img_buildings.url = castleImg(`buildings_s${id}`);
    ui.img_bg1.visible = isHouse;
    ui.img_bg2.visible = !isHouse;
    if (isHouse) ui.img_bg1.url = castleImg('banner_1');
    else ui.img_bg2.url = castleImg('banner_0');
    ui.txt_lv.text = `Lv${level}`;
    CC_PowerNum.of(ui.comp_power).refresh(power);
    bindBadge(ui.comp_redPoint, 'CASTLE_CAN_LEVEL_UP_ITEM', id);
    ui.grayed = !open;
  }
}
export class M_CastleItem extends withCntlr(CastleItem, BuildingCardCntlr) {}

/** The screen with all buildings: the house and the camps. */
export class CastleCntlr extends GameCntlr<CastleMain> {
  private _buildingList!: CL_ListComp<BuildingInfo>;

  constructor() {
    super(CastleMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    CastleBinder.bindAll();
    registerComponents(M_CastleItem);
  }
  protected override onBuildComplete(): void {
    this.ui.img_bg.url = ImagePathUtils.getFGuiBg('castle', 'ChengBaobj');
    this._buildingList = createVirtualList(this.ui.list_castle, M_CastleItem).onClick((building) => {
      if (isUnlockedOrShowToast(building.openModuleId))
        GameModuleMgr.me.openModule(FeatureId.CastleUpgrade, building);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  protected override onHide(): void {
    this._buildingList.dispose();
  }
  refreshView(): void {
    this._buildingList.refresh(serviceOf('CastleService').castleInfo);
  }
}

export const CastleModule = screenModule(CastleCntlr, [
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN', 'refreshView'],
  ['CastleService', 'CASTLE_INFO_UPGRADE', 'refreshView'],
]);
