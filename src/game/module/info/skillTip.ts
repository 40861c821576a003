import { SkillData } from '../../../data/skillData';
import type { SkillIconData } from '../../comp/common/skills';
import { CC_ItemS } from '../../comp/common/skills';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { SkillTipBinder, SkillTipMain } from '../../ui/SkillTip';
import { unescapeLineBreaks } from '../../utils/tableText';

/** Shows the description of a skill at its level. */
export class SkillTipCntlr extends PopupCntlr<SkillTipMain, SkillIconData> {
  constructor() {
    super(SkillTipMain, { binder: SkillTipBinder, ignoresTapsInOtherLayers: true });
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override onShow(): void {
    const { ui, _data: skill } = this;
    CC_ItemS.of(ui.comp_item).refresh(skill);
    this.panel.txtTitle = skill.cfg?.name ?? '';
    ui.txt_desc.text = skill.cfg ? unescapeLineBreaks(SkillData.describe(skill.cfg, skill.level)) : '';
    this.fitHeight(ui.txt_desc, ui.comp_item.height);
  }
}
export const SkillTipModule = screenModule(SkillTipCntlr);
