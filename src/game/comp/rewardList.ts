import type { BonusItem } from '../../base/bonus';
import type { UIList } from '../../engine/ui/uiList';
import type { C_ItemB } from '../ui/Common';
import type { CL_ListComp } from '../utils/clListComp';
import { CC_ItemB } from './common/items';
import { createVirtualList } from './virtualList';

export type RewardList = CL_ListComp<BonusItem, C_ItemB>;

/** Creates a list of rewards. A tap on a reward shows its description, unless `onClick` is given. */
export const createRewardList = (owner: UIList, onClick: (() => void) | null = null): RewardList =>
  createVirtualList(owner, (item: BonusItem, cell: C_ItemB) => {
    const cntlr = CC_ItemB.of(cell);
    cntlr.clickHandler = onClick;
    cntlr.setBonusItem(item);
  });
