import { ByteReader, ByteWriter } from '../../base/bytes';
import { Channel, ControlId, type Frame, FrameKind, NO_REPLY } from '../../base/socketFrames';

/** An outgoing message. The writer methods append to its body. */
export class OutMessage extends ByteWriter {
  kind: number = FrameKind.MESSAGE;
  channel: number = Channel.LOGIC;
  id = '';
  /** Whether the message is dropped while an identical one is waiting for its reply. */
  skipIfPending = false;

  static fromPool(): OutMessage {
    return new OutMessage();
  }

  formatForLogicMessage(id: string): this {
    return this.setHeader(FrameKind.MESSAGE, Channel.LOGIC, id);
  }
  formatForChatMessage(id: string): this {
    return this.setHeader(FrameKind.MESSAGE, Channel.CHAT, id);
  }
  formatForBattleMessage(id: string): this {
    return this.setHeader(FrameKind.MESSAGE, Channel.BATTLE, id);
  }
  formatForServerKeepAliveMessage(): this {
    return this.setHeader(FrameKind.CONTROL, Channel.LOGIC, ControlId.SERVER_PING);
  }
  formatForSocketKeepAliveMessage(): this {
    return this.setHeader(FrameKind.CONTROL, Channel.LOGIC, ControlId.SOCKET_PING);
  }
  formatForChatLoginMessage(): this {
    return this.setHeader(FrameKind.CONTROL, Channel.CHAT, ControlId.CHAT_LOGIN);
  }
  formatForCheckBinarySupportMessage(): this {
    return this.setHeader(FrameKind.CONTROL, Channel.LOGIC, ControlId.BINARY_CHECK);
  }

  toFrame(seq = NO_REPLY, key = 0): Frame {
    return { kind: this.kind, channel: this.channel, seq, key, id: this.id, body: this.toBytes() };
  }

  private setHeader(kind: number, channel: number, id: string): this {
    this.kind = kind;
    this.channel = channel;
    this.id = id;
    return this;
  }
}

/** A reply or push; `position` 0 is the first byte of its body. */
export class InMessage extends ByteReader {
  constructor(
    readonly cmd: string,
    body: Uint8Array,
  ) {
    super(body);
  }
}
