import { ByteReader, ByteWriter } from '../../base/bytes';
import { Channel, ControlId, type Frame, FrameKind, NO_REPLY } from '../../base/wire';

/** A message on its way out: a header, then the body as it is written. */
export class OutMessage extends ByteWriter {
  kind: number = FrameKind.MESSAGE;
  channel: number = Channel.LOGIC;
  id = '';
  /** Not sent while the same one has no answer. */
  once = false;

  static fromPool(): OutMessage {
    return new OutMessage();
  }

  formatForLogicMessage(id: string): this {
    return this.head(FrameKind.MESSAGE, Channel.LOGIC, id);
  }
  formatForChatMessage(id: string): this {
    return this.head(FrameKind.MESSAGE, Channel.CHAT, id);
  }
  formatForBattleMessage(id: string): this {
    return this.head(FrameKind.MESSAGE, Channel.BATTLE, id);
  }
  formatForServerKeepAliveMessage(): this {
    return this.head(FrameKind.CONTROL, Channel.LOGIC, ControlId.SERVER_ALIVE);
  }
  formatForSocketKeepAliveMessage(): this {
    return this.head(FrameKind.CONTROL, Channel.LOGIC, ControlId.SOCKET_ALIVE);
  }
  formatForChatLoginMessage(): this {
    return this.head(FrameKind.CONTROL, Channel.CHAT, ControlId.CHAT_LOGIN);
  }
  formatForCheckBinarySupportMessage(): this {
    return this.head(FrameKind.CONTROL, Channel.LOGIC, ControlId.BINARY_CHECK);
  }

  toFrame(seq = NO_REPLY, key = 0): Frame {
    return { kind: this.kind, channel: this.channel, seq, key, id: this.id, body: this.toBytes() };
  }

  private head(kind: number, channel: number, id: string): this {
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
