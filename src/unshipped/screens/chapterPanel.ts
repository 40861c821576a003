// For a lobby that shows chapters. Its chapter panel is hidden until `M_LobbyCopyComp.of(ui.comp_copy).refresh({ … })`
// fills it, which requires `registerComponents(...chapterPanel)`. `listChapters` fills the bar on the right.

import type { CampaignLevelRow } from '../../data/rows';
import { ComponentCntlr, withCntlr } from '../../game/comp/componentCntlr';
import { openChapterChest } from '../../game/comp/starChest';
import { createNonVirtualList, createVirtualList } from '../../game/comp/virtualList';
import { serviceOf } from '../../game/registry/serviceMgr';
import { RewardState } from '../../game/services/battle/levelService';
import { ChapterEntryComp, LobbyCopyComp, LobbyCopyStarComp, type LobbyFunComp } from '../../game/ui/Lobby';
import { AnimationMgr } from '../../game/utils/animationMgr';
import type { CL_ListComp } from '../../game/utils/clListComp';
import { ImagePathUtils } from '../../game/utils/imagePathUtils';

const levelService = () => serviceOf('LevelService');

/** Button with the number and image of a chapter. */
class ChapterCntlr extends ComponentCntlr<ChapterEntryComp, number> {
  set showRed(isVisible: boolean) {
    this._ui.btn_chapter.comp_redPoint.visible = isVisible;
  }
  protected override onRefresh(): void {
    const chapter = this._data;
    // In this font, `d` and `z` are the characters 第 and 章.
    this._ui.lb_chapter.text = `d${chapter}z`;
    this._ui.grayed = levelService().getCurrChapter() < chapter;
    this._ui.btn_chapter.icon = ImagePathUtils.getChapterIcon(chapter);
    this.showRed = levelService().chapterHaveNoGetReward(chapter);
  }
}
export class M_ChapterEntryComp extends withCntlr(ChapterEntryComp, ChapterCntlr) {}

/** Icon of a level. It looks the same for all levels, so the row isn't used. */
class LevelCntlr extends ComponentCntlr<LobbyCopyStarComp, CampaignLevelRow> {}
export class M_LobbyCopyStarComp extends withCntlr(LobbyCopyStarComp, LevelCntlr) {}

export interface ChapterRecord {
  chapter: number;
  levels: readonly CampaignLevelRow[];
  /** `RewardState` of the chapter's chest. */
  reward: number;
}

/** Panel with a chapter, its levels and its chest. */
class PanelCntlr extends ComponentCntlr<LobbyCopyComp, ChapterRecord> {
  /** Called when the player clicks the chapter. */
  chapterClickHandler: (() => void) | null = null;
  private _levels!: CL_ListComp<CampaignLevelRow>;

  protected override onInited(): void {
    const { list_level, btn_reward, comp_chapter } = this._ui;
    this._levels = createVirtualList(list_level, M_LobbyCopyStarComp);
    btn_reward.onClick(() => {
      if (this._data) openChapterChest(this._data.chapter, btn_reward);
    });
    comp_chapter.onClick(() => this.chapterClickHandler?.());
  }
  protected override onRefresh(): void {
    const { comp_chapter, btn_reward, img_Null } = this._ui;
    const { chapter, levels: rows, reward } = this._data;
    this._ui.visible = true;
    this._levels.refresh(rows);
    M_ChapterEntryComp.of(comp_chapter).refresh(chapter);
    // Replaces the badge that `refresh` has set for this chapter by one for all chapters.
    M_ChapterEntryComp.of(comp_chapter).showRed = levelService().haveNoGetReward();
    img_Null.visible = reward === RewardState.claimed;
    btn_reward.visible = reward !== RewardState.claimed;
    btn_reward.grayed = reward === RewardState.unreached;
    btn_reward.comp_redPoint.visible = reward === RewardState.claimable;
    if (reward === RewardState.claimable) AnimationMgr.me.addShakeAni(btn_reward);
    else AnimationMgr.me.removeAni(btn_reward);
  }
  protected override onDispose(): void {
    AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
}
export class M_LobbyCopyComp extends withCntlr(LobbyCopyComp, PanelCntlr) {}

export const chapterPanel = [M_ChapterEntryComp, M_LobbyCopyStarComp, M_LobbyCopyComp];

/** Adds a list of chapters to the bar. Returns a function that switches between chapters and features. */
export function listChapters(
  { list_chapter, list_entry }: LobbyFunComp,
  chapters: number[],
  onChapterSelected: (chapter: number) => void,
): () => void {
  createNonVirtualList(list_chapter, M_ChapterEntryComp).onClick(onChapterSelected).refresh(chapters);
  return () => {
    list_entry.visible = list_chapter.visible;
    list_chapter.visible = !list_entry.visible;
  };
}
