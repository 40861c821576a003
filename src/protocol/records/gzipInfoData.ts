import type { ByteReader, ByteWriter } from '../../base/bytes';
import { gunzipText, gzipText } from '../../base/gzipUtils';
import { reportError } from '../../base/report';

const MAX_BLOCK_BYTES = 4 * 1024 * 1024;

/** A JSON text that is sent as gzip data. It is compressed or decompressed when the other form is first needed. */
export class GZipInfoData {
  private _text: string | null = null;
  private _bytes: Uint8Array | null = null;

  setJsonStr(text: string): this {
    this._text = text;
    this._bytes = null;
    return this;
  }

  /** Sets the compressed text. "Ba" means byte array. */
  setBa(bytes: Uint8Array): this {
    this._bytes = bytes;
    this._text = null;
    return this;
  }

  getJsonStr(): string | null {
    if (this._text !== null) return this._text;
    if (this._bytes === null) {
      reportError('get json str fail! both ba&jsonStr are null!');
      return null;
    }
    // An empty block represents an empty text.
    this._text = this._bytes.length === 0 ? '' : gunzipText(this._bytes);
    return this._text;
  }

  /** Returns the compressed text. Reports an error if there is no text to compress. */
  getBa(): Uint8Array | null {
    if (this._bytes !== null) return this._bytes;
    if (this._text === null) {
      // The order of the names distinguishes this error from the one in `getJsonStr`.
      reportError('get json str fail! both jsonStr&ba are null!');
      return null;
    }
    this._bytes = this._text === '' ? new Uint8Array() : gzipText(this._text);
    return this._bytes;
  }

  readFromBytes(reader: ByteReader): void {
    const length = reader.readInt();
    if (length < 0 || length > MAX_BLOCK_BYTES) throw new Error('ba too long!');
    this.setBa(reader.readBytes(length).slice());
  }

  writeToBytes(writer: ByteWriter): void {
    // `getBa` has reported a missing text, which is sent as an empty one.
    const bytes = this.getBa() ?? new Uint8Array();
    if (bytes.length > MAX_BLOCK_BYTES) throw new Error('ba too long!');
    writer.writeInt(bytes.length).writeBytes(bytes);
  }
}
