// Encodes and decodes message bodies by the field lists of the schema. The client and the server share this code.

import type { ByteReader, ByteWriter } from '../../base/bytes';
import { TypeCode } from '../fieldTypes';
import type { MessageEntry, Schema, SchemaField } from '../schema';
import { resolveClassPath } from './classPaths';

type Dict = Record<string, any>;

export class ProtoCfgParser {
  static readonly instance = new ProtoCfgParser();
  private _schema: Schema = { p: {}, t: {} };

  buildFromString(text: string): void {
    this._schema = JSON.parse(text);
  }

  getProtoInfo(id: string): MessageEntry | undefined {
    return Object.hasOwn(this._schema.p, id) ? this._schema.p[id] : undefined;
  }

  /** Encodes the body of a request. */
  write(id: string, writer: ByteWriter, values: Dict): void {
    for (const field of this.getProtoInfo(id)?.r ?? []) this.writeField(writer, field, values[field[0]]);
  }

  /** Decodes a reply or push. If `result` isn't 0, there are no other fields. */
  read(id: string, reader: ByteReader): Dict | undefined {
    const fields = this.getProtoInfo(id)?.w;
    if (!fields) return undefined;
    const record: Dict = {};
    for (const [i, field] of fields.entries()) {
      record[field[0]] = this.readField(reader, field);
      if (i === 0 && field[0] === 'result' && record.result !== 0) break;
    }
    return record;
  }

  /** Encodes a reply or push. */
  writeReply(id: string, writer: ByteWriter, values: Dict): void {
    for (const [i, field] of (this.getProtoInfo(id)?.w ?? []).entries()) {
      this.writeField(writer, field, values[field[0]]);
      if (i === 0 && field[0] === 'result' && values.result !== 0) return;
    }
  }

  readField(reader: ByteReader, field: SchemaField): any {
    return field[2] > 0 ? this.readFieldArray(reader, field, field[2]) : this.readOneField(reader, field);
  }

  writeField(writer: ByteWriter, field: SchemaField, value: any): void {
    if (field[2] > 0) this.writeFieldArray(writer, field, field[2], value);
    else this.writeOneField(writer, field, value);
  }

  readFieldArray(reader: ByteReader, field: SchemaField, depth: number): any[] {
    const count = reader.readInt();
    // Every element takes at least one byte, so a larger count means that the message is corrupt.
    if (count < 0 || count > reader.bytesAvailable) {
      throw new RangeError(
        `invalid length of list ${field[0]}: ${count} elements in ${reader.bytesAvailable} bytes`,
      );
    }
    const list: any[] = [];
    for (let i = 0; i < count; i++) {
      list.push(depth > 1 ? this.readFieldArray(reader, field, depth - 1) : this.readOneField(reader, field));
    }
    return list;
  }

  writeFieldArray(writer: ByteWriter, field: SchemaField, depth: number, list: any[]): void {
    writer.writeInt(list.length);
    for (const value of list) {
      if (depth > 1) this.writeFieldArray(writer, field, depth - 1, value);
      else this.writeOneField(writer, field, value);
    }
  }

  readOneField(reader: ByteReader, field: SchemaField): any {
    switch (field[1]) {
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
        return resolveClassPath(field[3]!)(reader);
      case TypeCode.TYPE:
        return this.readTypeDef(reader, field[3]!);
      default:
        throw new Error(`unknown type ${field[1]} of field ${field[0]}`);
    }
  }

  writeOneField(writer: ByteWriter, field: SchemaField, value: any): void {
    if (value === undefined || value === null) throw new Error(`no value for the field ${field[0]}`);
    switch (field[1]) {
      case TypeCode.BOOL:
        writer.writeBoolean(Boolean(value));
        break;
      case TypeCode.BYTE:
        writer.writeByte(value);
        break;
      case TypeCode.SHORT:
        writer.writeShort(value);
        break;
      case TypeCode.INT:
        writer.writeInt(value);
        break;
      case TypeCode.DOUBLE:
      case TypeCode.NUMBER:
        writer.writeDouble(value);
        break;
      case TypeCode.FLOAT:
        writer.writeFloat(value);
        break;
      case TypeCode.TEXT:
        writer.writeUTF(String(value));
        break;
      case TypeCode.CLASS:
        value.writeToBytes(writer);
        break;
      case TypeCode.TYPE:
        this.writeTypeDef(writer, field[3]!, value);
        break;
      default:
        throw new Error(`unknown type ${field[1]} of field ${field[0]}`);
    }
  }

  readTypeDef(reader: ByteReader, name: string): Dict {
    const record: Dict = {};
    for (const field of this.fieldsOfType(name)) record[field[0]] = this.readField(reader, field);
    return record;
  }

  writeTypeDef(writer: ByteWriter, name: string, record: Dict): void {
    for (const field of this.fieldsOfType(name)) this.writeField(writer, field, record[field[0]]);
  }

  private fieldsOfType(name: string): SchemaField[] {
    const fields = this._schema.t[name];
    if (!fields) throw new Error(`the schema has no record type ${name}`);
    return fields;
  }
}
