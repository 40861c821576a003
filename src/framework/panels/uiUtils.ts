import type { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';

export const AppUILibrary = {
  /** Texts that name no font are drawn in the application's default font. */
  USE_DEFAULT_FONT: false,
};

export const UIUtils = {
  /** Every named child of the component becomes a member of the panel. */
  fillUIView(panel: object, ui: UIComponent): void {
    for (const child of ui.children) if (child.name) (panel as Record<string, unknown>)[child.name] = child;
  },

  // Unused so far: for panels that are built in code, not in `content/screens`.
  applyGray(target: Node, on = true): void {
    target.grayed = on;
  },
  clearFilter(target: Node): void {
    target.grayed = false;
  },
  /** Turns and scales around its middle from now on, and stays where it is. */
  applyPivotToCenterWithPos(target: Node): void {
    const x = target.width / 2;
    const y = target.height / 2;
    target.x += (x - target.anchorOffsetX) * target.scaleX;
    target.y += (y - target.anchorOffsetY) * target.scaleY;
    target.anchorOffsetX = x;
    target.anchorOffsetY = y;
  },
};
