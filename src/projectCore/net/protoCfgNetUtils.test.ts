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

const message = (id: string, values: object): InMessage => {
  const writer = new ByteWriter();
  ProtoCfgParser.instance.writeReply(id, writer, values);
  return new InMessage(id, writer.toBytes());
};

it('hands one record to all listeners of a push, whatever one of them does', () => {
  const helper = GenProtoSendHelper.instance;
  const errors: string[] = [];
  setErrorSink((title) => errors.push(title));
  const heard: [string, object][] = [];
  const broken = (): void => {
    throw new Error('no');
  };
  function listen(this: unknown, record: object): void {
    heard.push([String(this), record]);
  }
  helper.on_PushUserGenDataChange(broken);
  helper.on_PushUserGenDataChange(listen, 'a');
  helper.on_PushUserGenDataChange(listen, 'a');
  helper.on_PushUserGenDataChange(listen, 'b');
  const values = { result: 0, dataType: 2, dataId: 12, dataValue: '30' };
  const push = (): void => void NetManager.instance.fire(NetEvent.LOGIC, message('g_1_21', values));
  push();
  expect(heard).toEqual([
    ['a', values],
    ['b', values],
  ]);
  expect(heard[0][1]).toBe(heard[1][1]);
  expect(errors).toEqual(['协议回调失败!g_1_21']);

  helper.sendUtil.off('g_1_21', listen, 'a');
  helper.sendUtil.off('g_1_21', listen, 'nobody');
  NetManager.instance.fire(NetEvent.LOGIC, new InMessage('4_3', new Uint8Array()));
  push();
  expect(heard).toHaveLength(3);
});

it('sends the fields in order by the way of the message, and decodes the reply', () => {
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

  const read = (at: number, { request }: Message): object =>
    readRequest(request!, new ByteReader(sent[at][1].toFrame().body));
  expect(sent.map(([way, out]) => [way, out.once])).toEqual([
    ['socket', false],
    ['net', true],
  ]);
  expect(read(0, genericProtocol.GenReadUserMail)).toEqual({ mailIds: [7, 9] });
  expect(read(1, gameProtocol.ShopBuy)).toEqual({ shopItemId: 3, buyNum: 2 });
  sent[1][2]!(message('_28_1', { result: 0, reward: '1:1:5' }));
  sent[1][2]!(message('_28_1', { result: -3 }));
  expect(replies).toEqual([{ result: 0, reward: '1:1:5' }, { result: -3 }]);
});
