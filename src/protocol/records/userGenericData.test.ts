import { afterEach, expect, it } from 'vitest';
import { ByteReader, ByteWriter } from '../../base/bytes';
import type { StoredValueType } from '../../base/ids';
import { setErrorSink } from '../../base/report';
import { UserGenericData } from './userGenericData';

const [MONEY, NOTHING, MINE] = [1, 9, 21] as StoredValueType[];
afterEach(() => setErrorSink(null));

it('reports changes with the previous text to the matching listeners', () => {
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const data = new UserGenericData();
  data.initData({ 21: { 5: '[1,2]', 40: '1', 7: '' } });
  const calls: unknown[] = [];
  const onAnyChange = (...change: unknown[]): void => void calls.push(['any', ...change]);
  const onChangeOf3 = (...change: unknown[]): void => void calls.push(['only 3', ...change]);
  data.onGenDataChange(MINE, () => {
    throw new Error('no');
  });
  data.onGenDataChange(MINE, onAnyChange);
  data.onGenDataChange(MINE, onAnyChange, null, 9);
  data.onGenDataChange(MINE, onChangeOf3, null, 3);
  data._syncSevData(21, 5, '');
  data._syncSevData(21, 3, '8');
  expect(calls).toEqual([
    ['any', 21, 5, '[1,2]'],
    ['any', 21, 3, undefined],
    ['only 3', 21, 3, undefined],
  ]);
  expect(errors).toEqual(['call gen data change fun fail!21,5', 'call gen data change fun fail!21,3']);
  expect(data.getDataIds(MINE)).toEqual([3, 40]);
});

it('reads all data again after a reconnect, and treats corrupt values as missing', () => {
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const server = new UserGenericData();
  server.initData({ 1: { 1: '[4]', 2: '{' } });
  const writer = new ByteWriter();
  server.writeToBytes(writer);

  const data = new UserGenericData();
  const calls: unknown[] = [];
  const onReset = (): void => void calls.push(data.getData(MONEY, 1));
  data.onGenDataReset(() => {
    throw new Error('no');
  });
  for (const _twice of [1, 2]) data.onGenDataReset(onReset);
  data.readFromBytes(new ByteReader(writer.toBytes()));
  expect([data.missedChanges, calls]).toEqual([[], [[4]]]);
  data.getData<number[]>(MONEY, 1)!.push(5);
  expect(data.getData(MONEY, 1)).toEqual([4]);
  expect(data.getData(MONEY, 2)).toBeNull();
  expect(data.getData(NOTHING, 9)).toBeNull();
  expect(errors).toEqual(['call gen data reset fun fail!', 'parse json fail!1_2, data:{']);

  data._syncSevData(1, 1, '[5]');
  data._syncSevData(9, 9, '1');
  data.readFromBytes(new ByteReader(writer.toBytes()));
  expect(data.missedChanges).toEqual([
    { type: 1, id: 1, text: '[4]' },
    { type: 9, id: 9, text: '' },
  ]);
});
