// The chest for one star of a level.

import type { UIButton } from '../../engine/ui/uiButton';
import type { UIObject } from '../../engine/ui/uiObject';
import { BonusWrapper } from '../../framework/base/bonus';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import type { DungeonStarRewardSettingRow } from '../data/rows';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceMgr } from '../framework/serviceMgr';
import { type LevelService, RewardState } from '../services/battle/levelService';
import { AnimationMgr } from '../utils/animationMgr';
import { CompCntlr } from './compCntlr';

const Id = { levels: 5, award: 10315, preview: 10342 } as const;
const levels = (): LevelService => ServiceMgr.me.getService<LevelService>(Id.levels)!;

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
    if (state === RewardState.open)
      ServiceMgr.me.getService(Id.preview)?.showAward({
        target: this._ui.btn_reward,
        awards: BonusWrapper.parseFromString(this._data.dungeonStarReward, true),
      });
    else if (state === RewardState.claimable)
      levels().reqMainLevelTakeStarReward([this._data.id], (reward) =>
        GameModuleMgr.me.openModule(Id.award, reward),
      );
  }
  protected override onDispose(): void {
    AnimationMgr.me.removeAni(this._ui.btn_reward);
  }
}
