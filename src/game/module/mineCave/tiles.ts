// Cells of the mine field, and the chests that cover them.

import { BonusItem } from '../../../base/bonus';
import { getOreReward, MineTool } from '../../../data/mine';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import type { MineCaveGridInfo } from '../../services/home/mineCaveService';
import { ButtonBox, MineCaveBoxTile, MineCaveTile, MineCaveToolClone } from '../../ui/MineCave';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { getMediumIcon } from '../../utils/materials';
import { showToast } from '../../utils/toasts';

export const TILE_SIZE = 103;
export const mineCaveService = () => serviceOf('MineCaveService');

export const SelectStatus = { NORMAL: 0, GREEN_FRAME: 1, RED_FRAME: 2, MASK: 3, EMPTY: 4 } as const;

/** Animation of a breaking block. */
const BREAK_EFFECT = 'suilie';
/** `configId` of stone, which takes two hits. */
const STONE_CELL_ID = 2;
/** Returns which picture shows the cell. */
function getBlockKind({ configId, brokenNum }: MineCaveGridInfo): 'grass' | 'stone' | 'broken' {
  if (configId !== STONE_CELL_ID) return 'grass';
  return brokenNum === 1 ? 'broken' : 'stone';
}

/** A tile, which shows a cell of the mine. It can contain ore. */
export class TileCntlr extends ComponentCntlr<MineCaveTile, MineCaveGridInfo> {
  clickHandler: ((tile: TileCntlr) => void) | null = null;
  brokenHandler: ((tile: TileCntlr, ore: BonusItem) => void) | null = null;
  /** The ore in the cell, until it is passed to `brokenHandler`. */
  private _ore: BonusItem | null = null;
  private _wasSolid = false;
  /** Each tile breaks only once. */
  private _isBroken = false;
  private _fragmentEffect: AnimAvatarWrapper | null = null;

  protected override onInited(): void {
    this._ui.onClick(() => this.clickHandler?.(this));
  }
  get cell(): MineCaveGridInfo {
    return this._data;
  }
  get isEmpty(): boolean {
    return this._data.brokenNum <= 0;
  }
  get ui(): MineCaveTile {
    return this._ui;
  }

  protected override onRefresh(): void {
    const { _ui: ui, _data: cell, isEmpty } = this;
    ui.loader_tile.url = itemUrl(`MineCave/block_${getBlockKind(cell)}`);
    ui.lbl_name.text = '';
    const ore = getOreReward(cell);
    ui.loader_tool.url = ore ? getMediumIcon(ore) : '';
    this.resetStatus();
    if (!isEmpty) this._ore = ore;
    else if (this._wasSolid) this.breakBlock();
    this._wasSolid = !isEmpty;
  }
  resetStatus(): void {
    if (this.isEmpty) this.showStatus(SelectStatus.EMPTY);
    else this.showStatus(this._data.reachable ? SelectStatus.NORMAL : SelectStatus.MASK);
  }
  /** Shows a state of `SelectStatus`. */
  showStatus(status: number): void {
    const { _ui: ui, isEmpty } = this;
    ui.selectStatus.selectedIndex = status;
    ui.loader_tile.visible = ui.loader_tool.visible = !isEmpty;
    // Unreachable cells stay dark, also within the range of a tool.
    ui.img_mask.visible =
      status === SelectStatus.MASK ||
      (status === SelectStatus.GREEN_FRAME && !isEmpty && !this._data.reachable);
  }

  private breakBlock(): void {
    if (this._isBroken) return;
    this._isBroken = true;
    if (this._ore) this.brokenHandler?.(this, this._ore);
    this._ore = null;
    const path = ImagePathUtils.getAniMcPath(BREAK_EFFECT);
    const fragments = new AnimAvatarWrapper().setAnimAvatar('mc', path, BREAK_EFFECT);
    fragments.x = fragments.y = TILE_SIZE / 2;
    this._ui.displayObject.addChild(fragments);
    this._fragmentEffect = fragments;
    fragments.playOnce(BREAK_EFFECT, () => this.clear());
  }
  private clear(): void {
    this._fragmentEffect?.destroy();
    this._fragmentEffect = null;
  }
  protected override onDispose(): void {
    this.clear();
  }
}
export class M_MineCaveTile extends withCntlr(MineCaveTile, TileCntlr) {}

/** A chest in the field, which can be opened once. */
export class M_ButtonBox extends ButtonBox {
  private _cell: MineCaveGridInfo | null = null;
  private _isRequested = false;

  override onConstruct(): void {
    super.onConstruct();
    this.onClick(this.open, this);
  }
  open(): void {
    const cell = this._cell;
    if (this._isRequested || !cell || cell.brokenNum <= 0) return;
    const coveredCells = [...mineCaveService().getGridsData().values()]
      .flat()
      .filter((other) => cell.isHit(other));
    if (!coveredCells.some(({ reachable }) => reachable)) return showToast('地形未连通');
    this._isRequested = true;
    mineCaveService().reqMineBlock(MineTool.GAIN_BOX, cell.depth, cell.index, (result) => {
      if (result !== 0) this._isRequested = false;
    });
  }
  setData(cell: MineCaveGridInfo): void {
    this._cell = cell;
  }
  getData(): MineCaveGridInfo | null {
    return this._cell;
  }
}

const CHEST_SPACING = 200;
const CHEST_OFFSET_Y = 30;

/**
 * The chests with rewards that start in one row. Each covers two cells of this row and two of the row above.
 */
export class ChestRowCntlr extends ComponentCntlr<MineCaveBoxTile, MineCaveGridInfo[]> {
  private readonly _chests: M_ButtonBox[] = [];

  get ui(): MineCaveBoxTile {
    return this._ui;
  }
  getData(): MineCaveGridInfo[] {
    return this._data;
  }
  /** Returns the chest that covers the cell. */
  findChestOver(cell: MineCaveGridInfo): M_ButtonBox | undefined {
    return this._chests.find((chest) => chest.getData()?.isHit(cell));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: cells } = this;
    while (this._chests.length > 0) this._chests.pop()!.dispose();
    cells.forEach((cell, i) => {
      const button = M_ButtonBox.createInstance()!;
      button.setData(cell);
      button.x = (ui.width - CHEST_SPACING * cells.length) / 2 + CHEST_SPACING * i;
      button.y = (ui.height - button.height) / 2 - CHEST_OFFSET_Y;
      ui.addChild(button);
      this._chests.push(button);
    });
  }
}
export class M_MineCaveBoxTile extends withCntlr(MineCaveBoxTile, ChestRowCntlr) {}

const DRAG_IMAGE_SCALE = 0.85;

/** The image of the tool at the pointer. */
export class DragImageCntlr extends ComponentCntlr<MineCaveToolClone, string> {
  protected override onInited(): void {
    this._ui.setScale(DRAG_IMAGE_SCALE, DRAG_IMAGE_SCALE);
    this._ui.touchable = false;
  }
  protected override onRefresh(): void {
    const toolItem = BonusItem.parseFromString(this._data);
    this._ui.img_icon.url = toolItem ? getMediumIcon(toolItem) : '';
  }
  get ui(): MineCaveToolClone {
    return this._ui;
  }
  /** Centres the image at a position in its parent. */
  moveTo(x: number, y: number): void {
    this._ui.x = x - (this._ui.width * DRAG_IMAGE_SCALE) / 2;
    this._ui.y = y - (this._ui.height * DRAG_IMAGE_SCALE) / 2;
  }
}
export class M_MineCaveToolClone extends withCntlr(MineCaveToolClone, DragImageCntlr) {}
