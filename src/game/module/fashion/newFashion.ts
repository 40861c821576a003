import { FashionData } from '../../../data/featureData';
import { AttrData } from '../../../data/roleData';
import { SkillData } from '../../../data/skillData';
import { CC_SkillComp } from '../../comp/common/skills';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { SuccessTitle } from '../../comp/successEffects';
import { screenModule } from '../../registry/screenModule';
import { FashionSuccBinder, FashionSuccMain } from '../../ui/FashionSucc';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { unescapeLineBreaks } from '../../utils/tableText';
import { userDataService } from './fashion';

const BONUS_COLOR = '#1d7a2e';
/** New costumes play the sound of rewards with this quality. */
const REWARD_SOUND_QUALITY = 5;

/** Shows a new costume, which the player can put on immediately. */
export class FashionSuccCntlr extends PopupCntlr<FashionSuccMain, number> {
  private _character!: HeroCharacter;
  private _successTitle!: SuccessTitle;

  constructor() {
    super(FashionSuccMain, { binder: FashionSuccBinder, ignoresTapsInOtherLayers: true });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._character = new HeroCharacter(this.ui.loader_role, ORIGINAL_SIZE);
    this._successTitle = new SuccessTitle(this.ui.gp_ani);
    this.ui.btn_use.onClick(() => userDataService().setUseFashionId(this._data, this.closeCallback()));
  }
  protected override onShow(): void {
    const { ui } = this;
    const row = FashionData.getFashionBasicSetting(this._data);
    if (!row) return;
    const id = Number(row.skill);
    ui.comp_name.img_title.icon = ImagePathUtils.getFashionSName(row.nameArt);
    this._character.showAvatar(row.avatar);
    ui.txt_skillAttr.text = AttrData.getAttrTxt(row.collectedAttribute, BONUS_COLOR);
    CC_SkillComp.of(ui.comp_skill).refresh({ id });
    const skill = SkillData.getSkillCfg(id);
    ui.txt_skillDesc.text = skill ? unescapeLineBreaks(SkillData.describe(skill)) : '';
    this._successTitle.play('jihuochenggong', REWARD_SOUND_QUALITY);
  }
  protected override onHide(): void {
    this._character.clear();
    this._successTitle.clear();
  }
}
export const FashionSuccModule = screenModule(FashionSuccCntlr);
