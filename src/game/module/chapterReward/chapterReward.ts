// Chapter by chapter: what was won in each level, and the great chest at the end.

import { ModuleId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import type { ChapterSettingRow, DungeonStarRewardSettingRow } from '../../../data/rows';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { openChapterChest, PERCENT_BY_STARS, StarChestCntlr } from '../../comp/starChest';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { RewardState } from '../../services/battle/levelService';
import { showAward } from '../../services/featureService';
import {
  ChapterRewardBinder,
  ChapterRewardCmp,
  ChapterRewardMain,
  LevelStarReward,
} from '../../ui/ChapterReward';
import { AnimationMgr } from '../../utils/animationMgr';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { setPayable } from '../../utils/matNotEnough';
import { showPlainTip } from '../../utils/tips';

const levelService = () => serviceOf('LevelService');
const ALL_STARS = 3;

/** Closes this screen and shows the page of the level, which lies behind it. */
function goTo(levelId: number): void {
  GameModuleMgr.me.closeModule(ModuleId.Chapter);
  levelService().setChallengeLevelId(levelId);
}

export class M_LevelStarReward extends withCntlr(LevelStarReward, StarChestCntlr) {}

class LevelRowCntlr extends CompCntlr<ChapterRewardCmp, ChapterSettingRow> {
  private _chests!: CL_ListComp<DungeonStarRewardSettingRow>;

  protected override onInited(): void {
    this._chests = recordList(this._ui.list_reward, M_LevelStarReward);
    this._chests.onClick((_row, cell) => cell.cntlr.reqGetStarReward());
    this._ui.btn_detail.onClick(() => GameModuleMgr.me.openModule(ModuleId.LevelInfo, this._data));
    this._ui.btn_goto.onClick(() => goTo(this._data.id));
  }
  protected override onRefresh(): void {
    const { id, name } = this._data;
    const stars = levelService().getLevelStarNum(id);
    const reached = id <= levelService().getNextLevelId();
    this._ui.txt_lv.text = name;
    this._chests.refresh(LevelData.getLevelStarReward(id));
    this._ui.comp_bar.value = PERCENT_BY_STARS[stars];
    if (reached) this._ui.c2.selectedIndex = stars;
    this._ui.c1.selectedIndex = reached ? 1 : 0;
  }
}
export class M_ChapterRewardCmp extends withCntlr(ChapterRewardCmp, LevelRowCntlr) {}

export class ChapterRewardCntlr extends GameCntlr<ChapterRewardMain, number | undefined> {
  private _chapters: number[] = [];
  private _chapter = 0;
  private _list!: CL_ListComp<ChapterSettingRow>;
  /** The first level of the chapter that the player could still win with more stars. */
  private _imperfect: ChapterSettingRow | undefined;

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
    this._list = recordList(ui.list_chapter, M_ChapterRewardCmp);
    ui.btn_reward.onClick(() => openChapterChest(this._chapter, ui.btn_reward));
    ui.btn_onekey.onClick(this.onOneKey, this);
    ui.btn_l.onClick(() => this.turn(-1));
    ui.btn_r.onClick(() => this.turn(1));
    ui.btn_jumplast.onClick(() => {
      if (this._imperfect) goTo(this._imperfect.id);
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
    const current = levelService().getCurrChapter();
    this._chapters = LevelData.getChapterIdList().filter((id) => id > 0 && id <= current + 1);
    if (!this._chapters.includes(this._chapter)) this._chapter = current;
    this.showChapter();
  }
  private turn(by: number): void {
    this._chapter = this._chapters[this._chapters.indexOf(this._chapter) + by] ?? this._chapter;
    this.showChapter();
  }
  private showChapter(): void {
    const { ui, _chapter: chapter } = this;
    const index = this._chapters.indexOf(chapter);
    ui.btn_l.visible = index > 0;
    ui.btn_r.visible = index < this._chapters.length - 1;
    ui.comp_redL.visible = ui.btn_l.visible && levelService().haveNoGetChapterReward2(chapter, true);
    ui.comp_redR.visible = ui.btn_r.visible && levelService().haveNoGetChapterReward2(chapter, false);
    ui.txt_chapter.text = `第${chapter}章`;
    ui.img_bg.url = ImagePathUtils.getChapterBannerImg(chapter);
    this.refreshBoxList();
    ui.list_chapter.scrollPane?.scrollTop();
    this.refreshBoxGetState();
  }

  refreshBoxList(): void {
    const { ui, _chapter: chapter } = this;
    const rows = LevelData.getLevelsByChapterId(chapter);
    const next = levelService().getNextLevelId();
    this._list.refresh(rows);
    this._imperfect = rows.find(({ id }) => id <= next && levelService().getLevelStarNum(id) !== ALL_STARS);
    ui.gp_last.visible = Boolean(this._imperfect);
    ui.txt_last.text = `上一个未完美通关关卡：${this._imperfect?.name ?? ''}`;
    setPayable(ui.btn_onekey, levelService().chapterHaveNoGetRewardList(chapter).length > 0, ui.comp_redO);
  }
  private get rewardWords(): string {
    const left = (LevelData.getChapterMaxLevel(this._chapter)?.id ?? 0) - levelService().getCurrLevel();
    if (left > 0) return `还需通关${left}关，即可领取章节大奖`;
    if (this.rewardState === RewardState.claimable) return '章节大奖可以领取了';
    return this._chapter === levelService().getCurrChapter() ? '已通过所有章节' : '章节大奖已领取';
  }
  private get rewardState(): number {
    return levelService().getChapterFinalRewardStatus(this._chapter);
  }
  refreshBoxGetState(): void {
    const { cntr_state, btn_reward, txt_next } = this.ui;
    txt_next.text = this.rewardWords;
    cntr_state.selectedIndex = this.rewardState;
    if (this.rewardState === RewardState.claimable) AnimationMgr.me.addShakeAni(btn_reward);
    else AnimationMgr.me.removeAni(btn_reward);
  }

  private onOneKey(): void {
    const rows = levelService().chapterHaveNoGetRewardList(this._chapter);
    if (rows.length > 0) levelService().reqMainLevelTakeStarReward(rows, showAward);
    else showPlainTip('暂无可领取奖励');
  }
}
export const ChapterRewardModule = screenModule(ChapterRewardCntlr, [
  ['LevelService', 'MAIN_LEVEL_INFO_CHANGE', 'refreshView'],
  ['LevelService', 'START_REWARD_LIST_CHANGE', 'refreshBoxList'],
  ['LevelService', 'CHAPTER_REWARD_LIST_CHANGE', 'refreshBoxGetState'],
]);
