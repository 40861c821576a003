import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_ListComp } from '../utils/clListComp';
import { cntlrOf } from './compCntlr';

/** A list whose cells have controllers: each shows its record. */
export const recordList = <D, C extends UIComponent = any>(
  owner: UIList,
  virtual = true,
): CL_ListComp<D, C> =>
  new CL_ListComp<D, C>(owner, [], null, (record, cell) => cntlrOf(cell)?.refresh(record), virtual);
