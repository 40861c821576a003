// For a screen with the star chests of each level, which can all be claimed at once. Registered in
// `unshippedScreens.ts`.

import { FeatureId } from '../../data/features';
import { CC_Star, Star_Type } from '../../game/comp/common/stars';
import { withCntlr } from '../../game/comp/componentCntlr';
import { PopupCntlr } from '../../game/comp/popup';
import { LevelSelectorCntlr, StarChestCntlr } from '../../game/comp/starChest';
import { GameModuleMgr } from '../../game/registry/gameModuleMgr';
import { screenModule } from '../../game/registry/screenModule';
import { serviceOf } from '../../game/registry/serviceMgr';
import { RewardState } from '../../game/services/battle/levelService';
import { showAward } from '../../game/services/featureService';
import {
  ChallengeLevelComp,
  ChallengeRewardBox,
  LevelAwardBinder,
  LevelAwardMain,
} from '../../game/ui/LevelAward';
import { setButtonAvailable } from '../../game/utils/buttonState';
import { showPlainToast } from '../../game/utils/toasts';

const levelService = () => serviceOf('LevelService');
const MAX_STARS = 3;

/** Chest that the player opens with a tap. */
class ChestCntlr extends StarChestCntlr {
  protected override onInited(): void {
    this._ui.btn_reward.onClick(this.reqGetStarReward, this);
  }
}
export class M_ChallengeRewardBox extends withCntlr(ChallengeRewardBox, ChestCntlr) {}

/** Returns whether a level has an unclaimed reward. Rewards for whole chapters are claimed on another screen. */
const hasLevelReward = (): boolean => levelService().haveNoGetReward(/* includesFinalReward */ false);

/** A level with its chests, and a button that claims the rewards of all levels. */
class LevelCntlr extends LevelSelectorCntlr<ChallengeLevelComp, M_ChallengeRewardBox> {
  protected readonly Chest = M_ChallengeRewardBox;

  protected override onInited(): void {
    super.onInited();
    this._ui.btn_info.onClick(() => GameModuleMgr.me.openModule(FeatureId.LevelInfo, this.level));
    this._ui.btn_gainall.onClick(() => {
      if (hasLevelReward()) levelService().reqOneKeyTakeReward(showAward);
      else showPlainToast('没有奖励可领取');
    });
  }
  set levelId(id: number) {
    // The player can see one level beyond the next one.
    this._lastSelectableIndex = Math.min(
      this.indexOf(levelService().getNextLevelId()) + 1,
      this._levels.length - 1,
    );
    this.selectLevel(this.indexOf(id));
  }
  protected onLevelSelected(): void {
    this.refresh();
  }
  protected override onRefresh(): void {
    super.onRefresh();
    const { _ui: ui, level } = this;
    if (!level) return;
    // In this font, `d` and `g` are the characters 第 and 关.
    ui.txt_level.text = `d${level.name}g`;
    const curr = levelService().getLevelStarNum(level.id);
    CC_Star.of(ui.comp_star).refresh({ curr, max: MAX_STARS, starType: Star_Type.Item });
    // `img_ylq` is the label "claimed".
    ui.img_ylq.visible = levelService()
      .getLevelRewardStatus(level.id)
      .every((state) => state === RewardState.claimed);
    setButtonAvailable(ui.btn_gainall, hasLevelReward());
  }
}
export class M_ChallengeLevelComp extends withCntlr(ChallengeLevelComp, LevelCntlr) {}

/** The dialog with the rewards of single levels. Opens at a level with an unclaimed reward. */
export class LevelAwardCntlr extends PopupCntlr<LevelAwardMain> {
  constructor() {
    super(LevelAwardMain, { binder: LevelAwardBinder, logic: [M_ChallengeLevelComp, M_ChallengeRewardBox] });
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onShow(): void {
    const levelWithReward = levelService().haveRewardLevelId();
    M_ChallengeLevelComp.of(this.ui.comp_level).levelId =
      levelWithReward > 0 ? levelWithReward : levelService().getNextLevelId();
  }
  refreshView(): void {
    M_ChallengeLevelComp.of(this.ui.comp_level).refresh();
  }
}
export const LevelAwardModule = screenModule(LevelAwardCntlr, [
  ['LevelService', 'START_REWARD_LIST_CHANGE', 'refreshView'],
]);
