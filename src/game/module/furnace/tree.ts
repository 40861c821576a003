// The research tree: rows of cells, each linked to its prerequisites.

import type { UIComponent } from '../../../engine/ui/uiComponent';
import { UIDynamicImage } from '../../../engine/ui/uiDynamicImage';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { itemUrl } from '../../utils/itemUrl';
import { FurnaceItem } from './researchCell';
import { findLinkBends } from './treeLayout';

const FIRST_ROW_Y = 20;
const ROW_GAP = 75;
const CELL_WIDTH = 120;
/** Distance from the top of a cell to the centre of its icon, where links start and end. */
export const ICON_CENTER_Y = 42;
/** Additional space above rows whose links bend at different heights. */
const EXTRA_ROW_GAP = 217;
/** Position of the first cell, and gap between the cells, by the number of cells in the row. */
const ROW_LAYOUTS: Record<number, { x: number; gap: number }> = {
  1: { x: 260, gap: 0 },
  2: { x: 160, gap: 80 },
  3: { x: 40, gap: 100 },
};
const MAX_ROW_LENGTH = 3;
/** A link consists of three layers, from bottom to top. Their images are called `nline1`, `ndot1` and so on. */
interface LinkLayer {
  imageNumber: number;
  width: number;
}
const LINK_BORDER: LinkLayer = { imageNumber: 1, width: 11 };
const LINK_BACKGROUND: LinkLayer = { imageNumber: 2, width: 7 };
const LINK_GLOW: LinkLayer = { imageNumber: 3, width: 3 };
/** Links bend halfway between two rows. */
const DEFAULT_BEND = 0.5;
/** Space above a cell after scrolling to it, which shows its prerequisites. */
const SCROLL_MARGIN_PX = 200;

interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Images of a link that light up when the prerequisite is finished. */
interface LinkGlow {
  prerequisite: ResearchInfo;
  images: UIDynamicImage[];
}

/** Draws the tree: a row for each depth, with links to the prerequisites above. */
export class ResearchTree {
  private readonly _cells = new Map<ResearchInfo, FurnaceItem>();
  /** Where the links to a research bend, as a fraction of the distance from the row above. */
  private readonly _bends = new Map<ResearchInfo, number>();
  private readonly _linkGlows: LinkGlow[] = [];

  constructor(
    private readonly _container: UIComponent,
    researchList: ResearchInfo[],
    onSelect: (research: ResearchInfo) => void,
  ) {
    this.createCells(researchList, onSelect);
    // Layer by layer, so that the border of a link doesn't cross the inside of another one.
    this.drawLinks(researchList, LINK_BORDER);
    this.drawLinks(researchList, LINK_BACKGROUND);
    this.drawLinks(researchList, LINK_GLOW);
    for (const cell of this._cells.values()) _container.addChild(cell); // Above the links.
  }

  private createCells(researchList: ResearchInfo[], onSelect: (research: ResearchInfo) => void): void {
    const rows: ResearchInfo[][] = [];
    for (const research of researchList) (rows[research.hierarchy] ??= []).push(research);
    let top = FIRST_ROW_Y;
    rows.forEach((row, rowIndex) => {
      const rowBends = rowIndex > 0 ? findLinkBends(row, rows[rowIndex - 1]) : null;
      if (rowBends) top += EXTRA_ROW_GAP;
      const { x, gap } = ROW_LAYOUTS[Math.min(row.length, MAX_ROW_LENGTH)];
      row.forEach((research, i) => {
        const cell = FurnaceItem.createInstance()!;
        cell.setXY(x + i * (CELL_WIDTH + gap), top + rowIndex * (cell.height + ROW_GAP));
        cell.onClick(() => onSelect(research));
        this._cells.set(research, cell);
        this._bends.set(research, rowBends?.[i] ?? DEFAULT_BEND);
      });
    });
  }

  /** Draws a layer of all links. */
  private drawLinks(researchList: ResearchInfo[], layer: LinkLayer): void {
    for (const research of researchList)
      for (const prerequisite of research.prerequisites) {
        const images = this.drawLink(prerequisite, research, layer);
        if (layer === LINK_GLOW) this._linkGlows.push({ prerequisite, images });
      }
  }
  private centerOf(research: ResearchInfo): [x: number, y: number] {
    const { x, y } = this._cells.get(research)!;
    return [x + CELL_WIDTH / 2, y + ICON_CENTER_Y];
  }
  /** Draws a link: down, across, and down again. */
  private drawLink(
    from: ResearchInfo,
    to: ResearchInfo,
    { imageNumber, width: linkWidth }: LinkLayer,
  ): UIDynamicImage[] {
    const [x1, y1] = this.centerOf(from);
    const [x2, y2] = this.centerOf(to);
    const bendY = y1 + (y2 - y1) * this._bends.get(to)!;
    const halfWidth = linkWidth / 2;
    const addImage = (name: 'nline' | 'ndot', { x, y, width, height }: Rectangle): UIDynamicImage => {
      const image = new UIDynamicImage();
      image.fit = 'fill';
      image.touchable = false;
      image.setSize(width, height);
      image.setXY(x, y);
      image.url = itemUrl(`Furnace/${name}${imageNumber}`);
      this._container.addChild(image);
      return image;
    };
    const addVertical = (x: number, top: number, bottom: number): UIDynamicImage =>
      addImage('nline', { x: x - halfWidth, y: top, width: linkWidth, height: bottom - top });
    const addCorner = (x: number): UIDynamicImage =>
      addImage('ndot', { x: x - halfWidth, y: bendY - halfWidth, width: linkWidth, height: linkWidth });
    if (x1 === x2) return [addVertical(x1, y1, y2)];
    const left = Math.min(x1, x2);
    const right = Math.max(x1, x2);
    return [
      addVertical(x1, y1, bendY),
      addImage('nline', { x: left, y: bendY - halfWidth, width: right - left, height: linkWidth }),
      addVertical(x2, bendY, y2),
      addCorner(x1),
      addCorner(x2),
    ];
  }

  refresh(selectedResearch: ResearchInfo): void {
    for (const [research, cell] of this._cells) {
      cell.cntlr.refresh(research);
      cell.cntlr.selected = research === selectedResearch;
    }
    for (const { prerequisite, images } of this._linkGlows)
      for (const image of images) image.visible = prerequisite.isMaxLevel;
  }
  scrollTo(research: ResearchInfo): void {
    const cell = this._cells.get(research);
    if (cell) this._container.scrollPane?.setPos(0, Math.max(0, cell.y - SCROLL_MARGIN_PX));
  }
}
