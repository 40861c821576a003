import { lowestGradeOf } from '../../../data/qualities';
import { PopupCntlr } from '../../comp/popup';
import { SuccessTitle } from '../../comp/successEffects';
import { showTactic } from '../../comp/tacticsCells';
import { screenModule } from '../../registry/screenModule';
import type { TacticsInfo } from '../../services/growth/tacticsInfo';
import { HeroTacticsSuccBinder, HeroTacticsSuccMain } from '../../ui/HeroTacticsSucc';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** Announces a new tactic. */
export class HeroTacticsSuccCntlr extends PopupCntlr<HeroTacticsSuccMain, TacticsInfo> {
  private _successTitle: SuccessTitle | null = null;

  constructor() {
    super(HeroTacticsSuccMain, { binder: HeroTacticsSuccBinder, ignoresTapsInOtherLayers: true });
  }
  protected override onShow(): void {
    const { ui, _data: tactic } = this;
    ui.sp_skill.ctrl.selectedState = tactic.unlock ? 'unlocked' : 'locked';
    ui.sp_skill.bar.visible = false;
    showTactic(ui.sp_skill, tactic);
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(lowestGradeOf(tactic.basicCfg?.quality ?? 1));
    ui.txt_desc.text = tactic.basicCfg?.des ?? '';
    this._successTitle = new SuccessTitle(ui.gp_ani);
    this._successTitle.play('jihuochenggong', tactic.basicCfg?.quality ?? 1);
  }
  protected override onHide(): void {
    this._successTitle?.clear();
  }
}
export const HeroTacticsSuccModule = screenModule(HeroTacticsSuccCntlr);
