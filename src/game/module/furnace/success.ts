import type { AppEvent } from '../../../base/events';
import { AsyncFguiPanel } from '../../../framework/panels/asyncPanels';
import { registerComponents } from '../../comp/componentCntlr';
import { SuccessTitle } from '../../comp/successEffects';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { FurnaceBinder, FurnaceSuccMain } from '../../ui/Furnace';
import { FurnaceDetailsView, FurnaceItem } from './researchCell';

/** Finished research plays the sound of rewards with this quality. */
const REWARD_SOUND_QUALITY = 3;

/** Announces a finished research on any screen. */
export class FurnaceSuccCntlr extends AsyncFguiPanel<FurnaceSuccMain> {
  constructor(private readonly _info: ResearchInfo) {
    super(FurnaceSuccMain);
  }
  protected override bind(done: () => void): void {
    FurnaceBinder.bindAll();
    registerComponents(FurnaceItem, FurnaceDetailsView);
    done();
  }
  protected override onCreated(): void {
    const { ui, _info: info } = this;
    const cell = FurnaceItem.of(ui.sp_item);
    cell.showsOnlyLevel = true;
    cell.refresh(info);
    ui.lbl_name.text = info.name;
    ui.lbl_curr.text = info.cfg.des + info.currentBonusText;
    new SuccessTitle(ui.gp_ani).play('duanzaochenggong', REWARD_SOUND_QUALITY);
  }
}
export const showResearchDone = ({ data }: AppEvent<ResearchInfo>): void => {
  if (data) PopupModuleMgr.me.showAnnouncement(() => new FurnaceSuccCntlr(data));
};
