// Sounds: the modules of content/sounds render them, here they become MP3 files that loop without a gap.

import path from 'node:path';
import { createMp3Encoder } from 'wasm-media-encoders';
import type { Sound } from '../../content/sounds/synth';
import { loadModules } from './modules';
import { CONTENT, writeRes } from './paths';
import { filesIn } from './trace';

const RATE = 44_100;
const PEAK = 0.9;
/** 0 (best) to 9. */
const QUALITY = 6;

export async function buildSounds(): Promise<void> {
  const modules = await loadModules(filesIn(path.join(CONTENT, 'sounds'), /\.ts$/));
  const encoder = await createMp3Encoder();
  for (const { default: sounds = [] } of modules.values()) {
    for (const { file, render, volume = 1 } of sounds as Sound[]) {
      const channels = render();
      const top = channels.reduce((max, side) => side.reduce((a, b) => Math.max(a, Math.abs(b)), max), 0);
      const even = channels.map((side) => side.map((value) => (value * PEAK * volume) / top));
      encoder.configure({ sampleRate: RATE, channels: channels.length as 1 | 2, vbrQuality: QUALITY });
      // The encoder gives views of its own memory.
      const data = Buffer.concat([Buffer.from(encoder.encode(even)), Buffer.from(encoder.finalize())]);
      writeRes(file, withLength(data, channels[0].length, channels.length));
    }
  }
}

const KBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const FRAME = 1152;
const DELAY = 576;

/** An encoder adds silence at both ends. A first frame without sound tells players how much, and they leave it out. */
function withLength(data: Buffer, samples: number, channels: number): Buffer {
  let frames = 0;
  for (let at = 0; at + 4 <= data.length; frames++) {
    const header = data.readUInt32BE(at);
    at += Math.floor((144_000 * KBITS[(header >>> 12) & 15]) / RATE) + ((header >>> 9) & 1);
  }
  const first = Buffer.alloc(208);
  data.copy(first, 0, 0, 4);
  first[2] = (5 << 4) | (first[2] & 0x0c);
  let at = 4 + (channels === 1 ? 17 : 32);
  at += first.write('Xing', at);
  at = first.writeUInt32BE(1, at);
  at = first.writeUInt32BE(frames, at);
  at += first.write('LAME3.100', at) + 12;
  first.writeUIntBE((DELAY << 12) | (frames * FRAME - DELAY - samples), at, 3);
  return Buffer.concat([first, data]);
}
