// Reads and writes the binary data of messages and bundles, big-endian. Texts are UTF-8 with a 16-bit length.

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Writes binary data. The buffer grows as required. */
export class ByteWriter {
  private _bytes: Uint8Array;
  private _view: DataView;
  private _length = 0;
  /** Position of the next value, set by `reserve`. */
  private _writePosition = 0;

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
    this.reserve(1).setInt8(this._writePosition, value);
    return this;
  }

  writeShort(value: number): this {
    this.reserve(2).setInt16(this._writePosition, value);
    return this;
  }

  writeInt(value: number): this {
    this.reserve(4).setInt32(this._writePosition, value);
    return this;
  }

  writeFloat(value: number): this {
    this.reserve(4).setFloat32(this._writePosition, value);
    return this;
  }

  writeDouble(value: number): this {
    this.reserve(8).setFloat64(this._writePosition, value);
    return this;
  }

  writeUTF(text: string): this {
    const bytes = encoder.encode(text);
    if (bytes.length > 65535) throw new RangeError(`text too long: ${bytes.length} bytes, maximum 65535`);
    this.reserve(2).setUint16(this._writePosition, bytes.length);
    return this.writeBytes(bytes);
  }

  writeBytes(bytes: Uint8Array): this {
    this.reserve(bytes.length);
    this._bytes.set(bytes, this._writePosition);
    return this;
  }

  /** Returns a copy of the written bytes. */
  toBytes(): Uint8Array {
    return this._bytes.slice(0, this._length);
  }

  private reserve(count: number): DataView {
    this._writePosition = this._length;
    this._length += count;
    if (this._length > this._bytes.length) {
      const newBytes = new Uint8Array(Math.max(this._length, this._bytes.length * 2));
      newBytes.set(this._bytes);
      this._bytes = newBytes;
      this._view = new DataView(newBytes.buffer);
    }
    return this._view;
  }
}

/** Reads binary data. Throws a RangeError when reading past the end. */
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
    const start = this.bytes.byteOffset + this.skip(count);
    // Shares the memory of `bytes`. Never a Buffer of Node.js, because callers rely on `slice` to copy.
    return new Uint8Array(this.bytes.buffer, start, count);
  }

  private skip(count: number): number {
    const start = this.position;
    if (count < 0 || start + count > this.bytes.length) {
      throw new RangeError(`can't read ${count} bytes at ${start}, only ${this.bytes.length - start} left`);
    }
    this.position = start + count;
    return start;
  }
}
