import type { BonusItem } from '../../base/bonus';
import type { UIList } from '../../engine/ui/uiList';
import type { C_ItemB } from '../ui/Common';
import { CL_ListComp } from '../utils/clListComp';
import { CC_ItemB } from './common/items';

/** A list with a cell for each reward. A press on one tells what it is, unless `onPress` does something else. */
export const rewardList = (
  owner: UIList,
  onPress: (() => void) | null = null,
): CL_ListComp<BonusItem, C_ItemB> =>
  new CL_ListComp(owner, [], null, (item: BonusItem, cell: C_ItemB) => {
    const cntlr = CC_ItemB.of(cell);
    if (!cntlr) return;
    cntlr.clickHandler = onPress;
    cntlr.setBonusItem(item);
  });
