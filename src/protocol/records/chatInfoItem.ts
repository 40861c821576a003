import type { ByteReader, ByteWriter } from '../../base/bytes';
import { UserInfoData } from './userInfoData';

/** Flags before the players in the binary form, which contains each player only if it is set. */
const HAS_SENDER = 1;
const HAS_RECEIVER = 2;

/** A chat message. */
export class ChatInfoItem {
  /** 1: world, 2: other public, 3: cross-server, 5: system, 7: private. */
  channel = 0;
  /** 0 for messages of players, 1 for system messages. */
  msgType = 0;
  /** Unused so far. */
  extraInfo = '';
  msg = '';
  /** Set by the server. 0 while the player's message is being sent. */
  sendTime = 0;
  senderInfo: UserInfoData | null = null;
  recverInfo: UserInfoData | null = null;
  /** 0 for ordinary messages. Others are unused so far. */
  chatType = 0;
  /** Additional data, empty so far. */
  chatExt = '';
  /** True if the message is private and unread, which shows a notification badge. Never sent. */
  isRedTip = false;

  static fromChatInfo(values: Partial<ChatInfoItem>): ChatInfoItem {
    return Object.assign(new ChatInfoItem(), values);
  }
  clone(): ChatInfoItem {
    return ChatInfoItem.fromChatInfo(this);
  }

  readFromBytes(reader: ByteReader): void {
    this.channel = reader.readInt();
    this.msgType = reader.readInt();
    this.extraInfo = reader.readUTF();
    this.msg = reader.readUTF();
    this.sendTime = reader.readDouble();
    const flags = reader.readByte();
    const readUser = (flag: number): UserInfoData | null => {
      if ((flags & flag) === 0) return null;
      const info = new UserInfoData();
      info.readFromBytes(reader);
      return info;
    };
    this.senderInfo = readUser(HAS_SENDER);
    this.recverInfo = readUser(HAS_RECEIVER);
    this.chatType = reader.readInt();
    this.chatExt = reader.readUTF();
  }

  writeToBytes(writer: ByteWriter): void {
    writer.writeInt(this.channel).writeInt(this.msgType).writeUTF(this.extraInfo).writeUTF(this.msg);
    writer.writeDouble(this.sendTime);
    writer.writeByte((this.senderInfo ? HAS_SENDER : 0) | (this.recverInfo ? HAS_RECEIVER : 0));
    this.senderInfo?.writeToBytes(writer);
    this.recverInfo?.writeToBytes(writer);
    writer.writeInt(this.chatType).writeUTF(this.chatExt);
  }
}
