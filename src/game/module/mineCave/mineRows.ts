import type { BonusItem } from '../../../base/bonus';
import { CHEST_CONFIG_ID, isInToolRange } from '../../../data/mine';
import { UIComponent } from '../../../engine/ui/uiComponent';
import { Tween } from '../../../framework/utils/tween';
import type { MineCaveGridInfo } from '../../services/home/mineCaveService';
import {
  type ChestRowCntlr,
  type M_ButtonBox,
  M_MineCaveBoxTile,
  M_MineCaveTile,
  mineCaveService,
  TILE_SIZE,
  type TileCntlr,
} from './tiles';

/** Space above the first row, in px. */
const TOP_ROW_Y = 3;
/** Number of visible rows above the deepest one. */
const ROWS_ABOVE_DEEPEST = 6;
const SCROLL_MS = 1000;

/** A visible row: its cells, and the chests that start in it. */
interface MineRow {
  tiles: TileCntlr[];
  chestRow: ChestRowCntlr | null;
}
interface TileCallbacks {
  onClick: (tile: TileCntlr) => void;
  onOreFound: (stageX: number, stageY: number, ore: BonusItem) => void;
}

/** The visible rows of the mine, by depth. They scroll up as the mine gets deeper. */
export class MineRows {
  private readonly _layer = new UIComponent();
  private readonly _rows = new Map<number, MineRow>();
  /** Depth of the top row when the screen opened. All rows keep their position in the layer, which scrolls. */
  private readonly _firstDepth: number;
  /** The deepest visible row. While the rows scroll, the mine is already deeper. */
  private _shownDepth = mineCaveService().depth;

  constructor(
    container: UIComponent,
    private readonly _callbacks: TileCallbacks,
  ) {
    container.addChild(this._layer);
    this._firstDepth = this._shownDepth - ROWS_ABOVE_DEEPEST;
    this.refresh();
  }
  dispose(): void {
    Tween.removeTweens(this._layer);
    this._rows.clear();
  }

  /** Depth of the top row, as displayed to the player. */
  get displayedDepth(): number {
    return mineCaveService().depth - ROWS_ABOVE_DEEPEST;
  }
  /** True until the rows have scrolled to the current depth of the mine. */
  get needsScrolling(): boolean {
    return mineCaveService().depth > this._shownDepth;
  }
  /** Vertical position of the layer, which decreases as the rows scroll. */
  get scrollY(): number {
    return this._layer.y;
  }
  get tiles(): TileCntlr[] {
    return [...this._rows.values()].flatMap(({ tiles }) => tiles);
  }
  get chestRows(): ChestRowCntlr[] {
    return [...this._rows.values()].map(({ chestRow }) => chestRow).filter((chestRow) => chestRow !== null);
  }
  /** Returns the tile at a position in the field, or null if there is none. */
  findTileAt(x: number, y: number): TileCntlr | null {
    const depth = this._firstDepth + Math.floor((y - this._layer.y - TOP_ROW_Y) / TILE_SIZE);
    return this._rows.get(depth)?.tiles[Math.floor(x / TILE_SIZE)] ?? null;
  }
  /** Returns the cells that a tool would hit. */
  findTilesInRange(tool: number, { cell }: TileCntlr): TileCntlr[] {
    return this.tiles.filter((tile) => isInToolRange(tool, cell, tile.cell, this._shownDepth));
  }
  findChestOver(cell: MineCaveGridInfo): M_ButtonBox | undefined {
    const chests = this.chestRows.map((chestRow) => chestRow.findChestOver(cell));
    return chests.find((chest) => chest !== undefined);
  }

  /** Shows the current cells, and scrolls to new rows. */
  refresh(): void {
    for (const cells of mineCaveService().getGridsData().values()) {
      if (cells.length > 0) this.showRow(cells);
    }
    if (this.needsScrolling) this.scrollTo(mineCaveService().depth);
  }
  private showRow(cells: MineCaveGridInfo[]): void {
    const { depth } = cells[0];
    let row = this._rows.get(depth);
    if (!row) {
      row = { tiles: cells.map((cell) => this.addTile(cell)), chestRow: null };
      this._rows.set(depth, row);
    }
    row.tiles.forEach((tile, i) => {
      tile.refresh(cells[i]);
    });
    this.showChests(row, cells);
  }
  private showChests(row: MineRow, cells: MineCaveGridInfo[]): void {
    const chests = cells.filter(({ configId, brokenNum }) => configId === CHEST_CONFIG_ID && brokenNum > 0);
    if (chests.length > 0) {
      row.chestRow ??= this.addChestRow(chests[0]);
      row.chestRow.refresh(chests);
    } else {
      row.chestRow?.ui.dispose();
      row.chestRow = null;
    }
  }
  private yOf(depth: number): number {
    return TOP_ROW_Y + (depth - this._firstDepth) * TILE_SIZE;
  }
  private addTile(cell: MineCaveGridInfo): TileCntlr {
    const ui = M_MineCaveTile.createInstance()!;
    ui.x = cell.index * TILE_SIZE;
    ui.y = this.yOf(cell.depth);
    // Cells are behind the chests, which extend into the row above.
    this._layer.addChildAt(ui, 0);
    const tile = M_MineCaveTile.of(ui);
    tile.clickHandler = this._callbacks.onClick;
    tile.brokenHandler = (_tile, ore) => {
      const { x, y } = ui.localToGlobal(0, TILE_SIZE / 2);
      this._callbacks.onOreFound(x, y, ore);
    };
    return tile;
  }
  private addChestRow({ index, depth }: MineCaveGridInfo): ChestRowCntlr {
    const ui = M_MineCaveBoxTile.createInstance()!;
    ui.x = TILE_SIZE * index;
    ui.y = this.yOf(depth) + TILE_SIZE - ui.height;
    this._layer.addChild(ui);
    return M_MineCaveBoxTile.of(ui);
  }

  private scrollTo(depth: number): void {
    const topDepth = depth - ROWS_ABOVE_DEEPEST;
    Tween.removeTweens(this._layer);
    Tween.get(this._layer)
      .to({ y: TOP_ROW_Y - this.yOf(topDepth) }, SCROLL_MS)
      .call(() => {
        this._shownDepth = depth;
        this.removeRowsAbove(topDepth);
      });
  }
  private removeRowsAbove(topDepth: number): void {
    for (const [depth, { tiles, chestRow }] of [...this._rows]) {
      if (depth >= topDepth) continue;
      for (const tile of tiles) tile.ui.dispose();
      chestRow?.ui.dispose();
      this._rows.delete(depth);
    }
  }
}
