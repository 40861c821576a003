// Encodes the sounds of content/sounds as MP3 files that loop without a gap.

import path from 'node:path';
import { createMp3Encoder } from 'wasm-media-encoders';
import type { Sound } from '../../content/sounds/synth';
import { loadModules } from './modules';
import { CONTENT_DIR, writeRes } from './paths';
import { listInputFiles } from './stepFiles';

const SAMPLE_RATE = 44_100;
/** Amplitude of the loudest sample in sounds of full volume. The rest prevents clipping. */
const MAX_AMPLITUDE = 0.9;
/** VBR quality, from 0 (best) to 9. */
const VBR_QUALITY = 6;

/** Build step: renders all sounds, and encodes them. */
export async function buildSounds(): Promise<void> {
  const modules = await loadModules<{ default?: Sound[] }>(
    listInputFiles(path.join(CONTENT_DIR, 'sounds'), /\.ts$/),
  );
  const encoder = await createMp3Encoder();
  for (const { default: sounds = [] } of modules.values()) {
    for (const { file, render, volume = 1 } of sounds) {
      const channels = render();
      // Largest amplitude in all channels.
      const peak = channels.reduce(
        (max, channel) => channel.reduce((channelMax, value) => Math.max(channelMax, Math.abs(value)), max),
        0,
      );
      const normalized = channels.map((channel) =>
        channel.map((value) => (value * MAX_AMPLITUDE * volume) / peak),
      );
      encoder.configure({
        sampleRate: SAMPLE_RATE,
        channels: channels.length as 1 | 2,
        vbrQuality: VBR_QUALITY,
      });
      // Copy the data, because the encoder reuses its buffers.
      const data = Buffer.concat([Buffer.from(encoder.encode(normalized)), Buffer.from(encoder.finalize())]);
      writeRes(file, addLengthHeader(data, channels[0].length, channels.length));
    }
  }
}

/** Bitrates by their index in a frame header. */
const BITRATES_KBPS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const SAMPLES_PER_FRAME = 1152;
/** Samples of silence that the encoder adds at the start. */
const ENCODER_DELAY = 576;

/**
 * Prepends a Xing/LAME info frame. It stores how many samples of silence the encoder has added at both ends, so that
 * players skip them.
 */
function addLengthHeader(data: Buffer, samples: number, channels: number): Buffer {
  // Count the frames by jumping from header to header. A frame has 144 × bitrate / sample rate bytes.
  let frames = 0;
  for (let offset = 0; offset + 4 <= data.length; frames++) {
    const header = data.readUInt32BE(offset);
    // Bits 12 to 15 contain the index of the bitrate, and bit 9 is set if the frame has a padding byte.
    offset +=
      Math.floor((144_000 * BITRATES_KBPS[(header >>> 12) & 15]) / SAMPLE_RATE) + ((header >>> 9) & 1);
  }
  const infoFrame = Buffer.alloc(208);
  data.copy(infoFrame, 0, 0, 4); // The header of the first frame.
  // Index 5 is 64 kbit/s, for which a frame has 208 bytes.
  infoFrame[2] = (5 << 4) | (infoFrame[2] & 0x0c);
  // The info follows the header and the side information, whose length depends on the channels.
  let offset = 4 + (channels === 1 ? 17 : 32);
  offset += infoFrame.write('Xing', offset);
  offset = infoFrame.writeUInt32BE(1, offset); // Only the number of frames follows.
  offset = infoFrame.writeUInt32BE(frames, offset);
  offset += infoFrame.write('LAME3.100', offset) + 12;
  infoFrame.writeUIntBE(
    (ENCODER_DELAY << 12) | (frames * SAMPLES_PER_FRAME - ENCODER_DELAY - samples),
    offset,
    3,
  );
  return Buffer.concat([infoFrame, data]);
}
