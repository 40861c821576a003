import { FeatureId } from '../../../data/features';
import { LevelData, LevelDirection } from '../../../data/levelData';
import type { CampaignLevelRow, StarRewardRow } from '../../../data/rows';
import { ResBackgroundLoader } from '../../../framework/assets/backgroundLoader';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { openChapterChest, PERCENT_BY_STARS, StarChestCntlr } from '../../comp/starChest';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { RewardState } from '../../services/battle/levelService';
import { showAward } from '../../services/featureService';
import {
  ChapterRewardBinder,
  ChapterRewardCmp,
  ChapterRewardMain,
  LevelStarReward,
} from '../../ui/ChapterReward';
import { AnimationMgr } from '../../utils/animationMgr';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';

const levelService = () => serviceOf('LevelService');
const MAX_STARS = 3;

/** Closes this screen and shows the level in the lobby behind it. */
function showLevel(levelId: number): void {
  GameModuleMgr.me.closeModule(FeatureId.Chapter);
  levelService().setChallengeLevelId(levelId);
}

export class M_LevelStarReward extends withCntlr(LevelStarReward, StarChestCntlr) {}

/** A level with its star chests. */
class LevelRowCntlr extends ComponentCntlr<ChapterRewardCmp, CampaignLevelRow> {
  private _chests!: CL_ListComp<StarRewardRow, M_LevelStarReward>;

  protected override onInited(): void {
    this._chests = createVirtualList(this._ui.list_reward, M_LevelStarReward);
    this._chests.onClick((_row, cell) => cell.cntlr.reqGetStarReward());
    this._ui.btn_detail.onClick(() => GameModuleMgr.me.openModule(FeatureId.LevelInfo, this._data));
    this._ui.btn_goto.onClick(() => showLevel(this._data.id));
  }
  protected override onRefresh(): void {
    const { id, name } = this._data;
    const stars = levelService().getLevelStarNum(id);
    const isReached = id <= levelService().getNextLevelId();
    this._ui.txt_lv.text = name;
    this._chests.refresh(LevelData.getLevelStarReward(id));
    this._ui.comp_bar.value = PERCENT_BY_STARS[stars];
    if (isReached) this._ui.c2.selectedIndex = stars; // One state per number of stars.
    this._ui.c1.selectedState = isReached ? 'reached' : 'unreached';
  }
}
export class M_ChapterRewardCmp extends withCntlr(ChapterRewardCmp, LevelRowCntlr) {}

/** The rewards of a chapter: the star chests of its levels, and the chest for completing it. */
export class ChapterRewardCntlr extends GameCntlr<ChapterRewardMain, number | undefined> {
  private _chapters: number[] = [];
  private _chapter = 0;
  private _levelList!: CL_ListComp<CampaignLevelRow>;
  /** The chapter's first reached level with fewer than 3 stars. */
  private _firstIncompleteLevel: CampaignLevelRow | undefined;

  constructor() {
    super(ChapterRewardMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    ChapterRewardBinder.bindAll();
    registerComponents(M_ChapterRewardCmp, M_LevelStarReward);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._levelList = createVirtualList(ui.list_chapter, M_ChapterRewardCmp);
    ui.btn_reward.onClick(() => openChapterChest(this._chapter, ui.btn_reward));
    ui.btn_onekey.onClick(this.claimAllChests, this);
    ui.btn_l.onClick(() => this.navigate(-1));
    ui.btn_r.onClick(() => this.navigate(1));
    ui.btn_jumplast.onClick(() => {
      if (this._firstIncompleteLevel) showLevel(this._firstIncompleteLevel.id);
    });
  }
  protected override onShow(): void {
    this._chapter = this._data ?? 0;
    this.refreshView();
  }
  protected override onHide(): void {
    if (this._ui) AnimationMgr.me.removeAni(this._ui.btn_reward);
  }

  refreshView(): void {
    // The next chapter is shown too, as a preview.
    const currentChapter = levelService().getCurrChapter();
    this._chapters = LevelData.getChapterIdList().filter((id) => id > 0 && id <= currentChapter + 1);
    if (!this._chapters.includes(this._chapter)) this._chapter = currentChapter;
    this.showChapter();
  }
  private navigate(offset: number): void {
    this._chapter = this._chapters[this._chapters.indexOf(this._chapter) + offset] ?? this._chapter;
    this.showChapter();
  }
  private showChapter(): void {
    const { ui, _chapter: chapter } = this;
    const index = this._chapters.indexOf(chapter);
    ui.btn_l.visible = index > 0;
    ui.btn_r.visible = index < this._chapters.length - 1;
    ui.comp_redL.visible =
      ui.btn_l.visible && levelService().haveNoGetChapterReward2(chapter, LevelDirection.earlier);
    ui.comp_redR.visible =
      ui.btn_r.visible && levelService().haveNoGetChapterReward2(chapter, LevelDirection.later);
    ui.txt_chapter.text = `第${chapter}章`;
    ui.img_bg.url = ImagePathUtils.getChapterBannerImg(chapter);
    // Preloads the banners of the neighbouring chapters, so that the frame isn't empty after a switch.
    const neighbours = [this._chapters[index - 1], this._chapters[index + 1]].filter(Boolean);
    ResBackgroundLoader.addFirst(
      neighbours.map((id) => ImagePathUtils.getChapterBannerImg(id)),
      [],
    );
    this.refreshBoxList();
    ui.list_chapter.scrollPane?.scrollToTop();
    this.refreshBoxGetState();
  }

  /** Refreshes the levels, whose star chests may have been claimed. */
  refreshBoxList(): void {
    const { ui, _chapter: chapter } = this;
    const levels = LevelData.getLevelsByChapterId(chapter);
    const nextLevelId = levelService().getNextLevelId();
    this._levelList.refresh(levels);
    this._firstIncompleteLevel = levels.find(
      ({ id }) => id <= nextLevelId && levelService().getLevelStarNum(id) !== MAX_STARS,
    );
    ui.gp_last.visible = Boolean(this._firstIncompleteLevel);
    ui.txt_last.text = `上一个未完美通关关卡：${this._firstIncompleteLevel?.name ?? ''}`;
    const hasClaimableChest = levelService().chapterHaveNoGetRewardList(chapter).length > 0;
    setButtonAvailable(ui.btn_onekey, hasClaimableChest, ui.comp_redO);
  }
  private get rewardText(): string {
    const lastLevelId = LevelData.getChapterMaxLevel(this._chapter)?.id ?? 0;
    const remainingLevels = lastLevelId - levelService().getCurrLevel();
    if (remainingLevels > 0) return `还需通关${remainingLevels}关，即可领取章节大奖`;
    if (this.rewardState === RewardState.claimable) return '章节大奖可以领取了';
    // The current chapter only has no levels left if it is the last one.
    return this._chapter === levelService().getCurrChapter() ? '已通过所有章节' : '章节大奖已领取';
  }
  private get rewardState(): number {
    return levelService().getChapterFinalRewardStatus(this._chapter);
  }
  /** Refreshes the chest for completing the chapter. */
  refreshBoxGetState(): void {
    const { cntr_state, btn_reward, txt_next } = this.ui;
    txt_next.text = this.rewardText;
    cntr_state.selectedIndex = this.rewardState; // The states are in the order of `RewardState`.
    if (this.rewardState === RewardState.claimable) AnimationMgr.me.addShakeAni(btn_reward);
    else AnimationMgr.me.removeAni(btn_reward);
  }

  /** Claims all star chests of the chapter. */
  private claimAllChests(): void {
    const rows = levelService().chapterHaveNoGetRewardList(this._chapter);
    if (rows.length > 0) levelService().reqMainLevelTakeStarReward(rows, showAward);
    else showPlainToast('暂无可领取奖励');
  }
}
export const ChapterRewardModule = screenModule(ChapterRewardCntlr, [
  ['LevelService', 'MAIN_LEVEL_INFO_CHANGE', 'refreshView'],
  ['LevelService', 'START_REWARD_LIST_CHANGE', 'refreshBoxList'],
  ['LevelService', 'CHAPTER_REWARD_LIST_CHANGE', 'refreshBoxGetState'],
]);
