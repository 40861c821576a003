// Bytes of messages and bundles, big-endian. Texts carry a 16-bit length and are UTF-8.

const encoder = new TextEncoder();
const decoder = new TextDecoder();

export class ByteWriter {
  private _bytes: Uint8Array;
  private _view: DataView;
  private _length = 0;
  /** Where the value is written for which `reserve` has just made room. */
  private _at = 0;

  constructor(capacity = 64) {
    this._bytes = new Uint8Array(capacity);
    this._view = new DataView(this._bytes.buffer);
  }

  get length(): number {
    return this._length;
  }

  writeBoolean(value: boolean): this {
    return this.writeByte(value ? 1 : 0);
  }

  writeByte(value: number): this {
    this.reserve(1).setInt8(this._at, value);
    return this;
  }

  writeShort(value: number): this {
    this.reserve(2).setInt16(this._at, value);
    return this;
  }

  writeInt(value: number): this {
    this.reserve(4).setInt32(this._at, value);
    return this;
  }

  writeFloat(value: number): this {
    this.reserve(4).setFloat32(this._at, value);
    return this;
  }

  writeDouble(value: number): this {
    this.reserve(8).setFloat64(this._at, value);
    return this;
  }

  writeUTF(text: string): this {
    const bytes = encoder.encode(text);
    if (bytes.length > 65535) throw new RangeError(`text of ${bytes.length} bytes, at most 65535 fit`);
    this.reserve(2).setUint16(this._at, bytes.length);
    return this.writeBytes(bytes);
  }

  writeBytes(bytes: Uint8Array): this {
    this.reserve(bytes.length);
    this._bytes.set(bytes, this._at);
    return this;
  }

  /** A copy of what has been written. */
  toBytes(): Uint8Array {
    return this._bytes.slice(0, this._length);
  }

  private reserve(count: number): DataView {
    this._at = this._length;
    this._length += count;
    if (this._length > this._bytes.length) {
      const grown = new Uint8Array(Math.max(this._length, this._bytes.length * 2));
      grown.set(this._bytes);
      this._bytes = grown;
      this._view = new DataView(grown.buffer);
    }
    return this._view;
  }
}

/** Reading past the end throws a RangeError. */
export class ByteReader {
  position = 0;
  private readonly _view: DataView;

  constructor(readonly bytes: Uint8Array) {
    this._view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  }

  get length(): number {
    return this.bytes.length;
  }

  get bytesAvailable(): number {
    return this.bytes.length - this.position;
  }

  readBoolean(): boolean {
    return this.readByte() !== 0;
  }

  readByte(): number {
    return this._view.getInt8(this.skip(1));
  }

  readShort(): number {
    return this._view.getInt16(this.skip(2));
  }

  readInt(): number {
    return this._view.getInt32(this.skip(4));
  }

  readFloat(): number {
    return this._view.getFloat32(this.skip(4));
  }

  readDouble(): number {
    return this._view.getFloat64(this.skip(8));
  }

  readUTF(): string {
    return decoder.decode(this.readBytes(this._view.getUint16(this.skip(2))));
  }

  readBytes(count: number): Uint8Array {
    const at = this.bytes.byteOffset + this.skip(count);
    // Plain bytes, also out of a Buffer: its own `slice` would not copy.
    return new Uint8Array(this.bytes.buffer, at, count);
  }

  private skip(count: number): number {
    const at = this.position;
    if (count < 0 || at + count > this.bytes.length) {
      throw new RangeError(`${count} bytes asked at ${at}, ${this.bytes.length - at} left`);
    }
    this.position = at + count;
    return at;
  }
}
