import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { ByteReader, ByteWriter } from '../../base/bytes';
import { setErrorSink } from '../../base/report';
import { NetEvent, NetManager, SocketManager } from '../../framework/net/netManager';
import { InMessage, type OutMessage } from '../../framework/net/outMessage';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';
import { readRequest } from '../../protocol/codec/readRequest';
import type { Message } from '../../protocol/fieldTypes';
import { gameProtocol, genericProtocol, schema } from '../../protocol/messages';
import { GenProtoSendHelper, ProtoSendHelper } from './sendHelpers';

beforeAll(() => ProtoCfgParser.instance.buildFromString(JSON.stringify(schema)));
afterEach(() => {
  setErrorSink(null);
  vi.restoreAllMocks();
});

const createMessage = (id: string, values: object): InMessage => {
  const writer = new ByteWriter();
  ProtoCfgParser.instance.writeReply(id, writer, values);
  return new InMessage(id, writer.toBytes());
};

it('passes the same object to all listeners of a push, also if one throws', () => {
  const helper = GenProtoSendHelper.instance;
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const received: [string, object][] = [];
  const failingListener = (): void => {
    throw new Error('no');
  };
  function listener(this: unknown, firePush: object): void {
    received.push([String(this), firePush]);
  }
  helper.on_PushUserGenDataChange(failingListener);
  helper.on_PushUserGenDataChange(listener, 'a');
  helper.on_PushUserGenDataChange(listener, 'a');
  helper.on_PushUserGenDataChange(listener, 'b');
  const values = { result: 0, dataType: 2, dataId: 12, dataValue: '30' };
  const firePush = (): void => void NetManager.instance.fire(NetEvent.PUSH, createMessage('g_1_21', values));
  firePush();
  expect(received).toEqual([
    ['a', values],
    ['b', values],
  ]);
  expect(received[0][1]).toBe(received[1][1]);
  expect(errors).toEqual(['协议回调失败!g_1_21']);

  helper.sendUtil.off('g_1_21', listener, 'a');
  helper.sendUtil.off('g_1_21', listener, 'nobody');
  NetManager.instance.fire(NetEvent.PUSH, new InMessage('4_3', new Uint8Array()));
  firePush();
  expect(received).toHaveLength(3);
});

it('writes the fields in order, sends the message over its channel, and parses the reply', () => {
  const sent: [string, OutMessage, ((reply: InMessage) => void) | null | undefined][] = [];
  vi.spyOn(SocketManager.instance, 'send').mockImplementation(
    (out, reply) => void sent.push(['socket', out, reply]),
  );
  vi.spyOn(NetManager.instance, 'send').mockImplementation(
    (out, reply) => void sent.push(['net', out, reply]),
  );
  const replies: object[] = [];
  GenProtoSendHelper.instance.GenReadUserMail([7, 9], (reply) => replies.push(reply));
  ProtoSendHelper.instance.ShopBuy(3, 2, (reply) => replies.push(reply));

  const readSent = (index: number, { request }: Message): object =>
    readRequest(request!, new ByteReader(sent[index][1].toFrame().body));
  expect(sent.map(([sender, out]) => [sender, out.skipIfPending])).toEqual([
    ['socket', false],
    ['net', true],
  ]);
  expect(readSent(0, genericProtocol.GenReadUserMail)).toEqual({ mailIds: [7, 9] });
  expect(readSent(1, gameProtocol.ShopBuy)).toEqual({ shopItemId: 3, buyNum: 2 });
  sent[1][2]!(createMessage('_28_1', { result: 0, reward: '1:1:5' }));
  sent[1][2]!(createMessage('_28_1', { result: -3 }));
  expect(replies).toEqual([{ result: 0, reward: '1:1:5' }, { result: -3 }]);
});
