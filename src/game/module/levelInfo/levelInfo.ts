import { careerNames, getStrongerCareer, UnitKind } from '../../../data/careers';
import { ChapterData, getRewardLevel, LevelData } from '../../../data/levelData';
import { RoleData } from '../../../data/roleData';
import type { CampaignLevelRow } from '../../../data/rows';
import { splitNumbers } from '../../../data/tables';
import { CC_MonsterBox } from '../../comp/common/skills';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { LevelInfoBinder, type LevelInfoEnemy, LevelInfoMain } from '../../ui/LevelInfo';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** The dialog with the rewards and monsters of a level. */
export class LevelInfoCntlr extends PopupCntlr<LevelInfoMain, CampaignLevelRow | undefined> {
  private _rewardList!: RewardList;
  private _enemyList!: CL_ListComp<number, LevelInfoEnemy>;

  constructor() {
    super(LevelInfoMain, { binder: LevelInfoBinder });
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._rewardList = createRewardList(ui.list_reward);
    this._enemyList = createVirtualList(ui.list_enemy, (id: number, cell) => this.showEnemy(id, cell));
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_helper.onClick(() => serviceOf('LevelService').openLevelOpen(this.level.id));
  }
  /** The level passed to the dialog, by default the next one. */
  private get level(): CampaignLevelRow {
    return this._data ?? LevelData.getInfoById(serviceOf('LevelService').getNextLevelId())!;
  }
  protected override onShow(): void {
    this.ui.img_bg.url = ImagePathUtils.getChapterBannerImg(this.level.chapter);
    const rewardLevel = getRewardLevel(getUserGenData(), this.level.id);
    this._rewardList.refresh(ChapterData.getChapterReward(rewardLevel).getAllBonuses());
    this._enemyList.refresh(splitNumbers(this.level.showMonster));
  }
  private showEnemy(id: number, cell: LevelInfoEnemy): void {
    CC_MonsterBox.of(cell.comp_monster).refresh(id);
    const { kind, type: career } = RoleData.getRoleCfg(id)!;
    if (kind === UnitKind.boss) cell.rank.selectedState = 'boss';
    else cell.rank.selectedState = id === this.level.leader ? 'leader' : 'common';
    const strongerCareer = getStrongerCareer(career);
    cell.img_counterCareer.url = ImagePathUtils.getJobImg(strongerCareer);
    cell.txt_counterCareer.text = careerNames[strongerCareer];
  }
}
export const LevelInfoModule = screenModule(LevelInfoCntlr);
