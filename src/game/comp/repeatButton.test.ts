import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Stage } from '../../engine/display/stage';
import { gesture } from '../../engine/ui/gesture';
import { addToStage, buildMain, createComponentItem, itemUrl } from '../../engine/ui/testing/uiKit';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { RepeatButton } from './repeatButton';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Release = (stage: Stage, screen: UIComponent) => void;
const releases: [how: string, release: Release][] = [
  ['releasing the pointer', ({ pointer }) => pointer.release(50, 25)],
  ['moving the pointer off the button', ({ pointer }) => pointer.move(50, 200)],
  ['a cancelled touch', ({ pointer }) => pointer.cancelAll()],
  ['a tap that becomes a scroll', (stage) => gesture.cancelPress(stage)],
  ['closing the screen', (_stage, screen) => screen.dispose()],
];
it.each(releases)('%s stops the repeated action', (_event, release) => {
  const screen = buildMain(
    createComponentItem('button', [], { controlType: 'button' }),
    createComponentItem('main', [{ type: 'component', name: 'b', src: itemUrl('button') }], {
      size: [300, 300],
    }),
  );
  const stage = addToStage(screen);
  const action = vi.fn((succeeded: () => void) => void setTimeout(succeeded, 50));
  new RepeatButton(screen.children[0] as UIButton, action);
  for (let tap = 0; tap < 3; tap++) {
    stage.pointer.press(50, 25);
    stage.pointer.release(50, 25);
  }
  expect(action).toHaveBeenCalledTimes(3);
  stage.pointer.press(50, 25);
  vi.advanceTimersByTime(500);
  expect(action).toHaveBeenCalledTimes(5);
  release(stage, screen);
  vi.advanceTimersByTime(5000);
  expect(action).toHaveBeenCalledTimes(5);
});
