import { lowestGradeOf, qualityNames, resonantQualities } from '../../../data/qualities';
import type { TableRow } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { HeroResonanceBinder, HeroResonanceMain } from '../../ui/HeroResonance';
import { ImagePathUtils } from '../../utils/imagePathUtils';

type Row = TableRow<'resonanceSetting'>;
const ROWS_PER_QUALITY = 5;
const REACHED_COLOR = '#b05d18';
const LOCKED_COLOR = '#75706d';
/** Columns of the table with their labels. */
const BONUSES = [
  ['atk', '攻击'],
  ['hp', '血量'],
  ['reduceSkillDamage', '减伤'],
  ['addSkillDamage', '最终伤害'],
] as const;

const formatBonuses = (row: Row): string =>
  BONUSES.filter(([column]) => Number(row[column]))
    .map(([column, name]) => `${name}+${row[column]}%`)
    .join(' ');

/** The dialog with the bonuses for high-quality heroes in the team. */
export class HeroResonanceCntlr extends PopupCntlr<HeroResonanceMain> {
  constructor() {
    super(HeroResonanceMain, { binder: HeroResonanceBinder });
  }
  protected override onBuildComplete(): void {
    this.ui.img_bg.icon = ImagePathUtils.getFGuiBg('hero', 'GongMingDiBan');
    this.ui.btn_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    const rows = rowsOf('resonanceSetting');
    const [legendaryQuality, mythicQuality] = resonantQualities;
    this.showBonuses(this.ui.gp_left, rows.slice(0, ROWS_PER_QUALITY), legendaryQuality);
    this.showBonuses(this.ui.gp_right, rows.slice(ROWS_PER_QUALITY, 2 * ROWS_PER_QUALITY), mythicQuality);
  }
  private showBonuses(list: HeroResonanceMain['gp_left'], rows: Row[], quality: number): void {
    const count = heroService().upHeroList.filter((hero) => hero.quality >= lowestGradeOf(quality)).length;
    createVirtualList(list, (row: Row, cell, i) => {
      cell.lbl_des.text = `上阵${i + 1}个${qualityNames[quality]}英雄\n${formatBonuses(row)}`;
      const isReached = i < count;
      cell.lbl_des.color = isReached ? REACHED_COLOR : LOCKED_COLOR;
      cell.img_reached.visible = isReached;
    }).refresh(rows);
  }
}
export const HeroResonanceModule = screenModule(HeroResonanceCntlr);
