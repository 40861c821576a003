import type { BonusItem } from '../../base/bonus';
import type { UIList } from '../../engine/ui/uiList';
import type { C_ItemB } from '../ui/Common';
import { CL_ListComp } from '../utils/clListComp';
import { CC_ItemB } from './common/items';

/** One cell for each reward. */
export const rewardList = (owner: UIList): CL_ListComp<BonusItem, C_ItemB> =>
  new CL_ListComp(owner, [], null, (item: BonusItem, cell: C_ItemB) => CC_ItemB.of(cell)?.setBonusItem(item));
