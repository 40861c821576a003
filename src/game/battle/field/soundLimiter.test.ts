import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { fieldSounds } from './soundLimiter';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('single blows are heard in any tumult, and what matters stands alone', () => {
  const heard: string[] = [];
  const speeds: (number | undefined)[] = [];
  vi.spyOn(Math, 'random').mockReturnValue(0.05);
  vi.spyOn(MusicConst, 'playSound').mockImplementation((path, _loop, speed) => {
    heard.push(path);
    speeds.push(speed);
    return null;
  });
  const tumult = (ms: number): string => {
    heard.length = 0;
    for (let i = 0; i < ms; i += 10) {
      for (const name of ['hit', 'hit', 'slash']) fieldSounds.play(name);
      vi.advanceTimersByTime(10);
    }
    return heard.join(' ');
  };
  expect(tumult(600)).toBe('hit slash hit slash');
  expect(speeds).toEqual([1, 1, 0.93, 0.93]);
  fieldSounds.play('boss', { important: true });
  fieldSounds.play('tactics', { important: true });
  expect(heard.slice(-2)).toEqual(['boss', 'tactics']);
  expect(tumult(340)).toBe('');
  expect(tumult(20)).toBe('hit');
});
