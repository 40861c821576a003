import type { AppEvent } from '../../../base/events';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import { LayerManager } from '../../../framework/panels/layerManager';
import { PanelManager } from '../../../framework/panels/panelManager';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createNonVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { type ChicInfo, ChicType } from '../../services/social/playerChicService';
import { PlayerChicBinder, type PlayerChicComp, PlayerChicMain } from '../../ui/PlayerChic';
import { showPlainToast } from '../../utils/toasts';

/** Horizontal offset of the description from the selected cell. */
const INFO_OFFSET_X = 66;
const playerChicService = () => serviceOf('PlayerChicService');
/** Names of the `PICTURE_TYPES` in messages to the player. */
const PICTURE_TYPE_NAMES = ['头像', '头像框'];
const PICTURE_TYPES = [ChicType.Head, ChicType.HeadFrame];

/** The dialog for choosing a profile picture and its frame, also called "chic". */
export class PlayerChicCntlr extends PopupCntlr<PlayerChicMain> {
  /** IDs of the selected profile picture and frame, which aren't saved yet. */
  private _selectedIds: number[] = [];

  constructor() {
    super(PlayerChicMain, { binder: PlayerChicBinder });
  }
  private get savedIds(): number[] {
    return [playerChicService().headPortrait, playerChicService().headPortraitFrame];
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.btn_cancel.onClick(() => this.closeMe());
    PanelManager.instance.addOverlay(ui.comp_info.node, () => {
      ui.comp_info.visible = false;
    });
    ui.btn_affirm.onClick(() => {
      for (const type of PICTURE_TYPES) this.saveSelection(type);
    });
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    LayerManager.instance.stage[method](PointerType.CLICK, this.onAnyClick, this);
  }
  /** Hides the description at a click outside of the lists. */
  private onAnyClick({ data }: AppEvent<PointerData>): void {
    const { comp_info: info, list_head, list_frame } = this.ui;
    if (![list_head, list_frame].some(({ node }) => data.target?.testAncestors(node))) info.visible = false;
  }
  protected override onShow(): void {
    const { ui } = this;
    this._selectedIds = this.savedIds;
    for (const [type, list] of [ui.list_head, ui.list_frame].entries()) {
      const infos = playerChicService().getChicVos(type);
      // The screen is rebuilt each time it opens, so this adds only one click handler.
      createNonVirtualList<ChicInfo, PlayerChicComp>(list, (info, cell) => this.drawCell(info, cell))
        .refresh(infos)
        .onClick((info, cell) => {
          this._selectedIds[type] = info.id;
          this.showInfo(info, cell);
          this.refreshChic();
        });
      list.selectedIndex = infos.findIndex(({ id }) => id === this._selectedIds[type]);
    }
    this.refreshChic();
  }
  private drawCell({ id, type, icon }: ChicInfo, cell: PlayerChicComp): void {
    const isLocked = !playerChicService().chicIsUnlock(type, id);
    cell.c1.selectedIndex = type; // The states are in the order of `ChicType`.
    const image = type === ChicType.Head ? cell.img_head : cell.img_frame;
    image.url = icon;
    image.grayed = cell.img_lock.visible = isLocked;
  }
  private showInfo({ name, desc }: ChicInfo, cell: PlayerChicComp): void {
    const { ui } = this;
    const info = ui.comp_info;
    info.txt_name.text = name;
    info.txt_desc.text = desc;
    const cellPosition = cell.localToGlobal(INFO_OFFSET_X, 0);
    const origin = ui.localToGlobal(0, 0);
    info.setXY(Math.min(cellPosition.x - origin.x, ui.width - info.width), cellPosition.y - origin.y);
    info.visible = true;
  }
  refreshChic(): void {
    const [head, frame] = PICTURE_TYPES.map(
      (type) => playerChicService().getChicVo(type, this._selectedIds[type])?.icon ?? '',
    );
    this.ui.img_head.url = head;
    this.ui.img_headF.url = frame;
  }
  private saveSelection(type: number): void {
    const id = this._selectedIds[type];
    if (id === this.savedIds[type]) return;
    if (!playerChicService().chicIsUnlock(type, id)) {
      showPlainToast(`${PICTURE_TYPE_NAMES[type]}还未解锁`);
      return;
    }
    const onResponse = (result: number): void => {
      if (result === 0) showPlainToast(`${PICTURE_TYPE_NAMES[type]}设置成功`);
    };
    const userDataService = serviceOf('UserDataService');
    if (type === ChicType.Head) userDataService.setHeadPortrait(id, onResponse);
    else userDataService.setHeadPortraitFrame(id, onResponse);
  }
}
export const PlayerChicModule = screenModule(PlayerChicCntlr, [
  ['UserDataService', 'CHANGE_HEAD', 'refreshChic'],
  ['UserDataService', 'CHANGE_HEAD_FRAME', 'refreshChic'],
]);
