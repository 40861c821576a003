// The window with the pictures and frames that the player may choose.

import type { AppEvent } from '../../../base/events';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import { LayerManager } from '../../../framework/panels/layerManager';
import { PanelManager } from '../../../framework/panels/panelManager';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { type ChicInfo, ChicType } from '../../services/social/playerChicService';
import {
  PlayerChicBinder,
  type PlayerChicComp,
  type PlayerChicInfo,
  PlayerChicMain,
} from '../../ui/PlayerChic';
import { CL_ListComp } from '../../utils/clListComp';
import { showPlainTip } from '../../utils/tips';

const BESIDE = 66;
const playerChicService = () => serviceOf('PlayerChicService');
const NAMES = ['头像', '头像框'];
const KINDS = [ChicType.Head, ChicType.HeadFrame];

export class PlayerChicCntlr extends PopupCntlr<PlayerChicMain> {
  /** The picture and the frame that are chosen but not saved yet. */
  private _pending: number[] = [];

  constructor() {
    super(PlayerChicMain, { binder: PlayerChicBinder });
  }
  private get applied(): number[] {
    return [playerChicService().headPortrait, playerChicService().headPortraitFrame];
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.btn_cancel.onClick(() => this.closeMe());
    PanelManager.instance.addOverlay(ui.comp_info.node, () => (ui.comp_info.visible = false));
    ui.btn_affirm.onClick(() => KINDS.forEach((kind) => void this.apply(kind)));
  }
  protected override setListeners(_flag: boolean, method: ListenerMethod): void {
    LayerManager.instance.stage[method](PointerType.CLICK, this.onAnyClick, this);
  }
  private onAnyClick({ data }: AppEvent<PointerData>): void {
    const { comp_info: info, list_head, list_frame } = this.ui;
    if (![list_head, list_frame].some(({ node }) => data.target?.testAncestors(node))) info.visible = false;
  }
  protected override onShow(): void {
    const { ui } = this;
    this._pending = this.applied;
    for (const [kind, owner] of [ui.list_head, ui.list_frame].entries()) {
      const infos = playerChicService().getChicVos(kind);
      new CL_ListComp<ChicInfo, PlayerChicComp>(owner, infos, this, this.drawCell, false).onClick(
        (info, cell) => {
          this._pending[kind] = info.id;
          this.showInfo(info, cell);
          this.refreshChic();
        },
      );
      owner.selectedIndex = infos.findIndex(({ id }) => id === this._pending[kind]);
    }
    this.refreshChic();
  }
  private drawCell({ id, type, icon }: ChicInfo, cell: PlayerChicComp): void {
    const locked = !playerChicService().chicIsUnlock(type, id);
    cell.c1.selectedIndex = type;
    const image = type === ChicType.Head ? cell.img_head : cell.img_frame;
    image.url = icon;
    image.grayed = cell.img_lock.visible = locked;
  }
  private showInfo({ name, desc }: ChicInfo, cell: PlayerChicComp): void {
    const { ui } = this;
    const info = ui.comp_info as PlayerChicInfo;
    info.txt_name.text = name;
    info.txt_desc.text = desc;
    const at = cell.localToGlobal(BESIDE, 0);
    const from = ui.localToGlobal(0, 0);
    info.setXY(Math.min(at.x - from.x, ui.width - info.width), at.y - from.y);
    info.visible = true;
  }
  refreshChic(): void {
    const [head, frame] = KINDS.map(
      (kind) => playerChicService().getChicVo(kind, this._pending[kind])?.icon ?? '',
    );
    this.ui.img_head.url = head;
    this.ui.img_headF.url = frame;
  }
  private apply(kind: number): void {
    const id = this._pending[kind];
    if (id === this.applied[kind]) return;
    if (!playerChicService().chicIsUnlock(kind, id)) {
      showPlainTip(`${NAMES[kind]}还未解锁`);
      return;
    }
    const done = (result: number): void => {
      if (result === 0) showPlainTip(`${NAMES[kind]}设置成功`);
    };
    const user = serviceOf('UserDataService');
    if (kind === ChicType.Head) user.setHeadPortrait(id, done);
    else user.setHeadPortraitFrame(id, done);
  }
}
export const PlayerChicModule = screenModule(PlayerChicCntlr, [
  ['UserDataService', 'CHANGE_HEAD', 'refreshChic'],
  ['UserDataService', 'CHANGE_HEAD_FRAME', 'refreshChic'],
]);
