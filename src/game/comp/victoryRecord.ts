import type { VictoryRecord } from '../../protocol/messages';
import { serviceOf } from '../registry/serviceMgr';
import type { BattleStrategyItem } from '../ui/BattleUI';
import type { LevelStrategyItem } from '../ui/LevelHelp';
import type { CL_ListComp } from '../utils/clListComp';
import { formatBattleTime } from '../utils/timers';
import { CC_ItemB } from './common/items';
import { CC_PowerNum } from './common/stars';
import { ComponentCntlr } from './componentCntlr';
import { getProfilePicture } from './profilePicture';
import { createVirtualList } from './virtualList';

/** Shows the first of the records with which other players have won a level. */
export class VictoryRecordCntlr extends ComponentCntlr<
  LevelStrategyItem | BattleStrategyItem,
  VictoryRecord[]
> {
  private _heroes!: CL_ListComp<VictoryRecord['heroInfoList'][number]>;

  protected override onInited(): void {
    this._heroes = createVirtualList(
      this._ui.gp_list,
      ({ heroId, heroStar, heroLevel }: VictoryRecord['heroInfoList'][number], cell) => {
        const hero = CC_ItemB.of(cell);
        hero.hasClick = false;
        hero.refresh(serviceOf('HeroService').previewHero(heroId, { star: heroStar, level: heroLevel }));
      },
    );
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const bestRecord = this._data[0];
    ui.cntr_state.selectedState = bestRecord ? 'record' : 'empty';
    if (!bestRecord) return;
    const { headPath, headFramePath } = getProfilePicture(bestRecord.userInfo);
    ui.txt_name.text = bestRecord.userInfo.nickname;
    ui.img_head.url = headPath;
    ui.img_headF.url = headFramePath;
    CC_PowerNum.of(ui.sp_power).refresh(bestRecord.battleForce);
    ui.cntr_star.selectedIndex = bestRecord.star - 1;
    ui.txt_time.text = formatBattleTime(bestRecord.fightDuration);
    this._heroes.refresh(bestRecord.heroInfoList);
  }
  protected override onDispose(): void {
    this._heroes.dispose();
  }
}
