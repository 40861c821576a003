import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { battleSoundLimiter } from './soundLimiter';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('plays a few of many common sounds, and none right after an important one', () => {
  const played: string[] = [];
  const speeds: (number | undefined)[] = [];
  vi.spyOn(Math, 'random').mockReturnValue(0.05);
  vi.spyOn(MusicConst, 'playSound').mockImplementation((path, _loop, speed) => {
    played.push(path);
    speeds.push(speed);
    return null;
  });
  const playConstantly = (ms: number): string => {
    played.length = 0;
    for (let i = 0; i < ms; i += 10) {
      for (const name of ['hit', 'hit', 'slash']) battleSoundLimiter.play(name);
      vi.advanceTimersByTime(10);
    }
    return played.join(' ');
  };
  expect(playConstantly(600)).toBe('hit slash hit slash');
  expect(speeds).toEqual([1, 1, 0.93, 0.93]);
  battleSoundLimiter.play('boss', { isImportant: true });
  battleSoundLimiter.play('tactics', { isImportant: true });
  expect(played.slice(-2)).toEqual(['boss', 'tactics']);
  expect(playConstantly(340)).toBe('');
  expect(playConstantly(20)).toBe('hit');
});
