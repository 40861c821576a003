// Reward chests of the campaign, for the stars of a level and for completed chapters.

import { BonusWrapper } from '../../base/bonus';
import { ChapterRewardData, LevelData, LevelDirection } from '../../data/levelData';
import type { CampaignLevelRow, StarRewardRow } from '../../data/rows';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIList } from '../../engine/ui/uiList';
import type { UIObject } from '../../engine/ui/uiObject';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { serviceOf } from '../registry/serviceMgr';
import { RewardState } from '../services/battle/levelService';
import { showAward } from '../services/featureService';
import { AnimationMgr } from '../utils/animationMgr';
import type { CL_ListComp } from '../utils/clListComp';
import { ComponentCntlr } from './componentCntlr';
import { type CellClass, createNonVirtualList } from './virtualList';

const levelService = () => serviceOf('LevelService');

function showPreview(target: UIObject, awards: string | undefined): void {
  serviceOf('PreviewAwardService').showAward({ target, awards: BonusWrapper.parseOrEmpty(awards) });
}
/** Claims the reward of a chapter, or previews it if it isn't available yet. */
export function openChapterChest(chapter: number, button: UIObject): void {
  const state = levelService().getChapterFinalRewardStatus(chapter);
  if (state === RewardState.unreached)
    showPreview(button, ChapterRewardData.getInfoByChapterId(chapter)?.chapterReward);
  else if (state === RewardState.claimable)
    levelService().reqMainLevelTakeChapterReward([chapter], (_result, reward) => showAward(reward));
}

/** Children that the chest components of all packages have in common. */
interface Chest extends GameComponent {
  btn_reward: UIButton;
  img_Null: UIObject;
  txt_condition: UIObject;
}

/** Chest for the stars of a level. */
export class StarChestCntlr extends ComponentCntlr<Chest, StarRewardRow> {
  private get state(): number {
    const { dungeonID: level, needNum: neededStars } = this._data;
    // A level has one chest for each star.
    return levelService().getLevelRewardStatus(level)[neededStars - 1] ?? RewardState.unreached;
  }
  protected override onRefresh(): void {
    const { btn_reward, img_Null, txt_condition } = this._ui;
    const { state } = this;
    const { condition } = this._data;
    // The condition is the remaining hit points of the house in percent, or -1 for any victory.
    txt_condition.text = condition === -1 ? '通关' : `血量${condition}%`;
    img_Null.visible = state === RewardState.claimed; // The empty chest.
    btn_reward.visible = state !== RewardState.claimed;
    btn_reward.grayed = state === RewardState.unreached;
    if (state === RewardState.claimable) AnimationMgr.me.addShakeAni(btn_reward);
    else AnimationMgr.me.removeAni(btn_reward);
  }
  /** Claims the reward of the chest, or previews it if it isn't available yet. */
  reqGetStarReward(): void {
    const { state } = this;
    if (state === RewardState.unreached) showPreview(this._ui.btn_reward, this._data.dungeonStarReward);
    else if (state === RewardState.claimable)
      levelService().reqMainLevelTakeStarReward([this._data.id], showAward);
  }
  protected override onDispose(): void {
    AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
}

/** Progress of the bar in percent, by number of stars. The bar begins at the chest for the first star. */
export const PERCENT_BY_STARS = [0, 0, 50, 100];

interface LevelSelector extends GameComponent {
  list_reward: UIList<GameComponent>;
  comp_bar: { value: number };
  btn_left: UIObject;
  btn_right: UIObject;
  comp_redL: UIObject;
  comp_redR: UIObject;
}

/** Shows the chests of a level, with buttons for the previous and next level. */
export abstract class LevelSelectorCntlr<
  U extends LevelSelector,
  Cell extends GameComponent,
> extends ComponentCntlr<U> {
  protected readonly _levels = LevelData.getCopyList();
  protected _chests!: CL_ListComp<StarRewardRow, Cell>;
  private _selectedIndex = 0;
  /** Index of the last level that the player can select. */
  protected _lastSelectableIndex = 0;

  protected abstract readonly Chest: CellClass<StarRewardRow, GameComponent, Cell>;
  /** Called when the player selects another level. */
  protected abstract onLevelSelected(levelId: number): void;

  protected override onInited(): void {
    this._chests = createNonVirtualList(this._ui.list_reward, this.Chest);
    this._ui.btn_left.onClick(() => this.selectLevel(this._selectedIndex - 1));
    this._ui.btn_right.onClick(() => this.selectLevel(this._selectedIndex + 1));
  }
  /** Returns the index of a level, or 0 if it is unknown. */
  protected indexOf(levelId: number): number {
    const index = this._levels.findIndex(({ id }) => id === levelId);
    return Math.max(0, index);
  }
  protected get level(): CampaignLevelRow | undefined {
    return this._levels[this._selectedIndex];
  }
  protected selectLevel(index: number): void {
    const level = this._levels[index];
    if (!level) return;
    this._selectedIndex = index;
    this.onLevelSelected(level.id);
  }

  protected override onRefresh(): void {
    const { level } = this;
    if (!level) return;
    const { comp_bar, btn_left, btn_right, comp_redL, comp_redR } = this._ui;
    this._chests.refresh(LevelData.getLevelStarReward(level.id));
    comp_bar.value = PERCENT_BY_STARS[levelService().getLevelStarNum(level.id)] ?? 0;
    btn_left.visible = this._selectedIndex > 0;
    btn_right.visible = this._selectedIndex < this._lastSelectableIndex;
    comp_redL.visible = btn_left.visible && levelService().haveNoGetReward2(level.id, LevelDirection.earlier);
    comp_redR.visible = btn_right.visible && levelService().haveNoGetReward2(level.id, LevelDirection.later);
  }
}
