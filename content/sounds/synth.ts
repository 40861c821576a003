// Sounds from numbers: instruments, noises, and the tape that they are laid on.

import { randomFrom } from '../art/svg';

export const SAMPLE_RATE = 44_100;
export type Samples = Float32Array<ArrayBuffer>;

export interface Sound {
  /** Below `res/`. */
  file: string;
  /** Share of the full loudness, 1 by default. */
  volume?: number;
  /** Left and right, or one channel. */
  render(): Samples[];
}

const END = SAMPLE_RATE / 200;

/** `shape` gives the loudness from -1 to 1 at a time in seconds. The last moment fades, or it would crack. */
export function draw(seconds: number, shape: (t: number) => number): Samples {
  const samples = new Float32Array(Math.round(seconds * SAMPLE_RATE));
  for (let i = 0; i < samples.length; i++)
    samples[i] = shape(i / SAMPLE_RATE) * Math.min(1, (samples.length - i) / END);
  return samples;
}

const { sin, exp, min, max, PI } = Math;

/** A tone whose pitch moves evenly on the ear's scale. */
export function pitchSweep(seconds: number, from: number, to: number, loud: (t: number) => number): Samples {
  let phase = 0;
  return draw(seconds, (t) => {
    phase += (from * (to / from) ** (t / seconds)) / SAMPLE_RATE;
    return sin(2 * PI * phase) * loud(t);
  });
}

/** Wind between two pitches; `focus` from 0 (broad) to 1 (a whistle). */
export function filteredNoise(
  seconds: number,
  from: number,
  to: number,
  focus: number,
  loud: (t: number) => number,
): Samples {
  const random = randomFrom(Math.round(from + to));
  let low = 0;
  let band = 0;
  return draw(seconds, (t) => {
    const pitch = from * (to / from) ** (t / seconds);
    const turn = 2 * sin((PI * pitch) / SAMPLE_RATE);
    low += turn * band;
    band += turn * (random() * 2 - 1 - low - (1.02 - focus) * 2 * band);
    return band * loud(t) * (0.4 + focus);
  });
}

/** Loudness of a sound that comes up within `attack` seconds and then fades; `decay` is the time to a third. */
export const envelope =
  (decay: number, attack = 0.002) =>
  (t: number): number =>
    min(1, t / attack) * exp(-max(0, t - attack) / decay);

export const mix = (...parts: [samples: Samples, gain?: number, at?: number][]): Samples => {
  const length = max(...parts.map(([samples, , at = 0]) => samples.length + Math.round(at * SAMPLE_RATE)));
  const sum = new Float32Array(length);
  for (const [samples, gain = 1, at = 0] of parts) {
    const start = Math.round(at * SAMPLE_RATE);
    for (let i = 0; i < samples.length; i++) sum[start + i] += samples[i] * gain;
  }
  return sum;
};

// ---- instruments

type Instrument = (pitch: number, seconds: number) => Samples;

/** An instrument whose notes fade by themselves. `overtones` are their strengths; higher ones fade sooner. */
const pluckedInstrument =
  (overtones: number[], decay: number, spread = 1): Instrument =>
  (pitch) =>
    draw(decay * 5, (t) => {
      let sum = 0;
      overtones.forEach((gain, k) => {
        sum += gain * sin(2 * PI * pitch * (1 + k * spread) * t) * exp((-t * (1 + k * 0.7)) / decay);
      });
      return sum * min(1, t / 0.003);
    });
export const harp = pluckedInstrument([0.6, 0.3, 0.16, 0.1, 0.05, 0.04], 0.42);
export const bass = pluckedInstrument([0.8, 0.34, 0.12], 0.34);
export const bells = pluckedInstrument([0.5, 0.16, 0.1, 0.05], 0.5, 1.76);

const VIBRATO_RATE = 2 * PI * 5.2;

/** An instrument that is heard as long as the note lasts. `tremble` is how far the pitch swings, as a share of it. */
const sustainedInstrument =
  (overtones: number[], attack: number, tremble: number): Instrument =>
  (pitch, seconds) =>
    draw(seconds + 0.08, (t) => {
      const loud = min(1, t / attack) * min(1, max(0, seconds + 0.08 - t) / 0.08);
      const wave = pitch * (t + (tremble * min(1, t * 2) * sin(VIBRATO_RATE * t)) / VIBRATO_RATE);
      let sum = 0;
      overtones.forEach((gain, k) => {
        sum += gain * sin(2 * PI * (k + 1) * wave);
      });
      return sum * loud;
    });
export const flute = sustainedInstrument([0.5, 0.12, 0.05], 0.05, 0.008);
export const horn = sustainedInstrument([0.4, 0.28, 0.2, 0.12, 0.07], 0.03, 0.005);
export const choir = sustainedInstrument([0.3, 0.1, 0.06], 0.25, 0.007);

export const drum: Instrument = () =>
  mix([pitchSweep(0.3, 130, 46, envelope(0.11))], [filteredNoise(0.03, 900, 500, 0.2, envelope(0.01)), 0.4]);
export const snare: Instrument = () =>
  mix(
    [filteredNoise(0.2, 2600, 1900, 0.3, envelope(0.06)), 0.8],
    [pitchSweep(0.1, 240, 170, envelope(0.04)), 0.5],
  );
export const shaker: Instrument = () => filteredNoise(0.07, 5200, 6400, 0.6, envelope(0.02, 0.012));

const SEMITONES: Record<string, number> = { c: 0, d: 2, e: 4, f: 5, g: 7, a: 9, b: 11 };

/** "a4" is 440; "f#3", "bb2" */
export function pitchOf(name: string): number {
  const [, tone, change, octave] = /^([a-g])([#b]?)(\d)$/.exec(name)!;
  const half = SEMITONES[tone] + (change === '#' ? 1 : change === 'b' ? -1 : 0) + (Number(octave) - 4) * 12;
  return 440 * 2 ** ((half - 9) / 12);
}

// ---- tape

/** Notes and noises on two channels. What goes on beyond the end of the tape is heard at its start, as in a loop. */
export class Mixer {
  private readonly _sides: Samples[];
  private readonly _notes = new Map<string, Samples>();

  constructor(
    seconds: number,
    private readonly _beat: number,
  ) {
    this._sides = [0, 1].map(() => new Float32Array(Math.round(seconds * SAMPLE_RATE)));
  }

  add(samples: Samples, at: number, gain: number, pan = 0): void {
    const start = Math.round(at * SAMPLE_RATE);
    this._sides.forEach((side, right) => {
      const loud = gain * (right ? 1 + pan : 1 - pan);
      for (let i = 0; i < samples.length; i++) side[(start + i) % side.length] += samples[i] * loud;
    });
  }

  /** "g4 1, a4 .5, - 1": notes with their beats, "-" for a rest, "g3+b3 2" for several at once. */
  play(instrument: Instrument, line: string, { gain = 0.3, pan = 0, from = 0 } = {}): void {
    let at = from * this._beat;
    for (const part of line.split(',')) {
      const [names, beats = '1'] = part.trim().split(/\s+/);
      const seconds = Number(beats) * this._beat;
      for (const name of names === '-' ? [] : names.split('+')) {
        const key = `${instruments.indexOf(instrument)} ${name} ${beats}`;
        if (!this._notes.has(key))
          this._notes.set(key, instrument(name === 'x' ? 0 : pitchOf(name), seconds * 0.94));
        this.add(this._notes.get(key)!, at, gain, pan);
      }
      at += seconds;
    }
  }

  /** Gives both channels, with the echo of a room. */
  finish(room = 0.25): Samples[] {
    return this._sides.map((side, right) => echo(side, room, right * 23));
  }
}
const instruments: Instrument[] = [harp, bass, bells, flute, horn, choir, drum, snare, shaker];

const ECHOES = [1557, 1617, 1491, 1422, 1277, 1356];

/** The echo of a room. It goes through the tape twice, so that the end of a loop still sounds at its start. */
function echo(dry: Samples, amount: number, spread: number): Samples {
  const wet = new Float32Array(dry.length);
  for (const length of ECHOES) {
    const line = new Float32Array(length + spread);
    let soft = 0;
    for (let i = 0; i < dry.length * 2; i++) {
      const at = i % line.length;
      const heard = line[at];
      soft = heard * 0.7 + soft * 0.3;
      line[at] = dry[i % dry.length] + soft * 0.8;
      if (i >= dry.length) wet[i - dry.length] += heard;
    }
  }
  return dry.map((value, i) => value + (wet[i] * amount) / ECHOES.length);
}
