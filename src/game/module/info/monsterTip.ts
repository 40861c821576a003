import { CC_MonsterBox } from '../../comp/common/skills';
import { MonsterVo } from '../../comp/monsterVo';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { MonsterTipBinder, MonsterTipMain } from '../../ui/MonsterTip';

/** Shows the description of a monster. `_data` is the monster's ID. */
export class MonsterTipCntlr extends PopupCntlr<MonsterTipMain, number> {
  constructor() {
    super(MonsterTipMain, { binder: MonsterTipBinder, ignoresTapsInOtherLayers: true });
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override onShow(): void {
    const { ui } = this;
    const monster = new MonsterVo(this._data);
    CC_MonsterBox.of(ui.comp_monster).refresh(this._data);
    ui.txt_name.text = monster.basicCfg?.name ?? '';
    ui.txt_desc.text = `${monster.getMonsterDesc()}\n${monster.getMonsterDesc1()}`;
    this.fitHeight(ui.txt_desc);
  }
}
export const MonsterTipModule = screenModule(MonsterTipCntlr);
