import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../registry/gameModule';
import { serviceOf } from '../../registry/serviceMgr';
import { BattleResultCntlr, type BattleResultData } from './battleResultCntlr';

export class BattleResultModule extends GameModule<BattleResultCntlr, BattleResultData> {
  constructor() {
    super(BattleResultCntlr);
  }
  /** Updates the ad button when its daily count changes, such as at the start of a day. */
  protected override onModuleListeners(method: ListenerMethod): void {
    serviceOf('LevelService')[method]('AD_DOUBLES_CHANGED', this.cntlr!.refreshDouble, this.cntlr);
  }
  protected override onOpen(): void {
    this._cntlr!.refresh(this._openData!);
  }
}
