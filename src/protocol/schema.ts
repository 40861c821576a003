import { createDuplicateCheck } from '../base/duplicateCheck';
import { type Fields, type FieldType, type Message, type RecordType, TypeCode } from './fieldTypes';

/**
 * `depth` is the number of nested lists, and `ref` the class path or type name of a record. For example,
 * ["heroInfoList", 9, 1, "HeroInfo"] is a list of records.
 */
export type SchemaField = [name: string, typeCode: number, depth: number, ref?: string];

export interface MessageEntry {
  /** Channel. */
  s: number;
  /** 1 if the request is sent by `SocketManager`. */
  sm?: number;
  /** 1 if the request isn't sent again while the same one is pending. */
  once?: number;
  /** Fields of the request. */
  r?: SchemaField[];
  /** Fields of the reply or push. */
  w: SchemaField[];
}

/** The schema file: messages by ID (p), and record types by name (t). */
export interface Schema {
  p: Record<string, MessageEntry>;
  t: Record<string, SchemaField[]>;
}

const fieldOf = ([name, type]: readonly [string, FieldType<unknown>]): SchemaField =>
  type.ref === undefined ? [name, type.code, type.depth] : [name, type.code, type.depth, type.ref];

const fieldsOf = (fields: Fields): SchemaField[] => fields.map(fieldOf);

/** Converts the message definitions to the compact form that both sides read at runtime. */
export function createSchema(messages: Record<string, Message>, types: RecordType<Fields>[]): Schema {
  const schema: Schema = { p: {}, t: {} };
  const checkDuplicate = createDuplicateCheck('id');
  for (const [name, { id, channel, sm, once, request, reply }] of Object.entries(messages)) {
    checkDuplicate(id, name);
    schema.p[id] = {
      s: channel,
      ...(sm ? { sm } : {}),
      ...(once ? { once: 1 } : {}),
      ...(request ? { r: fieldsOf(request) } : {}),
      // Every reply starts with its result code.
      w: [['result', TypeCode.INT, 0], ...fieldsOf(reply)],
    };
  }
  for (const type of types) schema.t[type.ref] = fieldsOf(type.fields);
  return schema;
}
