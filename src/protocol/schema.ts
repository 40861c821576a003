import { createDuplicateCheck } from '../base/duplicateCheck';
import type { Fields, FieldType, Message, RecordType } from './fieldTypes';

/** Name, type code, depth, and for records their class path or type name. */
export type SchemaField = [string, number, number, string?];

export interface MessageEntry {
  s: number;
  sm?: number;
  once?: number;
  r?: SchemaField[];
  w: SchemaField[];
}

/** The schema file: messages by id, record types by name. */
export interface Schema {
  p: Record<string, MessageEntry>;
  t: Record<string, SchemaField[]>;
}

const fieldOf = ([name, type]: readonly [string, FieldType<any>]): SchemaField =>
  type.ref === undefined ? [name, type.code, type.depth] : [name, type.code, type.depth, type.ref];

const fieldsOf = (fields: Fields): SchemaField[] => fields.map(fieldOf);

export function schemaOf(messages: Record<string, Message>, types: RecordType<Fields>[]): Schema {
  const schema: Schema = { p: {}, t: {} };
  const take = createDuplicateCheck('id');
  for (const [name, { id, channel, sm, once, request, reply }] of Object.entries(messages)) {
    take(id, name);
    schema.p[id] = {
      s: channel,
      ...(sm ? { sm } : {}),
      ...(once ? { once: 1 } : {}),
      ...(request ? { r: fieldsOf(request) } : {}),
      w: [['result', 3, 0], ...fieldsOf(reply)],
    };
  }
  for (const type of types) schema.t[type.ref] = fieldsOf(type.fields);
  return schema;
}
