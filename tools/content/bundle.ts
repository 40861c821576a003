// Bundles small files, so that the game starts with few requests.

import path from 'node:path';
import { ByteWriter } from '../../src/base/bytes';
import { ObjectUtils } from '../../src/base/objectUtils';
import type { PackageData } from '../../src/engine/ui/format';
import { ROOT_DIR, writeOutput, writeRes } from './paths';

const encoder = new TextEncoder();

/** Format, gzipped: number of packages, then name, byte length and JSON of each. */
export function writePackages(file: string, packages: PackageData[]): void {
  const bytes = new ByteWriter(1 << 16).writeShort(packages.length);
  for (const pkg of packages) {
    const data = encoder.encode(JSON.stringify(pkg));
    bytes.writeUTF(pkg.name).writeInt(data.length).writeBytes(data);
  }
  writeOutput(path.join(ROOT_DIR, file), ObjectUtils.gzip(bytes.toBytes()));
}

export function writeGzipJson(file: string, value: unknown): void {
  writeRes(file, ObjectUtils.gzip(JSON.stringify(value)));
}
