import type { ByteReader, ByteWriter } from '../../base/bytes';
import { TypeCode } from '../fieldTypes';
import type { MessageEntry, Schema, SchemaField } from '../schema';
import { resolveClassPath } from './classPaths';

type Dict = Record<string, unknown>;
/** Indices of a `SchemaField`. */
const FieldIndex = { name: 0, typeCode: 1, depth: 2, ref: 3 } as const;

/** Encodes and decodes message bodies by the field lists of the schema. The client and the server share this code. */
export class ProtoCfgParser {
  static readonly instance = new ProtoCfgParser();
  /** `p`: messages by ID, `t`: record types by name. */
  private _schema: Schema = { p: {}, t: {} };

  buildFromString(text: string): void {
    this._schema = JSON.parse(text);
  }

  getProtoInfo(id: string): MessageEntry | undefined {
    return Object.hasOwn(this._schema.p, id) ? this._schema.p[id] : undefined;
  }

  /** Encodes the body of a request. */
  write(id: string, writer: ByteWriter, values: object): void {
    // `r` lists the fields of the request.
    for (const field of this.getProtoInfo(id)?.r ?? [])
      this.writeField(writer, field, (values as Dict)[field[FieldIndex.name]]);
  }

  /** Decodes a reply or push. If `result` isn't 0, there are no other fields. */
  read(id: string, reader: ByteReader): Dict | undefined {
    // `w` lists the fields of the reply, which the server writes.
    const fields = this.getProtoInfo(id)?.w;
    if (!fields) return undefined;
    const record: Dict = {};
    for (const [i, field] of fields.entries()) {
      record[field[FieldIndex.name]] = this.readField(reader, field);
      if (i === 0 && field[FieldIndex.name] === 'result' && record.result !== 0) break;
    }
    return record;
  }

  /** Encodes a reply or push. */
  writeReply(id: string, writer: ByteWriter, values: object): void {
    // `w` lists the fields of the reply.
    for (const [i, field] of (this.getProtoInfo(id)?.w ?? []).entries()) {
      this.writeField(writer, field, (values as Dict)[field[FieldIndex.name]]);
      if (i === 0 && field[FieldIndex.name] === 'result' && (values as Dict).result !== 0) return;
    }
  }

  readField(reader: ByteReader, field: SchemaField): unknown {
    return field[FieldIndex.depth] > 0
      ? this.readFieldArray(reader, field, field[FieldIndex.depth])
      : this.readOneField(reader, field);
  }

  writeField(writer: ByteWriter, field: SchemaField, value: unknown): void {
    if (field[FieldIndex.depth] > 0)
      this.writeFieldArray(writer, field, field[FieldIndex.depth], value as unknown[]);
    else this.writeOneField(writer, field, value);
  }

  readFieldArray(reader: ByteReader, field: SchemaField, depth: number): unknown[] {
    const count = reader.readInt();
    // Every element takes at least one byte, so a larger count means that the message is corrupt.
    if (count < 0 || count > reader.bytesAvailable) {
      throw new RangeError(
        `invalid length of list ${field[FieldIndex.name]}: ${count} elements in ${reader.bytesAvailable} bytes`,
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

  readOneField(reader: ByteReader, field: SchemaField): unknown {
    switch (field[FieldIndex.typeCode]) {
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
        return resolveClassPath(field[FieldIndex.ref]!)(reader);
      case TypeCode.RECORD:
        return this.readTypeDef(reader, field[FieldIndex.ref]!);
      default:
        throw new Error(`unknown type ${field[FieldIndex.typeCode]} of field ${field[FieldIndex.name]}`);
    }
  }

  writeOneField(writer: ByteWriter, field: SchemaField, value: unknown): void {
    if (value === undefined || value === null)
      throw new Error(`no value for the field ${field[FieldIndex.name]}`);
    switch (field[FieldIndex.typeCode]) {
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
        this.writeTypeDef(writer, field[FieldIndex.ref]!, value as Dict);
        break;
      default:
        throw new Error(`unknown type ${field[FieldIndex.typeCode]} of field ${field[FieldIndex.name]}`);
    }
  }

  readTypeDef(reader: ByteReader, name: string): Dict {
    const record: Dict = {};
    for (const field of this.fieldsOfType(name))
      record[field[FieldIndex.name]] = this.readField(reader, field);
    return record;
  }

  writeTypeDef(writer: ByteWriter, name: string, record: Dict): void {
    for (const field of this.fieldsOfType(name))
      this.writeField(writer, field, record[field[FieldIndex.name]]);
  }

  private fieldsOfType(name: string): SchemaField[] {
    const { t: fieldsByType } = this._schema;
    const fields = fieldsByType[name];
    if (!fields) throw new Error(`the schema has no record type ${name}`);
    return fields;
  }
}
