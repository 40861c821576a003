import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { serviceOf } from '../../framework/serviceMgr';
import { BattleResultCntlr, type BattleResultData } from './battleResultCntlr';

export class BattleResultModule extends GameModule<BattleResultCntlr, BattleResultData> {
  constructor() {
    super(BattleResultCntlr);
  }
  /** When a new day begins, its videos are counted anew, also while the result is shown. */
  protected override onModuleListeners(method: ListenerMethod): void {
    serviceOf('LevelService')[method]('TODAY_DOUBLES_CHANGE', this.cntlr!.refreshDouble, this.cntlr);
  }
  protected override onOpen(): void {
    this._cntlr!.refresh(this._openData!);
  }
}
