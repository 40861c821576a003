import type { Stage } from './display/stage';

/** Portrait, with the aspect ratios of the shortest and the tallest phones as limits. */
const DESIGN_SIZE = { width: 640, height: 1136, minAspectRatio: 1.775, maxAspectRatio: 2.3 };
/** Visible while a screen's background is loading. The blue of the menus avoids flashes. */
const BACKGROUND_COLOR = '#4048b4';

export async function startStage(
  stage: Stage,
  parentElement: HTMLElement,
  width = DESIGN_SIZE.width,
  height = DESIGN_SIZE.height,
): Promise<void> {
  await stage.start({ ...DESIGN_SIZE, width, height, parentElement, background: BACKGROUND_COLOR });
}
