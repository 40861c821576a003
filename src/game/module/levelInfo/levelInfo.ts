// What a level pays, and who waits there.

import { ChapterData } from '../../../data/levelData';
import type { ChapterSettingRow, UnitBasicSettingRow } from '../../../data/rows';
import { numbersOf } from '../../../data/tables';
import { CC_MonsterBox } from '../../comp/common/skills';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { rewardList } from '../../comp/rewardList';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { LevelInfoBinder, LevelInfoMain } from '../../ui/LevelInfo';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export class LevelInfoCntlr extends PopupCntlr<LevelInfoMain, ChapterSettingRow> {
  private _rewards!: ReturnType<typeof rewardList>;
  private _enemies!: CL_ListComp<number | UnitBasicSettingRow>;

  constructor() {
    super(LevelInfoMain, { binder: LevelInfoBinder });
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('challenge', 'diBan');
    this._rewards = rewardList(ui.list_reward);
    this._enemies = recordList(ui.list_enemy, CC_MonsterBox);
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_helper.onClick(() => serviceOf('LevelService').openLevelOpen(this._data.id));
  }
  protected override onShow(): void {
    this._rewards.refresh(ChapterData.getChapterReward(this._data.id).getAllBonuses());
    this._enemies.refresh(numbersOf(this._data.showMonster));
  }
}
export const LevelInfoModule = screenModule(LevelInfoCntlr);
