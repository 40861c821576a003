// Chests of the campaign: for the stars of a level, and for the end of a chapter.

import { BonusWrapper } from '../../base/bonus';
import { ChapterRewardData } from '../../data/levelData';
import type { DungeonStarRewardSettingRow } from '../../data/rows';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIObject } from '../../engine/ui/uiObject';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { serviceOf } from '../framework/serviceMgr';
import { RewardState } from '../services/battle/levelService';
import { showAward } from '../services/featureService';
import { AnimationMgr } from '../utils/animationMgr';
import { CompCntlr } from './compCntlr';

const levels = () => serviceOf('LevelService');

function preview(target: UIObject, awards: string | undefined): void {
  serviceOf('PreviewAwardService').showAward({ target, awards: BonusWrapper.parseFromString(awards, true) });
}
/** Before it is earned, a touch shows what is inside. */
export function openChapterChest(chapter: number, button: UIObject): void {
  const state = levels().getChapterFinalRewardStatus(chapter);
  if (state === RewardState.open)
    preview(button, ChapterRewardData.getInfoByChapterId(chapter)?.chapterReward);
  else if (state === RewardState.claimable)
    levels().reqMainLevelTakeChapterReward([chapter], (_result, reward) => showAward(reward));
}

/** Every package that shows chests has its own. */
interface Chest extends GameComponent {
  btn_reward: UIButton;
  img_Null: UIObject;
  txt_condition: UIObject;
}

export class StarChestCntlr extends CompCntlr<Chest, DungeonStarRewardSettingRow> {
  private get state(): number {
    const { dungeonID, needNum } = this._data;
    return levels().getLevelRewardStatus(dungeonID)[needNum - 1] ?? RewardState.open;
  }
  protected override onRefresh(): void {
    const { btn_reward, img_Null, txt_condition } = this._ui;
    const { state } = this;
    const { condition } = this._data;
    txt_condition.text = condition === -1 ? '通关' : `血量${condition}%`;
    img_Null.visible = state === RewardState.claimed;
    btn_reward.visible = state !== RewardState.claimed;
    btn_reward.grayed = state === RewardState.open;
    if (state === RewardState.claimable) AnimationMgr.me.addShakeAni(btn_reward);
    else AnimationMgr.me.removeAni(btn_reward);
  }
  /** Before it is earned, a touch shows what is inside. */
  reqGetStarReward(): void {
    const { state } = this;
    if (state === RewardState.open) preview(this._ui.btn_reward, this._data.dungeonStarReward);
    else if (state === RewardState.claimable) levels().reqMainLevelTakeStarReward([this._data.id], showAward);
  }
  protected override onDispose(): void {
    AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
}
