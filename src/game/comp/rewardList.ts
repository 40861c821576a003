import type { BonusItem } from '../../base/bonus';
import type { UIList } from '../../engine/ui/uiList';
import type { C_ItemB } from '../ui/Common';
import { CL_ListComp } from '../utils/clListComp';
import { CC_ItemB } from './common/items';

export type RewardList = CL_ListComp<BonusItem, C_ItemB>;

/** Creates a list of rewards. A tap on a reward shows its description, unless `onClick` is given. */
export const createRewardList = (owner: UIList, onClick: (() => void) | null = null): RewardList =>
  new CL_ListComp(owner, [], /* caller */ null, (item: BonusItem, cell: C_ItemB) => {
    const cntlr = CC_ItemB.of(cell);
    cntlr.clickHandler = onClick;
    cntlr.setBonusItem(item);
  });
