// What the player has just got.

import type { BonusItem, BonusWrapper } from '../../../framework/base/bonus';
import { ClickOutPanelCloseDecorator } from '../../../framework/panels/panelDecorators';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { cntlrOf } from '../../comp/compCntlr';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModule } from '../../framework/gameModule';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { C_ItemB } from '../../ui/Common';
import { GetAwardBinder, GetAwardMain } from '../../ui/GetAward';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

const BUY_GOODS = 10323;
const CELL = 100;
const GAP = { x: 20, y: 10 };
const MOST = { columns: 5, rows: 2 };
const FANFARE_DELAY_MS = 200;
const FANFARE = 'gongxihuode';

/** Room for so many rewards; more than that scroll. */
export function awardListSize(count: number): [width: number, height: number] {
  const columns = Math.min(count, MOST.columns);
  const rows = Math.min(Math.ceil(count / MOST.columns), MOST.rows);
  return [CELL * columns + GAP.x * (columns - 1), CELL * rows + GAP.y * (rows - 1)];
}

export class GetAwardCntlr extends GameCntlr<GetAwardMain, BonusWrapper> {
  private _list!: CL_ListComp<BonusItem, C_ItemB>;
  private _fanfare: AnimAvatarWrapper | null = null;

  constructor() {
    super(GetAwardMain);
  }
  protected override onAddDecorators(): void {
    this.addDecorator(new ClickOutPanelCloseDecorator());
  }
  protected override onBindGCompents(): void {
    GetAwardBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    this.ui.img_bg.url = ImagePathUtils.getFGuiBg('award', 'GongXiHuoDe-Di');
    this.ui.img_bg.onClick(() => this.closeMe());
    this._list = new CL_ListComp(
      this.ui.list_reward,
      [],
      this,
      (item: BonusItem, cell: C_ItemB) => cntlrOf(cell)?.setBonusItem(item),
      false,
    );
  }
  protected override onShow(): void {
    if (GameModuleMgr.me.isOpen(BUY_GOODS)) GameModuleMgr.me.closeModule(BUY_GOODS);
    const rewards = this._data?.getAllBonuses() ?? [];
    const list = this.ui.list_reward;
    const [width, height] = awardListSize(Math.max(1, rewards.length));
    list.setSize(width, height);
    this._list.refresh(rewards);
    const { ui } = this;
    setTimeout(() => {
      if (this._ui === ui && !ui.isDisposed) this.celebrate();
    }, FANFARE_DELAY_MS);
  }
  private celebrate(): void {
    const path = ImagePathUtils.getAniSpinePath('jiesuan', 'duanzao');
    this._fanfare?.destroy();
    const fanfare = new AnimAvatarWrapper().setAnimAvatar('spn', path, FANFARE);
    fanfare.playAnim(FANFARE, false, () => fanfare.playAnim(`${FANFARE}_loop`, true));
    this._fanfare = fanfare;
    this.ui.gp_ani.displayObject.addChild(fanfare);
  }
}
export class GetAwardModule extends GameModule<GetAwardCntlr> {
  constructor() {
    super(GetAwardCntlr);
  }
}
