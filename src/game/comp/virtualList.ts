import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_ListComp } from '../utils/clListComp';

/** Class of cells with a controller. It replaces `Component`, the class that the layout of the list names. */
export interface CellClass<Data, Component, Cell> {
  new (...args: never[]): Cell;
  of(ui: Component | null | undefined): { refresh(record: Data): void };
}

/** Last argument of `CL_ListComp` for lists with a cell for every record, not only for the visible ones. */
export const NOT_VIRTUAL = false;

const createListFactory =
  (isVirtual: boolean) =>
  <Data, Component extends UIComponent, Cell extends Component>(
    owner: UIList<Component>,
    Cell: CellClass<Data, NoInfer<Component>, Cell>,
  ) =>
    new CL_ListComp<Data, Cell>(
      owner,
      [],
      /* caller */ null,
      (record, cell) => Cell.of(cell).refresh(record),
      isVirtual,
    );

/** Creates a list that only has cells for visible records, and reuses them. The controller of `Cell` renders them. */
export const createVirtualList = createListFactory(/* isVirtual */ true);
/** Creates a list with a cell for each record, also outside the visible area. */
export const createNonVirtualList = createListFactory(NOT_VIRTUAL);
