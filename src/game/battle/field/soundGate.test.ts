import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MusicConst } from '../../../login/utils/musicConst';
import { fieldSounds } from './soundGate';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('makes one sound of many equal blows, and keeps room for what matters', () => {
  const heard: string[] = [];
  vi.spyOn(MusicConst, 'playSound').mockImplementation((path) => {
    heard.push(path);
    return null;
  });
  for (let i = 0; i < 30; i++) fieldSounds.play('hit', 90);
  expect(heard).toEqual(['hit']);
  for (const name of ['a', 'b', 'c', 'd', 'e']) fieldSounds.play(name, 90);
  fieldSounds.play('boss', 90, true);
  expect(heard).toEqual(['hit', 'a', 'b', 'c', 'boss']);
  vi.advanceTimersByTime(200);
  fieldSounds.play('hit', 90);
  expect(heard.at(-1)).toBe('hit');
  expect(heard).toHaveLength(6);
});
