import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { CL_AListComp, CL_ListComp, type RenderCell } from '../utils/clListComp';

/** Class of cells with a controller. It replaces `Component`, the class that the layout of the list names. */
export interface CellClass<Data, Component, Cell> {
  new (...args: never[]): Cell;
  of(ui: Component | null | undefined): { refresh(record: Data): void };
}

interface CreateList {
  <Data, Component extends UIComponent, Cell extends Component>(
    owner: UIList<Component>,
    Cell: CellClass<Data, NoInfer<Component>, Cell>,
  ): CL_ListComp<Data, Cell>;
  <Data, Cell extends UIComponent = UIComponent>(
    owner: UIList<Cell>,
    renderCell?: RenderCell<Data, Cell>,
  ): CL_ListComp<Data, Cell>;
}
type AnyCellClass = CellClass<unknown, UIComponent, UIComponent>;
type AnyRenderCell = RenderCell<unknown, UIComponent>;
const createListFactory =
  (List: typeof CL_ListComp, isVirtual: boolean): CreateList =>
  (owner: UIList, renderer: AnyCellClass | AnyRenderCell | null = null) => {
    const isCellClass = renderer !== null && 'of' in renderer;
    const renderCell: AnyRenderCell | null = isCellClass
      ? (record, cell) => renderer.of(cell).refresh(record)
      : renderer;
    return new List(owner, [], /* caller */ null, renderCell, isVirtual);
  };

/**
 * Creates a list that only has cells for visible records, and reuses them. Cells are rendered by their controller, or by
 * a function.
 */
export const createVirtualList = createListFactory(CL_ListComp, /* isVirtual */ true);
/** Creates a list with a cell for each record, also outside the visible area. */
export const createNonVirtualList = createListFactory(CL_ListComp, /* isVirtual */ false);
/** Creates a virtual list whose cells appear one by one. */
export const createAnimatedList = createListFactory(CL_AListComp, /* isVirtual */ true);
