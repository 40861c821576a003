// The page on which gems are drawn from a chest. They are laid out one after another, and great ones shake the ground.

import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { LotteryType } from '../../../data/featureData';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_GemBox } from '../../comp/common/equips';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { addGlow, playBurst } from '../../comp/glowEffects';
import { recordList } from '../../comp/recordList';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { showAward } from '../../services/featureService';
import {
  AwardItemBox,
  LotteryTreasureBinder,
  LotteryTreasureMain,
  LotteryTreasureShowReward,
} from '../../ui/LotteryTreasure';
import type { CL_ListComp } from '../../utils/clListComp';
import { colorOf } from '../../utils/materials';
import { DrawCntlr } from './draw';

const LOTTERY_PANEL = 5;
/** From this quality on gems come in a burst of light and keep a frame of light. */
const MIN_BURST_QUALITY = 4;
const GLOW_FRAME_CLIP = 'baoshipinzhikuang';
const MATERIAL_SERVICES = ['MoneyService', 'BasicItemService'] as const;
const SHAKE = { ms: 200, reach: 5 };
const STEP_MS = 40;
const [ONE_WIDE, ALL_WIDE] = [100, 541];

class GemRewardCntlr extends CompCntlr<AwardItemBox, BonusItem> {
  private _shown: BonusItem | null = null;
  private _frame: AnimAvatarWrapper | null = null;

  protected override onInited(): void {
    const cell = CC_GemBox.of(this._ui.sp_item);
    cell.source = LOTTERY_PANEL;
    cell.showCount(false);
  }
  protected override onRefresh(): void {
    // Gems that lie there already stay as they are when the next one comes.
    const { _ui: ui, _data: found } = this;
    if (found === this._shown) return;
    this._shown = found;
    this._frame?.destroy();
    this._frame = null;
    const gem = serviceOf('GemService').findGemByMIdAndEffId(found.materialId, Number(found.ext0));
    if (gem) CC_GemBox.of(ui.sp_item).refresh(gem);
    const quality = colorOf(found);
    ui.sp_item.visible = quality < MIN_BURST_QUALITY;
    if (ui.sp_item.visible) ui.land.play();
    else
      playBurst(ui.gp_ani, quality, () => {
        if (this._shown !== found || ui.isDisposed) return;
        ui.sp_item.visible = true;
        ui.land.play();
        this._frame = addGlow(ui.gp_ani, GLOW_FRAME_CLIP, GLOW_FRAME_CLIP, String(quality), true);
      });
  }
}
class M_AwardItemBox extends withCntlr(AwardItemBox, GemRewardCntlr) {}

/** Lays out the gems that were found. */
class GemRewardListCntlr extends CompCntlr<LotteryTreasureShowReward, BonusItem[]> {
  private _list!: CL_ListComp<BonusItem, M_AwardItemBox>;
  private _wait = 0;
  private _shaking = 0;

  protected override onInited(): void {
    this._list = recordList(this._ui.gp_list, M_AwardItemBox);
  }
  protected override setListeners(flag: boolean): void {
    if (flag) EnterFrameDispatcher.instance.addEventListener(this);
    else EnterFrameDispatcher.instance.removeEventListener(this);
  }
  protected override onRefresh(): void {
    this._wait = this._shaking = 0;
    this._ui.gp_list.width = this._data.length > 1 ? ALL_WIDE : ONE_WIDE;
    this._list.refresh([]);
  }
  onEnterFrame(elapsed: number): void {
    if (this._shaking > 0) this.shake(elapsed);
    this._wait -= elapsed;
    const shown = this._list.data.length;
    if (!this._data || shown >= this._data.length || this._wait > 0) return;
    const next = this._data[shown];
    this._list.refresh(this._data.slice(0, shown + 1));
    this._wait = STEP_MS;
    if (colorOf(next) < MIN_BURST_QUALITY) return;
    this._shaking = SHAKE.ms;
    this._wait = 2 * SHAKE.ms;
  }
  private shake(elapsed: number): void {
    this._shaking -= elapsed;
    const off = (): number => (this._shaking > 0 ? SHAKE.reach * (2 * Math.random() - 1) : 0);
    this._ui.gp_list.displayObject.x = this._ui.gp_list.x + off();
    this._ui.gp_list.displayObject.y = this._ui.gp_list.y + off();
  }
}
class M_LotteryTreasureShowReward extends withCntlr(LotteryTreasureShowReward, GemRewardListCntlr) {}

export class LotteryTreasureCntlr extends DrawCntlr<LotteryTreasureMain> {
  protected readonly pool = LotteryType.Treasure;
  protected readonly word = '抽取';

  constructor() {
    super(LotteryTreasureMain);
  }
  protected override onBindGCompents(): void {
    LotteryTreasureBinder.bindAll();
    registerComponents(M_AwardItemBox, M_LotteryTreasureShowReward);
  }
  protected override onShow(): void {
    this.refreshView();
  }
  /** When the player comes back from another page, the chest is closed again. */
  protected override onChildShow(): void {
    this.showFinds([]);
    this.showChest(false);
  }
  private showChest(open: boolean): void {
    this.ui.img_open.visible = open;
    this.ui.img_closed.visible = this.ui.gp_loose.visible = !open;
  }
  private showFinds(items: BonusItem[]): void {
    M_LotteryTreasureShowReward.of(this.ui.gp_reward).refresh(items);
  }
  protected playReveal(best: number): void {
    const { ui } = this;
    this.showFinds([]);
    this.showChest(false);
    ui.shut.play(() =>
      playBurst(ui.gp_box1, best, () => {
        if (this.isDrawing) ui.open.play(() => this.finish());
      }),
    );
  }
  protected showDrawn(reward: BonusWrapper): void {
    const finds = reward.getAllBonuses();
    this.endReveal(2 * SHAKE.ms * finds.filter((find) => colorOf(find) >= MIN_BURST_QUALITY).length);
    if (!this.isVisible) {
      showAward(reward);
      return;
    }
    this.showChest(true);
    this.showFinds(finds);
  }
}
export const LotteryTreasureModule = screenModule(LotteryTreasureCntlr, [
  ['LotteryService', 'LOTTERY_INFO_UPGRADE', 'refreshView'],
  ...MATERIAL_SERVICES.map((service) => [service, 'ME_MATERIAL_UPDATE', 'refreshView'] as const),
]);
