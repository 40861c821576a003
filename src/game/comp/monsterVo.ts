import { RoleData } from '../../data/roleData';
import type { UnitRow } from '../../data/rows';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { unescapeLineBreaks } from '../utils/tableText';

/** Texts and images of a monster. */
export class MonsterVo {
  readonly basicCfg: UnitRow | undefined;

  constructor(unit: number | UnitRow) {
    this.basicCfg = typeof unit === 'object' ? unit : RoleData.getRoleCfg(unit);
  }
  getMonsterDesc(): string {
    return unescapeLineBreaks(this.basicCfg?.des);
  }
  getMonsterDesc1(): string {
    return unescapeLineBreaks(this.basicCfg?.des1);
  }
  getJobIcon(): string {
    return this.basicCfg ? ImagePathUtils.getJobImg(this.basicCfg.type) : '';
  }
  getHeadPath(): string {
    return this.basicCfg ? `${ImagePathUtils.materialDir}monsterhead/${this.basicCfg.unitHead}.png` : '';
  }
}
