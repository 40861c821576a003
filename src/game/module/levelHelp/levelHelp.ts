// How others have won a level: the fastest, and the one with the weakest team.

import { DateUtil } from '../../../base/dateUtil';
import { MaterialType } from '../../../data/materialType';
import { CC_ItemB } from '../../comp/common/items';
import { CC_PowerNum } from '../../comp/common/stars';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { GameModule } from '../../framework/gameModule';
import { serviceOf } from '../../framework/serviceMgr';
import { LevelHelpBinder, LevelHelpMain, LevelStrategyItem } from '../../ui/LevelHelp';
import { CL_ListComp } from '../../utils/clListComp';
import { middleIcon } from '../../utils/materials';

interface PassRecord {
  userInfo: { nickname: string; headPortrait: string; headPortraitFrame: string };
  heroInfoList: { heroId: number; heroStar: number; heroLevel: number }[];
  star: number;
  fightDuration: number;
  battleForce: number;
}
type PassHero = PassRecord['heroInfoList'][number];

class RecordCntlr extends CompCntlr<LevelStrategyItem, PassRecord[]> {
  private _heroes!: CL_ListComp<PassHero>;

  protected override onInited(): void {
    this._heroes = new CL_ListComp(
      this._ui.gp_list,
      [],
      this,
      ({ heroId, heroStar, heroLevel }: PassHero, cell) => {
        const hero = CC_ItemB.of(cell);
        hero.hasClick = false;
        hero.refresh(serviceOf('HeroService').previewHero(heroId, heroStar, heroLevel));
      },
    );
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const best = this._data[0];
    ui.cntr_state.selectedIndex = best ? 1 : 0;
    if (!best) return;
    const { nickname, headPortrait, headPortraitFrame } = best.userInfo;
    const picture = (materialType: number, id: string): string =>
      middleIcon({ materialType, materialId: Number(id) });
    ui.txt_name.text = nickname;
    ui.img_head.url = picture(MaterialType.HEAD, headPortrait);
    ui.img_headF.url = picture(MaterialType.HEAD_FRAME, headPortraitFrame);
    CC_PowerNum.of(ui.sp_power)?.refresh(best.battleForce);
    ui.cntr_star.selectedIndex = best.star - 1;
    ui.txt_time.text = DateUtil.formatDeltTime('HH:mm:ss', best.fightDuration);
    this._heroes.refresh(best.heroInfoList);
  }
}
export class M_LevelStrategyItem extends withCntlr(LevelStrategyItem, RecordCntlr) {}

interface Records {
  fastestInfo: PassRecord[];
  minPowerInfo: PassRecord[];
}

export class LevelHelpCntlr extends PopupCntlr<LevelHelpMain, Records> {
  constructor() {
    super(LevelHelpMain, { binder: LevelHelpBinder, logic: [M_LevelStrategyItem] });
  }
  protected override onShow(): void {
    M_LevelStrategyItem.of(this.ui.sp_strategy0).refresh(this._data.fastestInfo);
    M_LevelStrategyItem.of(this.ui.sp_strategy1).refresh(this._data.minPowerInfo);
  }
}
export class LevelHelpModule extends GameModule<LevelHelpCntlr, Records | undefined> {
  constructor() {
    super(LevelHelpCntlr);
  }
  override open(data: Records | undefined): void {
    super.open(data ?? { fastestInfo: [], minPowerInfo: [] });
  }
}
