import type { BonusItem } from '../../../base/bonus';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { IFrameListener } from '../../../base/frameListener';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { CHEST_CONFIG_ID, MineTool } from '../../../data/mine';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import type { Stage } from '../../../engine/display/stage';
import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import type { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { ServiceMgr } from '../../registry/serviceMgr';
import type { MineCaveGridInfo } from '../../services/home/mineCaveService';
import { MineCaveWay } from '../../ui/MineCave';
import { showToast } from '../../utils/toasts';
import { MineRows } from './mineRows';
import {
  type ChestRowCntlr,
  type DragImageCntlr,
  type M_ButtonBox,
  M_MineCaveToolClone,
  mineCaveService,
  SelectStatus,
  TILE_SIZE,
  type TileCntlr,
} from './tiles';
import { ToolEffects } from './toolEffects';

/** The tools in the order of their slots. `MANIS` is the drill. */
const TOOL_ORDER = [MineTool.MANIS, MineTool.PICKAXE, MineTool.BOMB];
const TOOL_ERRORS: Record<number, string> = {
  [MineTool.PICKAXE]: '矿镐不适用该地形',
  [MineTool.MANIS]: '钻头不适用该地形',
  [MineTool.BOMB]: '炸弹不适用该地形',
};
const countOwned = (id: number): number => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, id);

/** The tool that the player drags over the field. */
interface DraggedTool {
  image: DragImageCntlr;
  /** The cell below the pointer. */
  target: TileCntlr | null;
}
/** A drill or bomb that is hitting cells. */
interface AreaTool {
  /** Null for a bomb, which hits all its cells immediately. */
  drill: AnimAvatarWrapper | null;
  targetTiles: TileCntlr[];
  hitChests: Set<ChestRowCntlr>;
}
/** Shows the cell as empty, before the server has responded. */
function breakCell(tile: TileCntlr): void {
  if (tile.isEmpty || tile.cell.configId === CHEST_CONFIG_ID) return;
  const emptyCell = tile.cell.clone();
  emptyCell.brokenNum = 0;
  tile.refresh(emptyCell);
}
type OreHandler = (stageX: number, stageY: number, ore: BonusItem) => void;

/** Shows the mine, and digs with the selected tool. */
export class MineFieldCntlr extends ComponentCntlr<MineCaveWay> implements IFrameListener {
  oreHandler: OreHandler | null = null;
  /** Called after a drill or bomb was used, to deselect it, so that an extra click doesn't use another one. */
  toolUsedHandler: (() => void) | null = null;
  private _rows!: MineRows;
  private _effects!: ToolEffects;
  /** True if the cells have changed. They are redrawn at the next frame, because the server sends each row separately. */
  private _needsRedraw = false;
  private _tool: number = MineTool.PICKAXE;
  /** Item that the selected tool uses up, in the format `type:id:count`. */
  private _toolItem = '';
  private _draggedTool: DraggedTool | null = null;
  /**
   * True while a tool is in use, which prevents further digging. Drills and bombs stay in use until the server responds,
   * because the field still shows the cells that they have destroyed.
   */
  private _isToolActive = false;
  /** Null unless the animation of a drill or bomb is running. */
  private _areaTool: AreaTool | null = null;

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
    this._rows = new MineRows(this._ui.space, {
      onClick: (tile) => this.dig(tile),
      onOreFound: (stageX, stageY, ore) => this.oreHandler?.(stageX, stageY, ore),
    });
    this.showDepth();
  }
  private showDepth(): void {
    this._ui.text_depth.text = `当前深度：${this._rows.displayedDepth}米`;
  }
  private onDataChange(): void {
    this._needsRedraw = true;
  }
  private redraw(): void {
    this._needsRedraw = false;
    this._rows.refresh();
    this.showDepth();
  }

  // ---- Selecting and dragging a tool.

  /** Selects the tool of a slot, and the item that it uses up. */
  setToolType(slot: number, items: readonly string[]): void {
    this._toolItem = items[slot] ?? '';
    this._tool = TOOL_ORDER[slot];
  }
  /** Shows the selected tool at the pointer until it is released. */
  instantiateTool(): void {
    if (this._draggedTool || !this._toolItem) return;
    const ui = M_MineCaveToolClone.createInstance()!;
    ui.visible = false; // Until the pointer moves.
    this._ui.addChild(ui);
    const image = M_MineCaveToolClone.of(ui);
    image.refresh(this._toolItem);
    this._draggedTool = { image, target: null };
  }
  private onMove(): void {
    if (!this._draggedTool) return;
    const { image } = this._draggedTool;
    const { mouseX, mouseY } = this.stage;
    const { x, y } = this._ui.globalToLocal(mouseX, mouseY);
    image.ui.visible = true;
    image.moveTo(x, y);
    const isInField = x > 0 && y > 0 && x < this._ui.width && y < this._ui.height;
    const target = isInField ? this._rows.findTileAt(x, y) : null;
    this._draggedTool.target = target;
    if (target) this.markArea(target);
  }
  private onDrop({ data }: AppEvent<PointerData>): void {
    if (!this._draggedTool) return;
    const { image, target } = this._draggedTool;
    this._draggedTool = null;
    image.ui.dispose();
    for (const tile of this._rows.tiles) tile.resetStatus();
    if (!target || data.cancelled) return;
    const chest = this.findCoveringChest(target);
    if (chest) chest.open();
    else this.dig(target);
  }
  /**
   * Returns the chest that a pickaxe opens at this cell. Drills and bombs are used on the cell itself, and open all
   * chests that they hit.
   */
  private findCoveringChest({ cell }: TileCntlr): M_ButtonBox | undefined {
    return this._tool === MineTool.PICKAXE ? this._rows.findChestOver(cell) : undefined;
  }
  /** The pickaxe needs a solid cell, drills and bombs an empty one. */
  private canDig({ cell, isEmpty }: TileCntlr): boolean {
    const needsEmptyCell = this._tool !== MineTool.PICKAXE;
    return cell.reachable && isEmpty === needsEmptyCell;
  }
  /** Marks the cells that the tool would hit: green, or red if it can't be used there. */
  private markArea(target: TileCntlr): void {
    const tilesInRange = this.findCoveringChest(target)
      ? []
      : this._rows.findTilesInRange(this._tool, target);
    const status = this.canDig(target) ? SelectStatus.GREEN_FRAME : SelectStatus.RED_FRAME;
    for (const tile of this._rows.tiles) {
      if (tilesInRange.includes(tile)) tile.showStatus(status);
      else tile.resetStatus();
    }
  }

  // ---- Digging.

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
    if (this._rows.needsScrolling) return false;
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
    const y = target.ui.y + this._rows.scrollY + TILE_SIZE / 2;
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
      targetTiles: this._rows.findTilesInRange(tool, target),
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
  onEnterFrame(): void {
    if (this._needsRedraw && !this._isToolActive) this.redraw();
    if (this._areaTool) this.hitReachedCells(this._areaTool);
  }
  /** Breaks the cells that the drill has reached, and records the chests that the tool has hit. */
  private hitReachedCells({ drill, targetTiles, hitChests }: AreaTool): void {
    const reachedY = drill ? drill.y - this._rows.scrollY : Number.POSITIVE_INFINITY;
    // The cells that a bomb destroys break when the server has responded.
    if (drill) for (const tile of targetTiles.filter(({ ui }) => reachedY > ui.y)) breakCell(tile);
    for (const chestRow of this._rows.chestRows) {
      const [chest] = chestRow.getData();
      const isHit = reachedY > chestRow.ui.y && targetTiles.some(({ cell }) => chest.isHit(cell));
      if (isHit) hitChests.add(chestRow);
    }
  }

  protected override onDispose(): void {
    this._rows.dispose();
    this._effects.dispose();
  }

  // All below is unused so far, meant for a tutorial step that points at a cell.
  get diggableTile(): UIObject | undefined {
    return this._rows.tiles.find(({ cell, isEmpty }) => cell.reachable && !isEmpty)?.ui;
  }
}
export class M_MineCaveWay extends withCntlr(MineCaveWay, MineFieldCntlr) {}
