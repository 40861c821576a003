// Frames of the WebSocket between client and server. Binary, big-endian:
//
//   kind (byte) | channel (byte) | sequence (int) | key (double) | id (text) | body (the rest)
//
// A request carries a sequence number of 0 or more and its reply the same one; pushes and one-way messages carry -1.
// Numbers begin anew with every connection. The key of a request stays the same when it is sent again after a lost
// connection, so that the server can answer it without carrying it out twice; 0 for all other frames.

import { ByteReader, ByteWriter } from './bytes';

export const FrameKind = {
  /** A message of the logic, chat or battle channel; its id is "_32_1", "g_5_1", "0_0" … */
  MESSAGE: 1,
  /** The framework's own messages: see `ControlId`. */
  CONTROL: 2,
  /** A web request or its answer: the id is the path, the body JSON text. */
  WEB: 3,
  /** A word of the server to the framework: the id is its number. */
  SYSTEM: 4,
} as const;

export const Channel = { LOGIC: 0, CHAT: 1, BATTLE: 2 } as const;

export const ControlId = {
  BINARY_CHECK: 'binary',
  SOCKET_ALIVE: 'alive',
  SERVER_ALIVE: 'serverAlive',
  CHAT_LOGIN: 'chatLogin',
} as const;

export const SystemType = {
  /** The logic login must be renewed. */
  LOGIN_REQUIRED: 12,
  CHAT_LOGIN_REQUIRED: 14,
  CHAT_LOGGED_IN: 19,
} as const;

export interface Frame {
  kind: number;
  channel: number;
  seq: number;
  key: number;
  id: string;
  body: Uint8Array;
}

export const NO_REPLY = -1;
/** Result of a request at which the server itself has failed: it says nothing about what was asked. */
export const SERVER_ERROR = -1;
/** Larger frames are refused by both sides; the largest block that a message may hold has 4 MB. */
const MAX_FRAME_BYTES = 5 * 1024 * 1024;
const MAX_ID_LENGTH = 128;

/** What is wrong with the frame, or null. */
function frameError({ kind, channel, seq, key, id }: Frame): string | null {
  if (!(kind >= FrameKind.MESSAGE && kind <= FrameKind.SYSTEM)) return `unknown kind of frame ${kind}`;
  if (!(channel >= Channel.LOGIC && channel <= Channel.BATTLE)) return `unknown channel ${channel}`;
  if (!(seq >= NO_REPLY)) return `sequence number ${seq}`;
  if (!(key >= 0 && Number.isSafeInteger(key))) return `key ${key}`;
  if (id.length === 0 || id.length > MAX_ID_LENGTH) return `message id of ${id.length} letters`;
  return null;
}

/** Throws an error for a frame that the other side would refuse. */
export function writeFrame(frame: Frame): Uint8Array {
  const fault = frameError(frame);
  if (fault) throw new Error(`frame not sent: ${fault}`);
  const { kind, channel, seq, key, id, body } = frame;
  const bytes = new ByteWriter(body.length + 24 + id.length)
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

/** Throws an error that says what is wrong with the bytes. */
export function readFrame(bytes: Uint8Array): Frame {
  if (bytes.length > MAX_FRAME_BYTES)
    throw new Error(`frame of ${bytes.length} bytes, at most ${MAX_FRAME_BYTES} are taken`);
  const reader = new ByteReader(bytes);
  const frame = {
    kind: reader.readByte(),
    channel: reader.readByte(),
    seq: reader.readInt(),
    key: reader.readDouble(),
    id: reader.readUTF(),
    body: bytes.subarray(reader.position),
  };
  const fault = frameError(frame);
  if (fault) throw new Error(fault);
  return frame;
}
