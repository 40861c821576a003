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
      let peak = 0;
      for (const channel of channels) for (const value of channel) peak = Math.max(peak, Math.abs(value));
      const normalizedChannels = channels.map((channel) =>
        channel.map((value) => (value * MAX_AMPLITUDE * volume) / peak),
      );
      encoder.configure({
        sampleRate: SAMPLE_RATE,
        channels: channels.length as 1 | 2,
        vbrQuality: VBR_QUALITY,
      });
      // Copy the data, because the encoder reuses its buffers.
      const data = Buffer.concat([
        Buffer.from(encoder.encode(normalizedChannels)),
        Buffer.from(encoder.finalize()),
      ]);
      writeRes(file, addLengthHeader(data, channels[0].length, channels.length));
    }
  }
}

/** Bitrates by their index in a frame header. */
const BITRATES_KBPS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
/** 64 kbit/s, and the length of such a frame without padding. */
const INFO_FRAME_BITRATE_INDEX = 5;
const INFO_FRAME_BYTES = 208;
const SAMPLES_PER_FRAME = 1152;
/** Samples of silence that the encoder adds at the start. */
const ENCODER_DELAY = 576;

/**
 * Prepends a Xing/LAME info frame. It stores how many samples of silence the encoder has added at both ends, so that
 * players skip them.
 */
function addLengthHeader(data: Buffer, samples: number, channels: number): Buffer {
  const frames = countFrames(data);
  const infoFrame = Buffer.alloc(INFO_FRAME_BYTES);
  data.copy(infoFrame, 0, 0, 4); // The header of the first frame.
  // The third byte contains bitrate (4 bits), sample rate (2 bits) and padding. Only the sample rate is kept.
  infoFrame[2] = (INFO_FRAME_BITRATE_INDEX << 4) | (infoFrame[2] & 0b1100);
  // The info follows the header and the side information, whose length depends on the channels.
  let offset = 4 + (channels === 1 ? 17 : 32);
  offset += infoFrame.write('Xing', offset);
  offset = infoFrame.writeUInt32BE(1, offset); // Only the number of frames follows.
  offset = infoFrame.writeUInt32BE(frames, offset);
  offset += infoFrame.write('LAME3.100', offset);
  offset += 12; // Optional values, such as the volume.
  // Silence at the start and at the end, with 12 bits each.
  const endPadding = frames * SAMPLES_PER_FRAME - ENCODER_DELAY - samples;
  infoFrame.writeUIntBE((ENCODER_DELAY << 12) | endPadding, offset, 3);
  return Buffer.concat([infoFrame, data]);
}

/** Counts the frames of an MP3 file by jumping from header to header. */
function countFrames(data: Buffer): number {
  let frames = 0;
  for (let offset = 0; offset + 4 <= data.length; frames++) {
    const header = data.readUInt32BE(offset);
    const bitrate = 1000 * BITRATES_KBPS[(header >>> 12) & 0b1111];
    const paddingByte = (header >>> 9) & 1;
    offset += Math.floor((144 * bitrate) / SAMPLE_RATE) + paddingByte;
  }
  return frames;
}
