import type { ByteReader, ByteWriter } from '../../base/bytes';
import { TypeCode } from '../fieldTypes';
import type { MessageEntry, Schema, SchemaField } from '../schema';
import { resolveClassPath } from './classPaths';

type Dict = Record<string, unknown>;

/** A reply that begins with an error code has no other fields. */
const isLastField = (index: number, name: string, value: unknown): boolean =>
  index === 0 && name === 'result' && value !== 0;

/**
 * Encodes and decodes message bodies by the field lists of the schema. A body contains the values of all fields in this
 * order, without names. The client and the server share this code.
 */
export class ProtoCfgParser {
  static readonly instance = new ProtoCfgParser();
  private _schema: Schema = { p: {}, t: {} };

  buildFromString(text: string): void {
    this._schema = JSON.parse(text);
  }

  getProtoInfo(id: string): MessageEntry | undefined {
    const { p: messagesById } = this._schema;
    return Object.hasOwn(messagesById, id) ? messagesById[id] : undefined;
  }

  /** Encodes the body of a request. */
  write(id: string, writer: ByteWriter, values: object): void {
    const { r: requestFields = [] } = this.getProtoInfo(id) ?? {};
    this.writeFields(writer, requestFields, values as Dict);
  }

  /** Decodes a reply or push. If `result` isn't 0, there are no other fields. */
  read(id: string, reader: ByteReader): Dict | undefined {
    // The schema is named from the server's view, which writes replies.
    const replyFields = this.getProtoInfo(id)?.w;
    if (!replyFields) return undefined;
    const record: Dict = {};
    for (const [i, field] of replyFields.entries()) {
      const [name] = field;
      record[name] = this.readField(reader, field);
      if (isLastField(i, name, record[name])) break;
    }
    return record;
  }

  /** Encodes a reply or push. */
  writeReply(id: string, writer: ByteWriter, values: object): void {
    const { w: replyFields = [] } = this.getProtoInfo(id) ?? {};
    for (const [i, field] of replyFields.entries()) {
      const [name] = field;
      const value = (values as Dict)[name];
      this.writeField(writer, field, value);
      if (isLastField(i, name, value)) return;
    }
  }

  readField(reader: ByteReader, field: SchemaField): unknown {
    const [, , depth] = field;
    return depth > 0 ? this.readFieldArray(reader, field, depth) : this.readOneField(reader, field);
  }

  writeField(writer: ByteWriter, field: SchemaField, value: unknown): void {
    const [, , depth] = field;
    if (depth > 0) this.writeFieldArray(writer, field, depth, value as unknown[]);
    else this.writeOneField(writer, field, value);
  }

  /** Reads a list with `depth` levels: 2 is a list of lists. */
  readFieldArray(reader: ByteReader, field: SchemaField, depth: number): unknown[] {
    const count = reader.readInt();
    // Every element takes at least one byte, so a larger count means that the message is corrupt.
    if (count < 0 || count > reader.bytesAvailable) {
      const [name] = field;
      throw new RangeError(
        `invalid length of list ${name}: ${count} elements in ${reader.bytesAvailable} bytes`,
      );
    }
    const list: unknown[] = [];
    for (let i = 0; i < count; i++) {
      list.push(depth > 1 ? this.readFieldArray(reader, field, depth - 1) : this.readOneField(reader, field));
    }
    return list;
  }

  writeFieldArray(writer: ByteWriter, field: SchemaField, depth: number, list: unknown[]): void {
    writer.writeInt(list.length);
    for (const value of list) {
      if (depth > 1) this.writeFieldArray(writer, field, depth - 1, value as unknown[]);
      else this.writeOneField(writer, field, value);
    }
  }

  readOneField(reader: ByteReader, [name, typeCode, , ref]: SchemaField): unknown {
    switch (typeCode) {
      case TypeCode.BOOL:
        return reader.readBoolean();
      case TypeCode.BYTE:
        return reader.readByte();
      case TypeCode.SHORT:
        return reader.readShort();
      case TypeCode.INT:
        return reader.readInt();
      case TypeCode.DOUBLE:
      case TypeCode.NUMBER:
        return reader.readDouble();
      case TypeCode.FLOAT:
        return reader.readFloat();
      case TypeCode.TEXT:
        return reader.readUTF();
      case TypeCode.CLASS:
        return resolveClassPath(ref!)(reader);
      case TypeCode.RECORD:
        return this.readTypeDef(reader, ref!);
      default:
        throw new Error(`unknown type ${typeCode} of field ${name}`);
    }
  }

  writeOneField(writer: ByteWriter, [name, typeCode, , ref]: SchemaField, value: unknown): void {
    if (value === undefined || value === null) throw new Error(`no value for the field ${name}`);
    switch (typeCode) {
      case TypeCode.BOOL:
        writer.writeBoolean(Boolean(value));
        break;
      case TypeCode.BYTE:
        writer.writeByte(value as number);
        break;
      case TypeCode.SHORT:
        writer.writeShort(value as number);
        break;
      case TypeCode.INT:
        writer.writeInt(value as number);
        break;
      case TypeCode.DOUBLE:
      case TypeCode.NUMBER:
        writer.writeDouble(value as number);
        break;
      case TypeCode.FLOAT:
        writer.writeFloat(value as number);
        break;
      case TypeCode.TEXT:
        writer.writeUTF(String(value));
        break;
      case TypeCode.CLASS:
        (value as { writeToBytes(writer: ByteWriter): void }).writeToBytes(writer);
        break;
      case TypeCode.RECORD:
        this.writeTypeDef(writer, ref!, value as Dict);
        break;
      default:
        throw new Error(`unknown type ${typeCode} of field ${name}`);
    }
  }

  readTypeDef(reader: ByteReader, typeName: string): Dict {
    const record: Dict = {};
    for (const field of this.fieldsOfType(typeName)) {
      const [name] = field;
      record[name] = this.readField(reader, field);
    }
    return record;
  }

  writeTypeDef(writer: ByteWriter, typeName: string, record: Dict): void {
    this.writeFields(writer, this.fieldsOfType(typeName), record);
  }

  private writeFields(writer: ByteWriter, fields: SchemaField[], values: Dict): void {
    for (const field of fields) {
      const [name] = field;
      this.writeField(writer, field, values[name]);
    }
  }

  private fieldsOfType(typeName: string): SchemaField[] {
    const { t: fieldsByType } = this._schema;
    const fields = fieldsByType[typeName];
    if (!fields) throw new Error(`the schema has no record type ${typeName}`);
    return fields;
  }
}
