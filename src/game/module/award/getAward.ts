import type { BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { SuccessTitle } from '../../comp/successEffects';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { GetAwardBinder, GetAwardMain } from '../../ui/GetAward';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { getItemQuality } from '../../utils/materials';

const CELL_SIZE = 100;
const ITEM_GAP_PX = { x: 20, y: 10 };
const MAX_VISIBLE = { columns: 5, rows: 2 };
const TITLE_DELAY_MS = 200;

/** Returns the size of the list. It scrolls if the rewards don't fit in `MAX_VISIBLE`. */
function awardListSize(count: number): [width: number, height: number] {
  const columns = Math.min(count, MAX_VISIBLE.columns);
  const rows = Math.min(Math.ceil(count / MAX_VISIBLE.columns), MAX_VISIBLE.rows);
  return [CELL_SIZE * columns + ITEM_GAP_PX.x * (columns - 1), CELL_SIZE * rows + ITEM_GAP_PX.y * (rows - 1)];
}

/** The dialog with the rewards that the player has just received. */
export class GetAwardCntlr extends PopupCntlr<GetAwardMain, BonusWrapper> {
  private _rewards!: RewardList;
  private _successTitle!: SuccessTitle;
  private _timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super(GetAwardMain, { binder: GetAwardBinder });
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('award', 'GongXiHuoDe-Di');
    ui.img_bg.onClick(this.onCloseClick, this);
    this._rewards = createRewardList(ui.list_reward, () => this.onCloseClick());
    this._successTitle = new SuccessTitle(ui.gp_ani);
  }
  protected override onShow(): void {
    // Also close the purchase dialog, because the reward may be what the player has bought there.
    if (GameModuleMgr.me.isOpen(FeatureId.BuyGoods)) GameModuleMgr.me.closeModule(FeatureId.BuyGoods);
    const rewards = this._data?.getAllBonuses() ?? [];
    this.ui.list_reward.setSize(...awardListSize(Math.max(1, rewards.length)));
    this._rewards.refresh(rewards);
    this._timer = setTimeout(() => {
      this._timer = undefined;
      this._successTitle.play('gongxihuode', Math.max(1, ...rewards.map(getItemQuality)));
    }, TITLE_DELAY_MS);
  }
  /** Closes the dialog, but ignores early clicks, which were meant for the screen below. */
  private onCloseClick(): void {
    if (this._timer === undefined) this.closeMe();
  }
  protected override onHide(): void {
    clearTimeout(this._timer);
    this._successTitle.clear();
  }
}
export const GetAwardModule = screenModule(GetAwardCntlr);
