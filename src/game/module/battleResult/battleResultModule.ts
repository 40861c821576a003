import { GameModule } from '../../framework/gameModule';
import { BattleResultCntlr, type BattleResultData } from './battleResultCntlr';

export class BattleResultModule extends GameModule<BattleResultCntlr, BattleResultData> {
  constructor() {
    super(BattleResultCntlr);
  }
  protected override onOpen(): void {
    this._cntlr!.refresh(this._openData!);
  }
}
