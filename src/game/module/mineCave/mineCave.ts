import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { AppEvent } from '../../../base/events';
import { MineCaveData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { item as formatItem, Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { Mine } from '../../../data/storedValues';
import { splitList, splitNumbers } from '../../../data/tables';
import { PointerType } from '../../../engine/display/pointer';
import type { UIButton } from '../../../engine/ui/uiButton';
import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Tween } from '../../../framework/utils/tween';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import {
  CC_PropertyNumComp,
  CC_TopMoneyComp,
  createItemSlot,
  DIAMOND_SLOT,
  GOLD_SLOT,
} from '../../comp/common/amounts';
import { CC_ItemNumComp } from '../../comp/common/items';
import { registerComponents } from '../../comp/componentCntlr';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { MineCaveBinder, MineCaveMain } from '../../ui/MineCave';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { type SecondListener, setOneSecondTimer } from '../../utils/timers';
import { showToast } from '../../utils/toasts';
import { M_MineCaveWay, type MineFieldCntlr } from './field';
import {
  M_ButtonBox,
  M_MineCaveBoxTile,
  M_MineCaveTile,
  M_MineCaveToolClone,
  mineCaveService,
} from './tiles';

/** The tools of the three slots. The server identifies their ads by `adIndex`, the platform by `adType`. */
const TOOL_SLOTS = [
  { itemId: Item.drill, adIndex: 2, adType: AdTypeEnum.CAVE_DRILL },
  { itemId: Item.pickaxe, adIndex: 0, adType: AdTypeEnum.CAVE_HOE },
  { itemId: Item.bomb, adIndex: 1, adType: AdTypeEnum.CAVE_BOOM },
];
const PICKAXE_SLOT = 1;
const BACKGROUND_URL = ImagePathUtils.getFGuiBg('minecave', 'WaKuangBj');
const ICONS = { pickaxe: itemUrl('MineCave/tool_pick'), sparePickaxe: itemUrl('MineCave/tool_spare') };
/** Distance after which a press on a tool drags it onto the field. */
const DRAG_THRESHOLD_PX = 35;
/** Screens with a higher ratio of height to width use the taller frame. */
const TALL_RATIO = 1.78;
/** Position of the taller frame. */
const FRAME_Y = 55;
/** Distance by which found items rise before they disappear. */
const RISE_PX = 100;
const RISE_MS = 1000;
const RISING_ICON_SCALE = 1.5;

/** A tool, or a button that refills it for a rewarded ad. */
interface ToolSlot {
  tool: MineCaveMain['tool1'];
  refillButton: UIButton;
  /** Shows how many tools the ad grants. */
  countContainer: UIObject;
  countLabel: { text: string | null };
}

/** The mine screen: the field, the tools and their refills, and the found items. */
export class MineCaveCntlr extends GameCntlr<MineCaveMain> implements SecondListener {
  private _toolSlots: ToolSlot[] = [];
  /** A press on a tool, which can become a drag. */
  private _press: { x: number; y: number } | null = null;
  private readonly _risingIcons = new Set<CC_ItemNumComp>();

  constructor() {
    super(MineCaveMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    MineCaveBinder.bindAll();
    registerComponents(M_MineCaveBoxTile, M_MineCaveTile, M_MineCaveToolClone, M_MineCaveWay, M_ButtonBox);
  }
  /** The field with the cells, which the layout calls "way". */
  private get mineField(): MineFieldCntlr {
    return M_MineCaveWay.of(this.ui.way);
  }
  private countItems(id: number): number {
    return this.serviceMgr.getMaterialCount(MaterialType.ITEM, id);
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = BACKGROUND_URL;
    this.fitFrame();
    this._toolSlots = [
      { tool: ui.tool1, refillButton: ui.btn1, countContainer: ui.gp_t1_count, countLabel: ui.lbl_t1_count },
      { tool: ui.tool2, refillButton: ui.btn2, countContainer: ui.gp_t2_count, countLabel: ui.lbl_t2_count },
      { tool: ui.tool3, refillButton: ui.btn3, countContainer: ui.gp_t3_count, countLabel: ui.lbl_t3_count },
    ];
    this._toolSlots.forEach(({ tool, refillButton }, slot) => {
      tool.on(PointerType.DOWN, () => this.onPress(slot));
      refillButton.onClick(() => this.watchRefillAd(slot));
    });
    this.mineField.initView();
    this.mineField.oreHandler = (x, y, ore) => this.showFoundOre(x, y, ore);
    this.mineField.toolUsedHandler = () => this.selectTool(PICKAXE_SLOT);
    const { sp_check1: sunIronCount, sp_check2: moonSilverCount } = ui;
    CC_PropertyNumComp.of(sunIronCount).refresh(createItemSlot(Item.sunIron));
    CC_PropertyNumComp.of(moonSilverCount).refresh(createItemSlot(Item.moonSilver));
    ui.btnBack.onClick(this.closeMe, this);
    ui.btn_help.onClick(() => this.openModule(FeatureId.Rule, FeatureId.MineCave));
    // The button belongs to a travelling merchant, who has no goods yet.
    ui.btnBuy.onClick(() => showToast('道具不足'));
    // Adds the pickaxes that have accrued since the last visit.
    mineCaveService().reqMineCheckAndRewardPickaxe();
  }
  private get isStageTall(): boolean {
    const { width, height } = LayerManager.instance.stage;
    return height / width > TALL_RATIO;
  }
  protected override get backgrounds(): string[] {
    return [BACKGROUND_URL, this.frameUrl];
  }
  /** Image of the frame around the field. */
  private get frameUrl(): string {
    return ImagePathUtils.getFGuiBg('minecave', this.isStageTall ? 'bannerLong' : 'bannerShort');
  }
  private fitFrame(): void {
    const { img_bg1: frame } = this.ui;
    frame.y = this.isStageTall ? FRAME_Y : 0;
    frame.url = this.frameUrl;
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    const { stage } = LayerManager.instance;
    stage[method](PointerType.MOVE, this.onMove, this);
    stage[method](PointerType.UP, this.onRelease, this);
    stage[method](PointerType.OUT, this.onRelease, this);
    stage[method]('resize', this.fitFrame, this);
    mineCaveService()[method]('GEN_DATA_CHANGED', this.onDataChange, this);
    mineCaveService()[method]('GAIN_REWARD', this.onReward, this);
    serviceOf('BasicItemService')[method]('ME_MATERIAL_UPDATE', this.showToolCounts, this);
    setOneSecondTimer(this, method);
  }
  protected override onShow(): void {
    const moneyBar = CC_TopMoneyComp.of(this.ui.money_comp);
    moneyBar.moduleId = FeatureId.MineCave;
    moneyBar.topInfo = [
      { ...createItemSlot(Item.pickaxe), limit: mineCaveService().pickaxeLimit },
      createItemSlot(Item.sparePickaxe),
      DIAMOND_SLOT,
      GOLD_SLOT,
    ];
    this.selectTool(PICKAXE_SLOT);
    this.showToolCounts();
    this.onSecond();
  }

  // ---- Tools.

  /** Returns how many ads the player can watch for a tool per day, and how many are left. */
  private getAdCounts(adIndex: number): { maxAds: number; remainingAds: number } {
    const maxAds = splitNumbers(MineCaveData.constantConfig[0].advertisementMax)[adIndex];
    return { maxAds, remainingAds: maxAds - mineCaveService().adTimes[adIndex] };
  }
  private showToolCounts(): void {
    const rewards = splitList(MineCaveData.constantConfig[0].advertisementRestore);
    this._toolSlots.forEach(({ tool, refillButton, countContainer, countLabel }, slot) => {
      const { itemId: id, adIndex } = TOOL_SLOTS[slot];
      const ownedCount = this.countItems(id);
      const { maxAds, remainingAds } = this.getAdCounts(adIndex);
      tool.title = `x${formatCount(ownedCount)}`;
      // Without tools, the slot shows the button for an ad instead, as long as there are ads left today.
      tool.visible = ownedCount > 0 || remainingAds <= 0;
      refillButton.visible = countContainer.visible = !tool.visible;
      refillButton.title = `(${remainingAds}/${maxAds})`;
      const [_type, _id, grantedCount] = rewards[adIndex].split(':');
      countLabel.text = `+${grantedCount}`;
    });
    this.showPickaxe();
  }
  /** Shows the number of pickaxes, or of spare ones once those are used up. */
  private showPickaxe(): void {
    const sparePickaxeCount = this.countItems(Item.sparePickaxe);
    const usesSparePickaxe = this.countItems(Item.pickaxe) <= 0 && sparePickaxeCount > 0;
    const { tool, refillButton, countContainer } = this._toolSlots[PICKAXE_SLOT];
    tool.icon = usesSparePickaxe ? ICONS.sparePickaxe : ICONS.pickaxe;
    if (!usesSparePickaxe) return;
    tool.title = `x${formatCount(sparePickaxeCount)}`;
    tool.visible = true;
    refillButton.visible = countContainer.visible = false;
  }
  private selectTool(slot: number): void {
    this.mineField.setToolType(
      slot,
      TOOL_SLOTS.map(({ itemId }) => formatItem(itemId)),
    );
    this._toolSlots.forEach(({ tool }, i) => {
      tool.selection.selectedState = i === slot ? 'selected' : 'unselected';
    });
  }
  private onPress(slot: number): void {
    const sparePickaxeCount = slot === PICKAXE_SLOT ? this.countItems(Item.sparePickaxe) : 0;
    if (this.countItems(TOOL_SLOTS[slot].itemId) + sparePickaxeCount <= 0) return;
    const { mouseX: x, mouseY: y } = LayerManager.instance.stage;
    this._press = { x, y };
    this.selectTool(slot);
  }
  private onMove(): void {
    if (!this._press) return;
    const { mouseX, mouseY } = LayerManager.instance.stage;
    const { x, y } = this._press;
    if (Math.max(Math.abs(mouseX - x), Math.abs(mouseY - y)) <= DRAG_THRESHOLD_PX) return;
    this._press = null;
    this.mineField.instantiateTool();
  }
  private onRelease(): void {
    this._press = null;
  }
  private watchRefillAd(slot: number): void {
    const { adIndex, adType } = TOOL_SLOTS[slot];
    if (this.getAdCounts(adIndex).remainingAds <= 0) showToast('已没有免费广告次数');
    else
      PlatformUtils.playOrSkipAd(
        () => mineCaveService().reqMineTakeAdReward(adIndex),
        /* onFailure */ null,
        adType,
      );
  }

  // ---- Found items

  /** Shows a reward in a dialog, unless it already rises from the broken cell. */
  private onReward({ data: { reward, popup } }: AppEvent<{ reward: BonusWrapper; popup: boolean }>): void {
    if (popup && reward.getAllBonuses().length > 0) showAward(reward);
  }
  /** Shows an item that rises from the broken cell, and fades. */
  private showFoundOre(stageX: number, stageY: number, ore: BonusItem): void {
    const icon = CC_ItemNumComp.createInstance()!;
    const { x, y } = this.ui.globalToLocal(stageX, stageY);
    icon.setXY(x, y);
    icon.setScale(RISING_ICON_SCALE, RISING_ICON_SCALE);
    icon.touchable = false;
    icon.cntlr.refresh(ore);
    this.ui.addChild(icon);
    this._risingIcons.add(icon);
    Tween.get(icon)
      .to({ y: y - RISE_PX, alpha: 0 }, RISE_MS)
      .call(() => {
        this._risingIcons.delete(icon);
        icon.dispose();
      });
  }

  // ---- Time.

  private onDataChange({ data }: AppEvent<{ id: number }>): void {
    // Ads are available again on a new day.
    if (data.id === Mine.watchedAdCounts.id) this.showToolCounts();
    const hasMerchantArrived =
      data.id === Mine.shopTime.id && mineCaveService().shopAppearTime > DateUtil.getServerTimeInMs();
    if (!hasMerchantArrived) return;
    showToast('黑暗中，走来了一个小小矿工');
    this.onSecond();
  }
  onSecond(): void {
    const { ui } = this;
    const now = DateUtil.getServerTimeInMs();
    ui.gp_miner.visible = mineCaveService().shopAppearTime > now;
    const { limit, period } = mineCaveService().pickaxeRefill;
    const isRecovering = this.countItems(Item.pickaxe) < limit;
    ui.lbl_recover_time.visible = isRecovering;
    if (!isRecovering) return;
    const remainingMs = Math.max(0, period - (now - mineCaveService().pickaxeRecoverTime));
    ui.lbl_recover_time.text = `<font color="#59E000">${DateUtil.formatDeltTime('mm:ss', remainingMs)}</font>`;
    if (remainingMs === 0) mineCaveService().reqMineCheckAndRewardPickaxe();
  }

  override hide(): void {
    // The icons themselves are disposed with the screen.
    for (const icon of this._risingIcons) Tween.removeTweens(icon);
    this._risingIcons.clear();
    super.hide();
  }

  // All below is unused so far, meant for a tutorial step that points at a cell, whose table row can refer to this
  // function by name.
  guideTile(): UIObject | undefined {
    return this.mineField.diggableTile;
  }
}
export const MineCaveModule = screenModule(MineCaveCntlr);
