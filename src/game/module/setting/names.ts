import { BonusItem } from '../../../base/bonus';
import { findNameError, NAME_TAKEN_OR_FORBIDDEN } from '../../../data/nameValidation';
import { PlayerValues } from '../../../data/storedValues';
import { LayerManager } from '../../../framework/panels/layerManager';
import { NICKNAME_CHECK, RandomNameUtils } from '../../../projectCore/config/randomNames';
import { CC_CostComp } from '../../comp/common/amounts';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { getGlobalGenData, serviceOf } from '../../registry/serviceMgr';
import { RenameConfirmBinder, RenameConfirmMain } from '../../ui/RenameConfirm';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil } from '../../utils/costs';
import { showPlainToast, showToast } from '../../utils/toasts';

/** What the dialog renames. `Hero` means a team of heroes. */
export const RenameType = { Player: 0, Hero: 1 } as const;
interface RenameData {
  type: number;
  /** Cost of the new name, empty if it is free. */
  changeNameCost: string;
  /**
   * Called with the new name. The name of a player is already saved then. For a team, the callback saves it, and calls
   * `close` to close the dialog.
   */
  callBack: (name: string, close: () => void) => void;
}
const SENSITIVE_TEXT_ERROR = '您输入的内容包含敏感信息';
/** "This name is taken, too", because players often try several. */
const NAME_TAKEN_ERROR = '昵称也被占用';
const DIALOG_TITLES = ['改名', '队伍名称'];

/** The dialog that renames the player or a team. */
export class RenameConfirmCntlr extends PopupCntlr<RenameConfirmMain, RenameData> {
  constructor() {
    super(RenameConfirmMain, { binder: RenameConfirmBinder });
  }
  private get cost(): string {
    const { type, changeNameCost } = this._data;
    // The player's first change of the name is free.
    const isFree = type === RenameType.Player && !getGlobalGenData(PlayerValues.renameCount);
    return isFree ? '' : changeNameCost;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.btn_confirm.onClick(this.onConfirm, this);
  }
  protected override onShow(): void {
    const { ui, cost } = this;
    this.panel.txtTitle = DIALOG_TITLES[this._data.type];
    ui.txt_input.text = '';
    ui.sp_check.visible = Boolean(cost);
    if (cost) CC_CostComp.of(ui.sp_check).setBonusItem(BonusItem.parseFromString(cost));
    this.refreshPrice();
  }
  refreshPrice(): void {
    setButtonAvailable(this.ui.btn_confirm, MatNotEnoughUtil.checkMatEnough(this.cost), NO_BADGE);
  }
  private onConfirm(): void {
    const name = this.ui.txt_input.text;
    const error = findNameError(name);
    if (error) {
      showToast(error);
      return;
    }
    const { type, callBack } = this._data;
    // Teams are renamed for free. If the player can't pay, a dialog shows where to get what is missing.
    if (type === RenameType.Player && MatNotEnoughUtil.tryShowMatWayNotEnough(this.cost)) return;
    // Ignores the second half of a double tap, because the platform rejects repeated checks.
    LayerManager.instance.stage.pointer.invalidateTarget(this.ui.btn_confirm.node);
    const close = this.closeCallback();
    RandomNameUtils.checkMsgValid(name, NICKNAME_CHECK, (code) => {
      if (code !== 0) showToast(SENSITIVE_TEXT_ERROR);
      else if (type === RenameType.Hero) callBack(name, close);
      else this.renamePlayer(name, callBack, close);
    });
  }
  private renamePlayer(name: string, callBack: RenameData['callBack'], close: () => void): void {
    serviceOf('UserDataService').changeNickName(/* kind */ 0, name, (result: number) => {
      if (result === 0) {
        showPlainToast('改名成功!');
        callBack(name, close);
      } else if (result === NAME_TAKEN_OR_FORBIDDEN) showToast(NAME_TAKEN_ERROR);
      // Also closes after errors: to try another name, the player opens the dialog again.
      close();
    });
  }
}
export const RenameConfirmModule = screenModule(RenameConfirmCntlr, [
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshPrice'],
]);
