import type { VictoryRecord } from '../../../protocol/messages';
import { withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { VictoryRecordCntlr } from '../../comp/victoryRecord';
import { GameModule } from '../../registry/gameModule';
import { LevelHelpBinder, LevelHelpMain, LevelStrategyItem } from '../../ui/LevelHelp';

export class M_LevelStrategyItem extends withCntlr(LevelStrategyItem, VictoryRecordCntlr) {}

interface VictoryRecords {
  fastestInfo: VictoryRecord[];
  minPowerInfo: VictoryRecord[];
}

/** Shows how other players have won a level: the fastest, and those with the lowest power. */
export class LevelHelpCntlr extends PopupCntlr<LevelHelpMain, VictoryRecords> {
  constructor() {
    super(LevelHelpMain, { binder: LevelHelpBinder, logic: [M_LevelStrategyItem] });
  }
  protected override onShow(): void {
    M_LevelStrategyItem.of(this.ui.sp_strategy0).refresh(this._data.fastestInfo);
    M_LevelStrategyItem.of(this.ui.sp_strategy1).refresh(this._data.minPowerInfo);
  }
}
export class LevelHelpModule extends GameModule<LevelHelpCntlr, VictoryRecords | undefined> {
  constructor() {
    super(LevelHelpCntlr);
  }
  override open(data: VictoryRecords | undefined): void {
    super.open(data ?? { fastestInfo: [], minPowerInfo: [] });
  }
}
