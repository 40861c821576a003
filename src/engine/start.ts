import type { Stage } from './display/stage';

/** The design of the stage: portrait, between the shortest and the tallest phones. */
const DESIGN_SIZE = { width: 640, height: 1136, minRatio: 1.775, maxRatio: 2.3 };
/** Seen while a screen's own ground is on its way: the blue of the menus, so that nothing flashes. */
const BACKGROUND_COLOR = '#4048b4';

export async function startStage(
  stage: Stage,
  holder: HTMLElement,
  width = DESIGN_SIZE.width,
  height = DESIGN_SIZE.height,
): Promise<void> {
  await stage.start({ ...DESIGN_SIZE, width, height, holder, background: BACKGROUND_COLOR });
}
