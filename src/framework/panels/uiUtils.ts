import type { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';

export const AppUILibrary = {
  /** Whether texts without a font use the application's default font. */
  USE_DEFAULT_FONT: false,
};

/** Functions for panels and the children of their components. */
export const UIUtils = {
  /** Assigns each named child of the component to a property of the panel. */
  fillUIView(panel: object, ui: UIComponent): void {
    for (const child of ui.children) if (child.name) Object.assign(panel, { [child.name]: child });
  },

  // All below is unused so far, meant for panels that are built in code instead of `content/screens`.
  applyGray(target: Node, on = true): void {
    target.grayed = on;
  },
  clearFilter(target: Node): void {
    target.grayed = false;
  },
  /** Moves the anchor to the centre without moving the node. */
  applyPivotToCenterWithPos(target: Node): void {
    const x = target.width / 2;
    const y = target.height / 2;
    target.x += (x - target.anchorOffsetX) * target.scaleX;
    target.y += (y - target.anchorOffsetY) * target.scaleY;
    target.anchorOffsetX = x;
    target.anchorOffsetY = y;
  },
};
