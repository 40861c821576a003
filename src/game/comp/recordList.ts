import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_ListComp } from '../utils/clListComp';

export interface CellClass<D, U, C> {
  new (...args: any[]): C;
  of(ui: U | null | undefined): { refresh(record: D): void };
}

/** Creates a list that shows each record in a `Cell`, whose controller renders it. */
export const createRecordList = <D, U extends UIComponent, C extends UIComponent>(
  owner: UIList<U>,
  Cell: CellClass<D, NoInfer<U>, C>,
  virtual = true,
) =>
  new CL_ListComp<D, C>(
    owner as UIList<any>,
    [],
    null,
    (record, cell: any) => Cell.of(cell).refresh(record),
    virtual,
  );
