// A research in the tree, and the details of the selected one.

import { DateUtil } from '../../../base/dateUtil';
import { getResearchMs } from '../../../data/economy';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { FurnaceDetailsViewSkin, FurnaceItemSkin } from '../../ui/Furnace';
import { ImagePathUtils } from '../../utils/imagePathUtils';

const DEFAULT_ICON = '1';
/** Service for research, which screens and tables call furnace. */
export const researchService = () => serviceOf('FurnaceService');
export const formatResearchTime = (ms: number): string => DateUtil.formatDeltTime('HH:mm:ss', ms);

/** Creates an animation that plays in a loop. */
const createClip = (name: string): AnimAvatarWrapper =>
  new AnimAvatarWrapper().setAnimAvatar('spn', ImagePathUtils.getAniSpinePath(name), name).loopAnim(name);
const imagePath = (name: string): string => ImagePathUtils.getUIImgPath('furnace', name);

/** A research in the tree, or in the details next to it. */
class ResearchCellCntlr extends ComponentCntlr<FurnaceItemSkin, ResearchInfo> {
  /** True in the details next to the tree, where the cell shows only the level. */
  showsOnlyLevel = false;

  protected override onInited(): void {
    this._ui.img_fusing.displayObject.addChild(createClip('tianfushengji')); // Glow of a running research.
    this._ui.img_mask.url = imagePath('blackMask');
  }
  set selected(isSelected: boolean) {
    this._ui.img_selected.visible = isSelected;
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: research } = this;
    const { name, level, maxLevel, cfg, branch } = research;
    ui.sp_icon.url = imagePath(cfg.icon || DEFAULT_ICON);
    ui.lb_name.text = name;
    ui.lb_lv.text = `${level}/${maxLevel}`;
    // `sp_bar` is for the details, `sp_bar1` for the tree.
    for (const bar of [ui.sp_bar, ui.sp_bar1]) {
      bar.max = maxLevel;
      bar.value = level;
    }
    ui.img_max.visible = research.isMaxLevel;
    ui.img_mask.visible = !research.isUnlocked;

    const isInTree = !this.showsOnlyLevel;
    const canStart = research.isUpgradable && !researchService().getCurrentResearch(branch);
    ui.sp_bar.visible = !isInTree;
    ui.sp_bar1.visible = isInTree;
    ui.gp_name.visible = isInTree;
    ui.img_fusing.visible = isInTree && research.isInResearch;
    ui.img_red.visible = isInTree && canStart;
  }
}
export class FurnaceItem extends withCntlr(FurnaceItemSkin, ResearchCellCntlr) {}

/** Describes the selected research: its current and next bonus, and the duration of the next level. */
export class DetailsCntlr extends ComponentCntlr<FurnaceDetailsViewSkin, ResearchInfo> {
  protected override onInited(): void {
    this._ui.gp_shalou.displayObject.addChild(createClip('shalou')); // Hourglass.
    FurnaceItem.of(this._ui.sp_item).showsOnlyLevel = true;
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: research } = this;
    const { cfg, currentBonusText, nextBonusText, isMaxLevel, isInResearch } = research;
    const describeBonus = (bonus: string): string => (bonus ? cfg.des + bonus : '');
    FurnaceItem.of(ui.sp_item).refresh(research);
    ui.lbl_name.text = research.name;
    ui.gp_shalou.visible = isInResearch;
    ui.img_shalou.visible = !isInResearch;
    const hasNextLevel = !isMaxLevel && nextBonusText !== '';
    ui.lbl_curr.text = research.level > 0 ? describeBonus(currentBonusText) : '还没有研究';
    ui.lbl_next.text = describeBonus(nextBonusText);
    ui.gp_next.visible = hasNextLevel;
    ui.ico_arrow.visible = hasNextLevel;
    ui.gp_time.visible = hasNextLevel && research.isUnlocked;
    this.time = getResearchMs(getUserGenData(), research.type, DateUtil.getServerTimeInMs());
    researchService().selectedResearchMap[research.branch] = research; // Unused so far: for other screens.
  }
  /** Duration of the next level, or the remaining time while it is researched. */
  set time(ms: number) {
    this._ui.lbl_time.text = formatResearchTime(ms);
  }
}
export class FurnaceDetailsView extends withCntlr(FurnaceDetailsViewSkin, DetailsCntlr) {}
