import type { Stage } from './display/stage';

/** The design of the stage: portrait, between the shortest and the tallest phones. */
const DESIGN = { width: 640, height: 1136, minRatio: 1.775, maxRatio: 2.3 };
/** Seen while a screen's own ground is on its way: the blue of the menus, so that nothing flashes. */
const GROUND = '#4048b4';

export async function startStage(
  stage: Stage,
  holder: HTMLElement,
  width = DESIGN.width,
  height = DESIGN.height,
): Promise<void> {
  await stage.start({ ...DESIGN, width, height, holder, background: GROUND });
}
