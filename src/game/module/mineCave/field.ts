// The mine field: seven rows of cells, which scroll up as the mine gets deeper.

import type { BonusItem } from '../../../base/bonus';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { IFrameListener } from '../../../base/frameListener';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { CHEST_CONFIG_ID, isInToolRange, MineTool } from '../../../data/mine';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import type { Stage } from '../../../engine/display/stage';
import { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import { Tween } from '../../../framework/utils/tween';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { ServiceMgr } from '../../registry/serviceMgr';
import type { MineCaveGridInfo } from '../../services/home/mineCaveService';
import { MineCaveWay } from '../../ui/MineCave';
import { showToast } from '../../utils/toasts';
import {
  type ChestRowCntlr,
  type DragImageCntlr,
  type M_ButtonBox,
  M_MineCaveBoxTile,
  M_MineCaveTile,
  M_MineCaveToolClone,
  mineCaveService,
  SelectStatus,
  TILE_SIZE,
  type TileCntlr,
} from './tiles';
import { ToolEffects } from './toolEffects';

/** Space above the first row, in px. */
const TOP_ROW_Y = 3;
/** Number of visible rows above the deepest one. */
const ROWS_ABOVE_DEEPEST = 6;
const SCROLL_MS = 1000;
/** The tools in the order of their slots. `MANIS` is the drill. */
const TOOL_ORDER = [MineTool.MANIS, MineTool.PICKAXE, MineTool.BOMB];
const TOOL_ERRORS: Record<number, string> = {
  [MineTool.PICKAXE]: '矿镐不适用该地形',
  [MineTool.MANIS]: '钻头不适用该地形',
  [MineTool.BOMB]: '炸弹不适用该地形',
};
const countOwned = (id: number): number => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, id);

/** A visible row: its cells, and the chests that start in it. */
interface FieldRow {
  tiles: TileCntlr[];
  chestRow: ChestRowCntlr | null;
}
/** A drill or bomb that is hitting cells. */
interface AreaTool {
  /** Null for a bomb, which hits all its cells immediately. */
  drill: AnimAvatarWrapper | null;
  targetTiles: TileCntlr[];
  hitChests: Set<ChestRowCntlr>;
}
type OreHandler = (stageX: number, stageY: number, ore: BonusItem) => void;

/** Draws the cells of the mine, and digs with the selected tool. */
export class MineFieldCntlr extends ComponentCntlr<MineCaveWay> implements IFrameListener {
  oreHandler: OreHandler | null = null;
  /** Called after a drill or bomb was used, to deselect it, so that an extra click doesn't use another one. */
  toolUsedHandler: (() => void) | null = null;
  private _layer!: UIComponent;
  private readonly _rows = new Map<number, FieldRow>();
  /** Depth of the top row when the screen opened. */
  private _firstDepth = 0;
  /** The deepest visible row. While the field scrolls, the mine is already deeper. */
  private _depth = 0;
  private _tool: number = MineTool.PICKAXE;
  /** Item that the selected tool uses up, in the format `type:id:count`. */
  private _toolItem = '';
  private _needsRedraw = false;
  /**
   * True while a tool is in use, which prevents further digging. Drills and bombs stay in use until the server responds,
   * because the field still shows the cells that they have destroyed.
   */
  private _isToolActive = false;
  private _effects!: ToolEffects;
  /** Null unless the animation of a drill or bomb is running. */
  private _areaTool: AreaTool | null = null;
  private _draggedTool: DragImageCntlr | null = null;
  private _hoveredTile: TileCntlr | null = null;

  private get stage(): Stage {
    return LayerManager.instance.stage;
  }
  protected override setListeners(isOn: boolean, method: ListenerMethod): void {
    this.stage[method](PointerType.MOVE, this.onMove, this);
    this.stage[method](PointerType.UP, this.onDrop, this);
    this.stage[method](PointerType.OUT, this.onDrop, this);
    mineCaveService()[method]('GEN_DATA_CHANGED', this.onDataChange, this);
    if (isOn) EnterFrameDispatcher.instance.on(this);
    else EnterFrameDispatcher.instance.off(this);
  }

  protected override onInited(): void {
    this._effects = new ToolEffects(this._ui.space_eft);
  }
  initView(): void {
    this._layer = new UIComponent();
    this._ui.space.addChild(this._layer);
    this._depth = mineCaveService().depth;
    this._firstDepth = this._depth - ROWS_ABOVE_DEEPEST;
    this.showCells();
  }
  private yOf(depth: number): number {
    return TOP_ROW_Y + (depth - this._firstDepth) * TILE_SIZE;
  }
  private get tiles(): TileCntlr[] {
    return [...this._rows.values()].flatMap(({ tiles }) => tiles);
  }

  // ---- Updates from the server

  /** Redraws the field at the next frame, because the server sends each row separately. */
  private onDataChange(): void {
    this._needsRedraw = true;
  }
  private showCells(): void {
    this._needsRedraw = false;
    const service = mineCaveService();
    this._ui.text_depth.text = `当前深度：${service.depth - ROWS_ABOVE_DEEPEST}米`;
    for (const cells of service.getGridsData().values()) if (cells.length > 0) this.showRow(cells);
    if (service.depth > this._depth) this.scroll(service.depth);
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
    const chests = cells.filter(({ configId, brokenNum }) => configId === CHEST_CONFIG_ID && brokenNum > 0);
    if (chests.length === 0) {
      row.chestRow?.ui.dispose();
      row.chestRow = null;
      return;
    }
    row.chestRow ??= this.addChestRow(chests[0]);
    row.chestRow.refresh(chests);
  }
  private addChestRow({ index, depth }: MineCaveGridInfo): ChestRowCntlr {
    const ui = M_MineCaveBoxTile.createInstance()!;
    ui.x = TILE_SIZE * index;
    ui.y = this.yOf(depth) + TILE_SIZE - ui.height;
    this._layer.addChild(ui);
    return M_MineCaveBoxTile.of(ui);
  }
  private addTile(cell: MineCaveGridInfo): TileCntlr {
    const ui = M_MineCaveTile.createInstance()!;
    ui.x = cell.index * TILE_SIZE;
    ui.y = this.yOf(cell.depth);
    // Cells are behind the chests, which extend into the row above.
    this._layer.addChildAt(ui, 0);
    const tile = M_MineCaveTile.of(ui);
    tile.clickHandler = (clickedTile) => this.dig(clickedTile);
    tile.brokenHandler = (brokenTile, ore) => {
      const { x, y } = brokenTile.ui.localToGlobal(0, TILE_SIZE / 2);
      this.oreHandler?.(x, y, ore);
    };
    return tile;
  }
  private scroll(depth: number): void {
    Tween.removeTweens(this._layer);
    Tween.get(this._layer)
      .to({ y: TOP_ROW_Y - this.yOf(depth - ROWS_ABOVE_DEEPEST) }, SCROLL_MS)
      .call(() => {
        this._depth = depth;
        this.removeRowsAbove(depth - ROWS_ABOVE_DEEPEST);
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

  // ---- Tools.

  /** Selects the tool of a slot, and the item that it uses up. */
  setToolType(slot: number, items: readonly string[]): void {
    this._toolItem = items[slot] ?? '';
    this._tool = TOOL_ORDER[slot];
  }
  /** Shows the selected tool at the pointer until it is released. */
  instantiateTool(): void {
    if (this._draggedTool || !this._toolItem) return;
    const ui = M_MineCaveToolClone.createInstance()!;
    ui.visible = false;
    this._ui.addChild(ui);
    this._draggedTool = M_MineCaveToolClone.of(ui);
    this._draggedTool!.refresh(this._toolItem);
  }
  private onMove(): void {
    if (!this._draggedTool) return;
    const { mouseX, mouseY } = this.stage;
    const { x, y } = this._ui.globalToLocal(mouseX, mouseY);
    this._draggedTool.ui.visible = true;
    this._draggedTool.moveTo(x, y);
    this._hoveredTile = this.tileAt(x, y);
    if (this._hoveredTile) this.markArea(this._hoveredTile);
  }
  private tileAt(x: number, y: number): TileCntlr | null {
    if (x <= 0 || y <= 0 || x >= this._ui.width || y >= this._ui.height) return null;
    const depth = this._firstDepth + Math.floor((y - this._layer.y - TOP_ROW_Y) / TILE_SIZE);
    return this._rows.get(depth)?.tiles[Math.floor(x / TILE_SIZE)] ?? null;
  }
  private onDrop({ data }: AppEvent<PointerData>): void {
    const tile = this._hoveredTile;
    this._hoveredTile = null;
    if (!this._draggedTool) return;
    this._draggedTool.ui.dispose();
    this._draggedTool = null;
    for (const other of this.tiles) other.resetStatus();
    if (!tile || data.cancelled) return;
    const chest = this.findCoveringChest(tile);
    if (chest) chest.open();
    else this.dig(tile);
  }
  /**
   * Returns the chest that a pickaxe opens at this cell. Drills and bombs are used on the cell itself, and open all
   * chests that they hit.
   */
  private findCoveringChest({ cell }: TileCntlr): M_ButtonBox | undefined {
    if (this._tool !== MineTool.PICKAXE) return undefined;
    const chests = [...this._rows.values()].map(({ chestRow }) => chestRow?.findChestOver(cell));
    return chests.find((chest) => chest !== undefined);
  }
  /** The pickaxe needs a solid cell, drills and bombs an empty one. */
  private canDig({ cell, isEmpty }: TileCntlr): boolean {
    const needsEmptyCell = this._tool !== MineTool.PICKAXE;
    return cell.reachable && isEmpty === needsEmptyCell;
  }
  /** Returns the cells that the selected tool would hit. */
  private findTilesInRange({ cell }: TileCntlr): TileCntlr[] {
    return this.tiles.filter((tile) => isInToolRange(this._tool, cell, tile.cell, this._depth));
  }
  /** Marks the cells that the tool would hit: green, or red if it can't be used there. */
  private markArea(target: TileCntlr): void {
    const tilesInRange = this.findCoveringChest(target) ? [] : this.findTilesInRange(target);
    const status = this.canDig(target) ? SelectStatus.GREEN_FRAME : SelectStatus.RED_FRAME;
    for (const tile of this.tiles) {
      if (tilesInRange.includes(tile)) tile.showStatus(status);
      else tile.resetStatus();
    }
  }

  /** Returns whether the selected tool can be used at a cell now. Otherwise tells the player why. */
  private checkCanDig(target: TileCntlr): boolean {
    if (!target.cell.reachable) {
      showToast('地形未连通');
      return false;
    }
    if (!this.canDig(target)) {
      showToast(TOOL_ERRORS[this._tool]);
      return false;
    }
    const isScrolling = mineCaveService().depth > this._depth;
    if (isScrolling) return false;
    const toolItemId = Number(this._toolItem.split(':')[1]);
    // Players without pickaxes dig with their spare ones.
    const sparePickaxeCount = this._tool === MineTool.PICKAXE ? countOwned(Item.sparePickaxe) : 0;
    const hasTool = countOwned(toolItemId) + sparePickaxeCount > 0;
    if (!hasTool) showToast('没有工具');
    return hasTool;
  }
  private dig(target: TileCntlr): void {
    if (this._isToolActive || !this.checkCanDig(target)) return;
    this._isToolActive = true;
    const x = target.ui.x + TILE_SIZE / 2;
    const y = target.ui.y + this._layer.y + TILE_SIZE / 2;
    if (this._tool === MineTool.PICKAXE) this.usePickaxe(target.cell, x, y);
    else this.useAreaTool(target, x, y);
  }
  private usePickaxe({ depth, index }: MineCaveGridInfo, x: number, y: number): void {
    this._effects.dig(x, y, () => {
      this._isToolActive = false;
      const onResponse = (result: number): void => this.restoreIfRefused(result);
      mineCaveService().reqMineBlock(MineTool.PICKAXE, depth, index, onResponse);
    });
  }
  /** Plays the effect of a drill (`MANIS`) or bomb, then requests the dig. The tool is in use until the response. */
  private useAreaTool(target: TileCntlr, x: number, y: number): void {
    const tool = this._tool;
    const { depth, index } = target.cell;
    const areaTool: AreaTool = {
      drill: null,
      targetTiles: this.findTilesInRange(target),
      hitChests: new Set(),
    };
    this._areaTool = areaTool;
    const onEffectEnd = (): void => {
      this._areaTool = null;
      const onResponse = (result: number): void => {
        this._isToolActive = false;
        this.restoreIfRefused(result);
      };
      const opensChest = areaTool.hitChests.size > 0;
      mineCaveService().reqMineBlock(tool, depth, index, onResponse, opensChest);
    };
    if (tool === MineTool.MANIS) areaTool.drill = this._effects.drill(x, y, onEffectEnd);
    else this._effects.blast(x, y, onEffectEnd);
    this.toolUsedHandler?.();
  }
  /** Redraws the field if the server has refused to dig. */
  private restoreIfRefused(result: number): void {
    if (result !== 0) this._needsRedraw = true;
  }
  /** Called every frame. Breaks the cells that the drill has reached, and records the chests that it has hit. */
  onEnterFrame(): void {
    if (this._needsRedraw && !this._isToolActive) this.showCells();
    if (!this._areaTool) return;
    const { drill, targetTiles, hitChests } = this._areaTool;
    const reachedY = drill ? drill.y - this._layer.y : Number.POSITIVE_INFINITY;
    for (const tile of targetTiles) {
      const isBreakable = !tile.isEmpty && tile.cell.configId !== CHEST_CONFIG_ID;
      if (drill && isBreakable && reachedY > tile.ui.y) {
        const emptyCell = tile.cell.clone();
        emptyCell.brokenNum = 0;
        tile.refresh(emptyCell);
      }
      this.recordHitChests(hitChests, tile.cell, reachedY);
    }
  }
  /** Records the chests over a cell, if the tool has reached them. */
  private recordHitChests(hitChests: Set<ChestRowCntlr>, cell: MineCaveGridInfo, reachedY: number): void {
    for (const { chestRow } of this._rows.values())
      if (chestRow && reachedY > chestRow.ui.y && chestRow.getData()[0].isHit(cell)) hitChests.add(chestRow);
  }

  protected override onDispose(): void {
    Tween.removeTweens(this._layer);
    this._effects.dispose();
    this._rows.clear();
  }

  // All below is unused so far, meant for a tutorial step that points at a cell.
  get diggableTile(): UIObject | undefined {
    return this.tiles.find(({ cell, isEmpty }) => cell.reachable && !isEmpty)?.ui;
  }
}
export class M_MineCaveWay extends withCntlr(MineCaveWay, MineFieldCntlr) {}
