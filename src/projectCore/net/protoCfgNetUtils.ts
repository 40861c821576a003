import { reportError } from '../../base/report';
import { Channel } from '../../base/socketFrames';
import { NetEvent, NetManager, SocketManager } from '../../framework/net/netManager';
import { type InMessage, OutMessage } from '../../framework/net/outMessage';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';

/** Receives a decoded message. `SendHelper` has its type. */
export type RecordCallback = (record: never) => void;
interface Listener {
  cb: RecordCallback;
  thisObj: unknown;
}
const findIndex = (listeners: Listener[], callback: RecordCallback, thisArg: unknown): number =>
  listeners.findIndex(({ cb, thisObj }) => cb === callback && thisObj === thisArg);

/** Sends requests, and passes replies and pushes to callbacks as objects. */
export class ProtoCfgNetUtils {
  static readonly _listenerMap = new Map<string, Listener[]>();
  static _hasInitNet = false;

  static send(id: string, request: object, callback?: RecordCallback | null): void {
    const parser = ProtoCfgParser.instance;
    const info = parser.getProtoInfo(id);
    if (!info) throw new Error(`the schema has no message ${id}`);
    const message = OutMessage.fromPool();
    // The schema abbreviates its fields: `s` is the channel, and `sm` marks messages for the socket manager. Messages
    // of unknown channels aren't sent.
    if (info.s === Channel.LOGIC) message.formatForLogicMessage(id);
    else if (info.s === Channel.CHAT) message.formatForChatMessage(id);
    else if (info.s === Channel.BATTLE) message.formatForBattleMessage(id);
    else return;
    parser.write(id, message, request);
    message.skipIfPending = info.once === 1;
    const sender = info.sm ? SocketManager.instance : NetManager.instance;
    sender.send(message, (reply) => {
      callback?.(parser.read(reply.cmd, reply) as never);
    });
  }

  static on(id: string, callback: RecordCallback, thisArg: unknown = null): void {
    if (!ProtoCfgNetUtils._hasInitNet) {
      ProtoCfgNetUtils._hasInitNet = true;
      NetManager.instance.on(NetEvent.PUSH, ProtoCfgNetUtils.onLogicMessage, ProtoCfgNetUtils);
    }
    const listeners = ProtoCfgNetUtils._listenerMap.get(id) ?? [];
    ProtoCfgNetUtils._listenerMap.set(id, listeners);
    const isNew = findIndex(listeners, callback, thisArg) < 0;
    if (isNew) listeners.push({ cb: callback, thisObj: thisArg });
  }

  static off(id: string, callback: RecordCallback, thisArg: unknown = null): void {
    const listeners = ProtoCfgNetUtils._listenerMap.get(id) ?? [];
    const index = findIndex(listeners, callback, thisArg);
    if (index >= 0) listeners.splice(index, 1);
  }

  static onLogicMessage({ data: message }: { data: InMessage }): void {
    const listeners = ProtoCfgNetUtils._listenerMap.get(message.cmd);
    if (!listeners?.length || !ProtoCfgParser.instance.getProtoInfo(message.cmd)) return;
    // Other listeners may have read the message before.
    message.position = 0;
    const record = ProtoCfgParser.instance.read(message.cmd, message);
    for (const { cb, thisObj } of [...listeners]) {
      try {
        cb.call(thisObj, record as never);
      } catch (error) {
        reportError(`协议回调失败!${message.cmd}`, error);
      }
    }
  }
}
