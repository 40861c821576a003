// Synthesizer: instruments, noises, and a mixer.

import { createSeededRandom } from '../art/svg';

export const SAMPLE_RATE = 44_100;
export type Samples = Float32Array<ArrayBuffer>;

export interface Sound {
  /** Path below `res/`. */
  file: string;
  /** Fraction of the full volume, 1 by default. */
  volume?: number;
  /** Returns the left and right channel, or a single one. */
  render(): Samples[];
}

/** 5 ms. */
const FADE_OUT_SAMPLES = SAMPLE_RATE / 200;

/**
 * Creates samples. `waveform` returns the amplitude from -1 to 1 at a time in seconds. It is called once per sample, in
 * order, so that it can keep state. The end fades out to avoid a click.
 */
function createSamples(seconds: number, waveform: (t: number) => number): Samples {
  const samples = new Float32Array(Math.round(seconds * SAMPLE_RATE));
  for (let i = 0; i < samples.length; i++)
    samples[i] = waveform(i / SAMPLE_RATE) * Math.min(1, (samples.length - i) / FADE_OUT_SAMPLES);
  return samples;
}

const { sin, exp, min, max, PI } = Math;

interface SweepOptions {
  seconds: number;
  /** Pitches in Hz at the start and the end. */
  from: number;
  to: number;
  /** Time in seconds in which the volume falls to a third. */
  decay: number;
  /** Time in seconds in which the volume rises before that, 2 ms by default. */
  attack?: number;
}

/** Returns the volume at a time in seconds. */
const createEnvelope =
  ({ decay, attack = 0.002 }: SweepOptions) =>
  (t: number): number =>
    min(1, t / attack) * exp(-max(0, t - attack) / decay);

/** Tone that slides from one pitch to another. The change is exponential, which sounds even. */
export function pitchSweep(options: SweepOptions): Samples {
  const { seconds, from, to } = options;
  const volumeAt = createEnvelope(options);
  let phase = 0;
  return createSamples(seconds, (t) => {
    phase += (from * (to / from) ** (t / seconds)) / SAMPLE_RATE;
    return sin(2 * PI * phase) * volumeAt(t);
  });
}

/**
 * Noise that slides from one pitch to another: random values through a state-variable filter, of which the band-pass
 * output is used. `resonance` ranges from 0 (broad noise) to 1 (whistle).
 */
export function filteredNoise({ resonance, ...options }: SweepOptions & { resonance: number }): Samples {
  const { seconds, from, to } = options;
  const volumeAt = createEnvelope(options);
  // A seed makes each build create the same noise.
  const random = createSeededRandom(Math.round(from + to));
  let lowPass = 0;
  let bandPass = 0;
  return createSamples(seconds, (t) => {
    const pitch = from * (to / from) ** (t / seconds);
    const coefficient = 2 * sin((PI * pitch) / SAMPLE_RATE);
    lowPass += coefficient * bandPass;
    // 1.02 keeps some damping at full resonance, because the filter would oscillate without it.
    const damping = (1.02 - resonance) * 2;
    bandPass += coefficient * (random() * 2 - 1 - lowPass - damping * bandPass);
    // Narrow noise has less energy, so it is amplified.
    return bandPass * volumeAt(t) * (0.4 + resonance);
  });
}

/** Adds sounds to each other. Each part has a volume factor, and a start time in seconds. */
export const mix = (...parts: [samples: Samples, gain?: number, startSeconds?: number][]): Samples => {
  const length = max(
    ...parts.map(([samples, , startSeconds = 0]) => samples.length + Math.round(startSeconds * SAMPLE_RATE)),
  );
  const sum = new Float32Array(length);
  for (const [samples, gain = 1, startSeconds = 0] of parts) {
    const start = Math.round(startSeconds * SAMPLE_RATE);
    for (let i = 0; i < samples.length; i++) sum[start + i] += samples[i] * gain;
  }
  return sum;
};

// ---- instruments

type Instrument = (pitch: number, seconds: number) => Samples;

/**
 * Creates an instrument whose notes decay. `partials` are the relative volumes of the fundamental and its overtones.
 * Higher ones decay faster. `overtoneSpacing` is their distance in multiples of the pitch: 1 sounds like a string, other values
 * like metal.
 */
const pluckedInstrument =
  (partials: number[], decay: number, overtoneSpacing = 1): Instrument =>
  (pitch) =>
    createSamples(decay * 5, (t) => {
      let sum = 0;
      partials.forEach((gain, index) => {
        sum +=
          gain *
          sin(2 * PI * pitch * (1 + index * overtoneSpacing) * t) *
          exp((-t * (1 + index * 0.7)) / decay);
      });
      return sum * min(1, t / 0.003);
    });
export const harp = pluckedInstrument([0.6, 0.3, 0.16, 0.1, 0.05, 0.04], 0.42);
export const bass = pluckedInstrument([0.8, 0.34, 0.12], 0.34);
export const bells = pluckedInstrument([0.5, 0.16, 0.1, 0.05], 0.5, 1.76);

/** 5.2 Hz, as an angular frequency. */
const VIBRATO_RATE = 2 * PI * 5.2;
/** Time in which held notes fade out after their end. */
const RELEASE_SECONDS = 0.08;

/** Creates an instrument that holds its notes. `vibrato` is the vibrato depth, as a fraction of the pitch. */
const sustainedInstrument =
  (partials: number[], attack: number, vibrato: number): Instrument =>
  (pitch, seconds) =>
    createSamples(seconds + RELEASE_SECONDS, (t) => {
      const volume = min(1, t / attack) * min(1, max(0, seconds + RELEASE_SECONDS - t) / RELEASE_SECONDS);
      const phase = pitch * (t + (vibrato * min(1, t * 2) * sin(VIBRATO_RATE * t)) / VIBRATO_RATE);
      let sum = 0;
      partials.forEach((gain, index) => {
        sum += gain * sin(2 * PI * (index + 1) * phase);
      });
      return sum * volume;
    });
export const flute = sustainedInstrument([0.5, 0.12, 0.05], 0.05, 0.008);
export const horn = sustainedInstrument([0.4, 0.28, 0.2, 0.12, 0.07], 0.03, 0.005);
export const choir = sustainedInstrument([0.3, 0.1, 0.06], 0.25, 0.007);

export const drum: Instrument = () =>
  mix(
    [pitchSweep({ seconds: 0.3, from: 130, to: 46, decay: 0.11 })],
    [filteredNoise({ seconds: 0.03, from: 900, to: 500, resonance: 0.2, decay: 0.01 }), 0.4],
  );
export const snare: Instrument = () =>
  mix(
    [filteredNoise({ seconds: 0.2, from: 2600, to: 1900, resonance: 0.3, decay: 0.06 }), 0.8],
    [pitchSweep({ seconds: 0.1, from: 240, to: 170, decay: 0.04 }), 0.5],
  );
export const shaker: Instrument = () =>
  filteredNoise({ seconds: 0.07, from: 5200, to: 6400, resonance: 0.6, decay: 0.02, attack: 0.012 });

/** Semitones above C. */
const SEMITONES: Record<string, number> = { c: 0, d: 2, e: 4, f: 5, g: 7, a: 9, b: 11 };
/** Semitones that an accidental adds. */
const ACCIDENTALS: Record<string, number> = { '': 0, '#': 1, b: -1 };

/** Returns the frequency of a note in Hz: 440 for "a4". Accidentals are written as in "f#3" and "bb2". */
export function pitchOf(name: string): number {
  const [, letter, accidental, octave] = /^([a-g])([#b]?)(\d)$/.exec(name)!;
  const semitones = SEMITONES[letter] + ACCIDENTALS[accidental] + (Number(octave) - 4) * 12;
  return 440 * 2 ** ((semitones - SEMITONES.a) / 12);
}

// ---- mixer

/**
 * Mixes notes and noises on two channels. Whatever continues beyond the end wraps around to the start, as in a loop.
 */
export class Mixer {
  private readonly _channels: Samples[];
  /** Rendered notes by instrument, pitch and length, because music repeats them. */
  private readonly _notes = new Map<string, Samples>();

  constructor(
    seconds: number,
    private readonly _beatSeconds: number,
  ) {
    this._channels = [0, 1].map(() => new Float32Array(Math.round(seconds * SAMPLE_RATE)));
  }

  /** Adds a sound. `pan` ranges from -1 (left) to 1 (right). */
  add(samples: Samples, startSeconds: number, gain: number, pan = 0): void {
    const start = Math.round(startSeconds * SAMPLE_RATE);
    this._channels.forEach((channel, channelIndex) => {
      const volume = gain * (channelIndex ? 1 + pan : 1 - pan);
      for (let i = 0; i < samples.length; i++) channel[(start + i) % channel.length] += samples[i] * volume;
    });
  }

  /**
   * Plays notes with their length in beats: "g4 1, a4 .5, - 1". "-" is a rest, "g3+b3 2" a chord, and "x" a beat of
   * a drum.
   */
  play(instrument: Instrument, notes: string, { gain = 0.3, pan = 0, startBeat = 0 } = {}): void {
    let startSeconds = startBeat * this._beatSeconds;
    for (const noteText of notes.split(',')) {
      const [names, beats = '1'] = noteText.trim().split(/\s+/);
      const seconds = Number(beats) * this._beatSeconds;
      if (names !== '-')
        for (const name of names.split('+'))
          this.add(this.renderNote(instrument, name, seconds), startSeconds, gain, pan);
      startSeconds += seconds;
    }
  }

  private renderNote(instrument: Instrument, name: string, seconds: number): Samples {
    const key = `${instruments.indexOf(instrument)} ${name} ${seconds}`;
    const renderedNote = this._notes.get(key);
    if (renderedNote) return renderedNote;
    // Drums have no pitch.
    const note = instrument(name === 'x' ? 0 : pitchOf(name), seconds * GATE_RATIO);
    this._notes.set(key, note);
    return note;
  }

  /** Returns both channels with reverb. */
  renderWithReverb(reverb = 0.25): Samples[] {
    return this._channels.map((channel, channelIndex) => addReverb(channel, reverb, channelIndex * 23));
  }
}
/** Fraction of its length for which a note sounds, so that repeated notes are separate. */
const GATE_RATIO = 0.94;
const instruments: Instrument[] = [harp, bass, bells, flute, horn, choir, drum, snare, shaker];

/** Delays of the echoes, about 30 ms. They differ, so that the echoes don't coincide. */
const DELAY_SAMPLES = [1557, 1617, 1491, 1422, 1277, 1356];

/**
 * Adds reverb: several delay lines, each of which feeds its low-pass filtered output back into itself. The samples are
 * processed twice, so that the reverb at the end of a loop continues at its start. `extraDelay` differs between the
 * channels, which sounds wider.
 */
function addReverb(input: Samples, level: number, extraDelay: number): Samples {
  const reverb = new Float32Array(input.length);
  for (const length of DELAY_SAMPLES) {
    const delayLine = new Float32Array(length + extraDelay);
    let filtered = 0;
    for (let i = 0; i < input.length * 2; i++) {
      const delayIndex = i % delayLine.length;
      const delayed = delayLine[delayIndex];
      filtered = delayed * 0.7 + filtered * 0.3;
      delayLine[delayIndex] = input[i % input.length] + filtered * 0.8;
      if (i >= input.length) reverb[i - input.length] += delayed;
    }
  }
  return input.map((value, i) => value + (reverb[i] * level) / DELAY_SAMPLES.length);
}
