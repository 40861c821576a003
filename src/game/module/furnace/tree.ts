// The tree of research: fields in levels, each linked to what it needs.

import type { UIComponent } from '../../../engine/ui/uiComponent';
import { UILoader } from '../../../engine/ui/uiLoader';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { FurnaceItemSkin } from '../../ui/Furnace';
import { itemUrl } from '../../utils/itemUrl';
import type { FurnaceItem } from './field';
import { findLinkBends } from './treeLayout';

const FIRST_LEVEL_Y = 20;
const LEVEL_GAP = 75;
const CELL_WIDTH = 120;
/** The middle of a field's icon, where links meet. */
const HUB_OFFSET_Y = 42;
const EXTRA_LEVEL_GAP = 217;
/** Where a level of the tree with one, two or three fields begins, and the gap between its fields. */
const ROWS = [
  { x: 260, gap: 0 },
  { x: 160, gap: 80 },
  { x: 40, gap: 100 },
];
/** Thickness of a link's three lines: its rim, its ground, and the light of a finished research. */
const LINK_WIDTHS = [11, 7, 3];
const GLOW_LINE = 2;
const STRAIGHT = [0.5, 0.5, 0.5];

interface Light {
  needed: ResearchInfo;
  parts: UILoader[];
}

export class ResearchTree {
  private readonly _fields = new Map<ResearchInfo, FurnaceItem>();
  private readonly _lights: Light[] = [];

  constructor(
    private readonly _place: UIComponent,
    list: ResearchInfo[],
    onChoose: (info: ResearchInfo) => void,
  ) {
    const levels: ResearchInfo[][] = [];
    for (const info of list) (levels[info.hierarchy] ??= []).push(info);
    const bends = new Map<ResearchInfo, number>();
    let top = FIRST_LEVEL_Y;
    levels.forEach((level, n) => {
      const bent = n > 0 ? findLinkBends(level, levels[n - 1]) : null;
      if (bent) top += EXTRA_LEVEL_GAP;
      const { x, gap } = ROWS[Math.min(level.length, ROWS.length) - 1];
      level.forEach((info, i) => {
        const field = FurnaceItemSkin.createInstance() as FurnaceItem;
        field.setXY(x + i * (CELL_WIDTH + gap), top + n * (field.height + LEVEL_GAP));
        field.onClick(() => onChoose(info));
        this._fields.set(info, field);
        bends.set(info, (bent ?? STRAIGHT)[i] ?? 0.5);
      });
    });
    LINK_WIDTHS.forEach((_, style) => {
      for (const info of list)
        for (const needed of info.prerequisites) {
          const parts = this.link(needed, info, bends.get(info)!, style);
          if (style === GLOW_LINE) this._lights.push({ needed, parts });
        }
    });
    for (const field of this._fields.values()) _place.addChild(field);
  }

  private hub(info: ResearchInfo): [x: number, y: number] {
    const { x, y } = this._fields.get(info)!;
    return [x + CELL_WIDTH / 2, y + HUB_OFFSET_Y];
  }
  /** Draws a link: down, across, and down again. */
  private link(from: ResearchInfo, to: ResearchInfo, bend: number, style: number): UILoader[] {
    const [x1, y1] = this.hub(from);
    const [x2, y2] = this.hub(to);
    const middle = y1 + (y2 - y1) * bend;
    const half = LINK_WIDTHS[style] / 2;
    const part = (name: 'nline' | 'ndot', x: number, y: number, width: number, height: number): UILoader => {
      const loader = new UILoader();
      loader.fit = 'fill';
      loader.touchable = false;
      loader.setSize(width, height);
      loader.setXY(x, y);
      loader.url = itemUrl(`Furnace/${name}${style + 1}`);
      this._place.addChild(loader);
      return loader;
    };
    const down = (x: number, top: number, bottom: number): UILoader =>
      part('nline', x - half, top, 2 * half, bottom - top);
    if (x1 === x2) return [down(x1, y1, y2)];
    return [
      down(x1, y1, middle),
      part('nline', Math.min(x1, x2), middle - half, Math.abs(x2 - x1), 2 * half),
      down(x2, middle, y2),
      part('ndot', x1 - half, middle - half, 2 * half, 2 * half),
      part('ndot', x2 - half, middle - half, 2 * half, 2 * half),
    ];
  }

  refresh(chosen: ResearchInfo): void {
    for (const [info, field] of this._fields) {
      field.cntlr.refresh(info);
      field.cntlr.selected = info === chosen;
    }
    for (const { needed, parts } of this._lights) for (const part of parts) part.visible = needed.isMaxLevel;
  }
  scrollTo(info: ResearchInfo): void {
    const field = this._fields.get(info);
    if (field) this._place.scrollPane?.setPos(0, Math.max(0, field.y - 200));
  }
}
