import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_ListComp } from '../utils/clListComp';

export interface CellClass<D, U, C> {
  new (...args: any[]): C;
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
  (owner, Cell) =>
    new CL_ListComp<any, any>(
      owner as UIList<any>,
      [],
      /* caller */ null,
      (record, cell: any) => Cell.of(cell).refresh(record),
      isVirtual,
    );

/** Creates a list that shows each record in a `Cell`, whose controller renders it. Only visible cells exist. */
export const createRecordList = createListFactory(/* isVirtual */ true);
/** Like `createRecordList`, but all cells exist, also those outside the visible area. */
export const createStaticList = createListFactory(NOT_VIRTUAL);
