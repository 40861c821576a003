import { describe, expect, it, vi } from 'vitest';
import { BadWordChecker } from './badWords';
import { Base64 } from './base64';
import { BonusWrapper } from './bonus';
import { ByteReader, ByteWriter } from './bytes';
import { DateUtil } from './dateUtil';
import { atan2, cos, sin } from './deterministicMath';
import { EnterFrameDispatcher } from './enterFrameDispatcher';
import { FrameDivideHelper } from './frameDivide';
import { FrameListener } from './frameListener';
import { HashMap } from './hashMap';
import { ObjectUtils } from './objectUtils';
import { RandomUtil, randArray, randByWeight } from './randomUtil';
import { readFrame, writeFrame } from './socketFrames';

describe('deterministic numbers', () => {
  it('calculates trigonometric functions as accurately as the built-in ones', () => {
    let maxError = 0;
    for (let x = -50; x < 50; x += 0.137) {
      for (const y of [-3, -0.2, 0, 0.7, 40]) {
        const errors = [sin(x) - Math.sin(x), cos(x) - Math.cos(x), atan2(y, x) - Math.atan2(y, x)];
        maxError = Math.max(maxError, ...errors.map(Math.abs));
      }
    }
    expect(maxError).toBeLessThan(1e-14);
  });

  it('generates exact numbers if a * s exceeds 2^53', () => {
    const random = new RandomUtil(1103515245, 12345, 2147483647, 42);
    let state = 42n;
    for (let i = 0; i < 1000; i++) {
      state = (1103515245n * state + 12345n) % 2147483647n;
      expect(random.nextInt()).toBe(Number(state));
    }
  });

  it('uses a fixed number of random numbers for shuffles and weighted choices', () => {
    const random = vi.fn(() => 0.999);
    expect(randArray([1, 2, 3], random)).toEqual([1, 2, 3]);
    expect(random).toHaveBeenCalledTimes(2);
    expect(randByWeight([1, 0, 3, 0], random)).toBe(2);
    expect(randByWeight([0, 0], random)).toBe(-1);
    expect(random).toHaveBeenCalledTimes(4);
  });
});

describe('time', () => {
  it('starts days, weeks and months at midnight UTC+8', () => {
    const sundayLate = Date.UTC(2026, 10, 1, 15, 59); // Sunday 23:59 there
    const mondayStart = Date.UTC(2026, 10, 1, 16);
    expect(DateUtil.checkSameDay(sundayLate, mondayStart)).toBe(false);
    expect(DateUtil.getNextWeekZeroTime(sundayLate)).toBe(mondayStart);
    expect(DateUtil.getCurWeekZeroTime(mondayStart)).toBe(mondayStart);
    expect(DateUtil.getCurMonthZeroTime(sundayLate)).toBe(Date.UTC(2026, 9, 31, 16));
    expect(DateUtil.format('yyyy-M-d HH:mm', DateUtil.parse('2026-1-5 8:07')!)).toBe('2026-1-5 08:07');
    expect(DateUtil.formatDeltTime('HH:mm:ss', 90_061_000)).toBe('25:01:01');
    expect(DateUtil.formatDeltTime('d:H:m', 90_061_000, (...parts) => parts.join())).toBe('1,1,1,1');
  });

  it('limits the elapsed time of frame listeners, but not of time listeners', () => {
    const calls: number[][] = [];
    const target = { onEnterFrame: (ms: number, frames: number) => calls.push([ms, frames]) };
    const frameListener = new FrameListener().reset(target, 2, 0, 0);
    for (const now of [1, 1, 500, 1001]) frameListener.onEnterFrame(now);
    const timeListener = new FrameListener().reset(target, 1, 1000, 0);
    for (const now of [999, 2500]) timeListener.onEnterFrame(now);
    expect(calls).toEqual([
      [10, 2],
      [200, 12],
      [2500, 150],
    ]);
  });

  it('calls frame listeners in the order of their types, once per registration', () => {
    const dispatcher = new EnterFrameDispatcher();
    const calls: string[] = [];
    const listener = (name: string) => ({
      onEnterFrame: (_ms: number, _frames: number, type?: number) => calls.push(`${name}${type}`),
    });
    const [a, b] = [listener('a'), listener('b')];
    dispatcher.init([2, 0, 1], null, 60);
    dispatcher.on(a, 1, 1);
    dispatcher.on(a, 1, 1);
    dispatcher.on(a, 2);
    dispatcher.on(b, 1, 2);
    for (let frame = 1; frame <= 2; frame++) dispatcher.tick(performance.now() + frame * 17);
    dispatcher.off(a);
    dispatcher.tick(performance.now() + 51);
    expect(calls).toEqual(['b2', 'a1', 'b2', 'a0', 'a1', 'b2']);
  });

  it('runs divided work later, in order', async () => {
    const order: string[] = [];
    const calls = ['a', 'b'].map((part) => FrameDivideHelper.frameDivideCall(() => order.push(part)));
    expect(order).toEqual([]);
    await Promise.all(calls);
    expect(order).toEqual(['a', 'b']);
    await expect(FrameDivideHelper.frameDivideCall(() => JSON.parse('{'))).rejects.toThrow();
  });
});

describe('texts and bytes', () => {
  it('reads binary data as written, and throws past the end', () => {
    const bytes = new ByteWriter(1)
      .writeByte(-3)
      .writeInt(70000)
      .writeUTF('爪爪')
      .writeDouble(1e15)
      .toBytes();
    const reader = new ByteReader(bytes);
    expect([reader.readByte(), reader.readInt(), reader.readUTF(), reader.readDouble()]).toEqual([
      -3,
      70000,
      '爪爪',
      1e15,
    ]);
    expect(() => reader.readByte()).toThrow(RangeError);
    for (const text of ['', 'a', 'ab', 'abc', 'abcd']) {
      expect(Base64.base64decodeStr(Base64.base64encodeStr(text))).toBe(text);
      expect(Base64.base64encodeStr(text)).toBe(btoa(text));
    }
    expect(Base64.base64DecodeBinary('abcdef')).toBeNull();
  });

  it('reads frames as written, and rejects invalid ones on both sides', () => {
    const frame = { kind: 1, channel: 2, seq: 7, key: 2 ** 51, id: '_32_1', body: new Uint8Array([1, 2]) };
    const bytes = writeFrame(frame);
    expect(readFrame(bytes)).toEqual(frame);
    const invalidParts = [
      { kind: 9 },
      { channel: -1 },
      { seq: -2 },
      { key: Number.NaN },
      { id: '' },
      { id: 'x'.repeat(200) },
    ];
    for (const part of invalidParts)
      expect(() => writeFrame({ ...frame, ...part })).toThrow('frame not sent');
    const invalidFrames = [
      bytes.subarray(0, 10),
      Uint8Array.of(9, ...bytes.subarray(1)),
      new Uint8Array(5 * 2 ** 20 + 1),
    ];
    for (const invalidFrame of invalidFrames) expect(() => readFrame(invalidFrame)).toThrow();
  });

  it('finds forbidden words despite case, spaces, punctuation and full-width forms', () => {
    BadWordChecker.init('坏蛋\nfoo\nno-good one');
    expect(BadWordChecker.validate('好人')).toBe(true);
    for (const text of ['坏 蛋', 'xF-O-Oy', 'ｆｏｏ', 'no-good one', 'nogoodone'])
      expect(BadWordChecker.validate(text)).toBe(false);
    expect(BadWordChecker.replace('你这坏蛋!')).toBe('你这**!');
    expect(BadWordChecker.replace('坏蛋坏蛋')).toBe('****');
  });

  it('adds rewards by material', () => {
    const sum = BonusWrapper.parseFromString('1:1:5#2:3:1', true).addBonus(
      BonusWrapper.parseFromString('1:1:2#bad', true),
    );
    expect(sum.mulByTimes(2).bonusWrapperToString()).toBe('1:1:14#2:3:2');
    expect(BonusWrapper.parseFromString(null)).toBeNull();
  });
});

describe('containers', () => {
  it('compares map keys as strings, and iterates over a snapshot, also if nested', () => {
    const map = new HashMap<number | string, string>();
    for (const key of [3, 1, 2]) map.set(key, `v${key}`);
    map.set('1', 'new');
    const visited: unknown[] = [];
    map.forEach((key, value) => {
      visited.push(key, value);
      map.set(4, 'added');
      map.remove(2);
      map.forEach(() => {});
    });
    expect(visited).toEqual([3, 'v3', 1, 'new']);
    expect(map.size).toBe(3);
  });

  it('copies cyclic references, and prevents prototype pollution', () => {
    const source: any = { list: [1, { a: 2 }] };
    source.self = source;
    const copy = ObjectUtils.deepCopy(source);
    expect(copy.self).toBe(copy);
    expect(copy.list[1]).toEqual({ a: 2 });
    ObjectUtils.copyProps({ ...JSON.parse('{"__proto__":{"hacked":1},"b":{"c":1}}'), run() {} }, copy);
    expect([copy.hacked, copy.run, ({} as any).hacked]).toEqual([undefined, undefined, undefined]);
    expect(copy.b.c).toBe(1);
  });
});
