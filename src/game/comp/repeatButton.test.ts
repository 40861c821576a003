import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Stage } from '../../engine/display/stage';
import { gesture } from '../../engine/ui/gesture';
import { at, build, component, onStage } from '../../engine/ui/testing/uiKit';
import type { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { RepeatButton } from './repeatButton';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Release = (stage: Stage, screen: UIComponent) => void;
const releases: [how: string, release: Release][] = [
  ['a finger that is lifted', ({ pointer }) => pointer.release(50, 25)],
  ['a finger that slides off at once', ({ pointer }) => pointer.move(50, 200)],
  ['a touch that the system takes away', ({ pointer }) => pointer.cancelAll()],
  ['a press that becomes a scroll', (stage) => gesture.cancelPress(stage)],
  ['a screen that goes', (_stage, screen) => screen.dispose()],
];
it.each(releases)('%s ends what a held button does', (_how, release) => {
  const screen = build(
    component('button', [], { extension: 'button' }),
    component('main', [{ type: 'component', name: 'b', src: at('button') }], { size: [300, 300] }),
  );
  const stage = onStage(screen);
  const work = vi.fn((succeeded: () => void) => void setTimeout(succeeded, 50));
  new RepeatButton(screen.children[0] as UIButton, work);
  for (let tap = 0; tap < 3; tap++) {
    stage.pointer.press(50, 25);
    stage.pointer.release(50, 25);
  }
  expect(work).toHaveBeenCalledTimes(3);
  stage.pointer.press(50, 25);
  vi.advanceTimersByTime(500);
  expect(work).toHaveBeenCalledTimes(5);
  release(stage, screen);
  vi.advanceTimersByTime(5000);
  expect(work).toHaveBeenCalledTimes(5);
});
