// Frames of the WebSocket between client and server. Binary, big-endian:
//
//   kind (byte) | channel (byte) | sequence (int) | key (double) | id (text) | body (the rest)
//
// A request has a sequence number of 0 or more, and its reply has the same number. Pushes and one-way messages have -1.
// Every connection starts at 0 again. The key of a request stays the same when it is retried after a reconnect, so that
// the server doesn't execute it twice. It is 0 for all other frames.

import { ByteReader, ByteWriter } from './bytes';

export const FrameKind = {
  /** A message of the logic, chat or battle channel. Its ID looks like "_32_1", "g_5_1" or "0_0". */
  MESSAGE: 1,
  /** A message of the framework. Its ID is a `ControlId`. */
  CONTROL: 2,
  /** A web request or its response. The ID is the path, the body is JSON. */
  HTTP: 3,
  /** A notification from the server to the framework. The ID is a `SystemType`. */
  SYSTEM: 4,
} as const;

/** `LOGIC` carries all messages of the game except those for chat and battles. */
export const Channel = { LOGIC: 0, CHAT: 1, BATTLE: 2 } as const;

export const ControlId = {
  BINARY_CHECK: 'binary',
  SOCKET_PING: 'alive',
  SERVER_PING: 'serverAlive',
  CHAT_LOGIN: 'chatLogin',
} as const;

export const SystemType = {
  /** The client must log in to the logic channel again. */
  LOGIN_REQUIRED: 12,
  CHAT_LOGIN_REQUIRED: 14,
  CHAT_LOGGED_IN: 19,
} as const;

export interface Frame {
  kind: number;
  channel: number;
  /** Sequence number of a request and its reply, or `NO_REPLY`. */
  seq: number;
  /** Identifies a request when it is retried. 0 for all other frames. */
  key: number;
  id: string;
  body: Uint8Array;
}

/** Sequence number of frames that have no reply. */
export const NO_REPLY = -1;
/** Result of a request that failed because of an internal error, not because of its content. */
export const SERVER_ERROR = -1;
/** Both sides reject larger frames. A message may contain blocks of up to 4 MB. */
const MAX_FRAME_BYTES = 5 * 1024 * 1024;
const MAX_ID_LENGTH = 128;
/** Initial capacity for the fields before the body, without the ID. */
const HEADER_BYTES = 24;

/** Returns the error in a frame, or null. */
function findFrameError({ kind, channel, seq, key, id }: Frame): string | null {
  // `!(…)` is also true for NaN.
  if (!(kind >= FrameKind.MESSAGE && kind <= FrameKind.SYSTEM)) return `unknown frame kind ${kind}`;
  if (!(channel >= Channel.LOGIC && channel <= Channel.BATTLE)) return `unknown channel ${channel}`;
  if (!(seq >= NO_REPLY)) return `invalid sequence number ${seq}`;
  if (!(key >= 0 && Number.isSafeInteger(key))) return `invalid key ${key}`;
  if (id.length === 0 || id.length > MAX_ID_LENGTH) return `invalid length of the message ID: ${id.length}`;
  return null;
}

/** Throws an error if the other side would reject the frame. */
export function writeFrame(frame: Frame): Uint8Array {
  const error = findFrameError(frame);
  if (error) throw new Error(`frame not sent: ${error}`);
  const { kind, channel, seq, key, id, body } = frame;
  const bytes = new ByteWriter(HEADER_BYTES + id.length + body.length)
    .writeByte(kind)
    .writeByte(channel)
    .writeInt(seq)
    .writeDouble(key)
    .writeUTF(id)
    .writeBytes(body)
    .toBytes();
  if (bytes.length > MAX_FRAME_BYTES) throw new Error(`frame not sent: ${bytes.length} bytes`);
  return bytes;
}

/** Throws an error if the bytes are no valid frame. */
export function readFrame(bytes: Uint8Array): Frame {
  if (bytes.length > MAX_FRAME_BYTES)
    throw new Error(`frame too large: ${bytes.length} bytes, maximum ${MAX_FRAME_BYTES}`);
  const reader = new ByteReader(bytes);
  const frame = {
    kind: reader.readByte(),
    channel: reader.readByte(),
    seq: reader.readInt(),
    key: reader.readDouble(),
    id: reader.readUTF(),
    body: bytes.subarray(reader.position),
  };
  const error = findFrameError(frame);
  if (error) throw new Error(error);
  return frame;
}
