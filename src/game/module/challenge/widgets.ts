// Components of the first lobby page: star chests, the next level, and the current task.

import { BonusWrapper } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import type { CampaignLevelRow } from '../../../data/rows';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { LevelSelectorCntlr, StarChestCntlr } from '../../comp/starChest';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { type MedalInfo, type MedalTaskInfo, MedalTaskState } from '../../services/growth/medalService';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { LevelInfo2Comp, LevelInfoComp, LevelStarReward, LobbyTaskComp } from '../../ui/Challenge';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { M_LobbyHeroComp, M_LobbyMiddleComp } from './teamAndGuest';

const levelService = () => serviceOf('LevelService');

export class M_LevelStarReward extends withCntlr(LevelStarReward, StarChestCntlr) {}

/** The star chests of a level, with arrows to the earlier levels. */
class StarPanelCntlr extends LevelSelectorCntlr<LevelInfo2Comp, M_LevelStarReward> {
  protected readonly Chest = M_LevelStarReward;
  changeLevelHandler: ((levelId: number) => void) | null = null;

  protected override onInited(): void {
    super.onInited();
    this._chests.onClick((_row, cell) => M_LevelStarReward.of(cell).reqGetStarReward());
    this.onLevelPassed();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    levelService()[method]('MAIN_LEVEL_INFO_CHANGE', this.onLevelPassed, this);
    levelService()[method]('REPLACE_MAIN_LEVEL', this.onLevelReplaced, this);
  }
  private onLevelPassed(): void {
    this._lastSelectableIndex = this.indexOf(levelService().getNextLevelId());
    this.selectLevel(this._lastSelectableIndex);
  }
  private onLevelReplaced({ data }: AppEvent<{ levelId: number }>): void {
    this.selectLevel(this.indexOf(data.levelId));
  }
  protected onLevelSelected(levelId: number): void {
    this.changeLevelHandler?.(levelId);
  }
}
export class M_LevelInfo2Comp extends withCntlr(LevelInfo2Comp, StarPanelCntlr) {}

/** Title of the selected level, with a button that shows details. */
class LevelTitleCntlr extends ComponentCntlr<LevelInfoComp, number> {
  private _level: CampaignLevelRow | undefined;
  protected override onInited(): void {
    this._ui.btn_info.onClick(() => GameModuleMgr.me.openModule(FeatureId.LevelInfo, this._level));
  }
  protected override onRefresh(): void {
    this._level = LevelData.getInfoById(this._data);
    // In this font, `d` and `g` are the characters 第 and 关.
    this._ui.txt_level.text = `d${this._level?.name ?? ''}g`;
  }
}
export class M_LevelInfoComp extends withCntlr(LevelInfoComp, LevelTitleCntlr) {}

// ---- The current medal task.

const medalService = () => serviceOf('MedalService');

/** Shows the next medal task. Without one, the next medal can be claimed. */
class MedalTaskCntlr extends ComponentCntlr<LobbyTaskComp> {
  private _completionAnimation!: AnimAvatarWrapper;

  protected override onInited(): void {
    const path = ImagePathUtils.getAniMcPath('xunzhangwancheng');
    this._completionAnimation = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'xunzhangwancheng');
    this._ui.gp_ani.displayObject.addChild(this._completionAnimation);
    CC_ItemB.of(this._ui.sp_item).hasClick = false;
    this._ui.sp_item.onClick(() => GameModuleMgr.me.openModule(FeatureId.Medal));
    this._ui.img_bg.onClick(this.onClick, this);
  }
  private onClick(): void {
    const task = medalService().getCurrTaskInfo();
    if (!task) {
      GameModuleMgr.me.openModule(FeatureId.Medal);
      return;
    }
    const { id, jump: featureId } = task.taskCfg;
    if (task.state === MedalTaskState.claimable) medalService().MedalTaskComplete(id);
    else if (task.state === MedalTaskState.running && isUnlockedOrShowToast(featureId))
      GameModuleMgr.me.openUntyped(featureId);
  }
  protected override onRefresh(): void {
    const task = medalService().getCurrTaskInfo();
    if (task) this.showTask(task);
    else this.showMedal(medalService().getCurrMedalInfo());
    const canReachMedal = medalService().checkUpgrade();
    const canClaimTask = medalService().checkReward2();
    this._ui.img_red.visible = canReachMedal;
    this._ui.gp_ani.visible = canReachMedal || canClaimTask;
  }
  private showTask({ taskCfg, state, progress, needProgress }: MedalTaskInfo): void {
    this.showReward(taskCfg.reward);
    this._ui.txt_name.text = taskCfg.des;
    if (state === MedalTaskState.claimable) this._ui.txt_value.text = '可领取';
    else this._ui.txt_value.text = `(${Math.min(progress, needProgress)}/${needProgress})`;
  }
  private showMedal({ baseCfg }: MedalInfo): void {
    this.showReward(baseCfg.getReward);
    this._ui.txt_name.text = `晋升${baseCfg.name}`;
    this._ui.txt_value.text = '';
  }
  private showReward(text: string): void {
    const [firstItem] = BonusWrapper.parseOrEmpty(text).getAllBonuses();
    if (firstItem) CC_ItemB.of(this._ui.sp_item).setBonusItem(firstItem);
  }
  protected override onDispose(): void {
    this._completionAnimation.destroy();
  }
}
export class M_LobbyTaskComp extends withCntlr(LobbyTaskComp, MedalTaskCntlr) {}

export function bindChallenge(): void {
  registerComponents(
    M_LevelInfo2Comp,
    M_LevelInfoComp,
    M_LevelStarReward,
    M_LobbyHeroComp,
    M_LobbyMiddleComp,
    M_LobbyTaskComp,
  );
}
