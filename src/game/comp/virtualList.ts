import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_ListComp } from '../utils/clListComp';

export interface CellClass<D, U, C> {
  new (...args: never[]): C;
  of(ui: U | null | undefined): { refresh(record: D): void };
}

/** Last argument of `CL_ListComp` for lists with a cell for every record, not only for the visible ones. */
export const NOT_VIRTUAL = false;

type ListFactory = <D, U extends UIComponent, C extends UIComponent>(
  owner: UIList<U>,
  Cell: CellClass<D, NoInfer<U>, C>,
) => CL_ListComp<D, C>;

const createListFactory =
  (isVirtual: boolean): ListFactory =>
  <D, U extends UIComponent, C extends UIComponent>(owner: UIList<U>, Cell: CellClass<D, U, C>) =>
    new CL_ListComp<D, U>(
      owner,
      [],
      /* caller */ null,
      (record, cell) => Cell.of(cell).refresh(record),
      isVirtual,
    ) as unknown as CL_ListComp<D, C>;

/** Creates a list that only has cells for visible records, and reuses them. The controller of `Cell` renders them. */
export const createVirtualList = createListFactory(/* isVirtual */ true);
/** Creates a list with a cell for each record, also outside the visible area. */
export const createNonVirtualList = createListFactory(NOT_VIRTUAL);
