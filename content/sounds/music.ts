// Background music: a calm track for the lobby, and a fast one for battles. Both are loops. `Mixer.play` describes the
// format of the notes.

import { bass, bells, choir, drum, flute, harp, horn, Mixer, type Sound, shaker, snare } from './synth';

const repeat = (line: string, times: number): string => Array(times).fill(line).join(', ');

/** Arpeggio: plays the [lowest, middle, highest] notes of each chord as eight quick notes per bar. */
const arpeggio = (chords: string[]): string =>
  chords
    .map((chord) => {
      const [low, middle, high] = chord.split('+');
      return [low, middle, high, middle, high, middle, high, middle].map((note) => `${note} .5`).join(', ');
    })
    .join(', ');

/** Chords of the first two parts of the lobby music, one per bar. The third part is in a minor key. */
const MAJOR_CHORDS = [
  'g3+b3+d4',
  'd3+a3+f#4',
  'e3+b3+g4',
  'c3+g3+e4',
  'g3+b3+d4',
  'c3+g3+e4',
  'a3+c4+e4',
  'd3+a3+f#4',
];

const MINOR_CHORDS = [
  'e3+b3+g4',
  'b3+d4+f#4',
  'c3+g3+e4',
  'g3+b3+d4',
  'a3+c4+e4',
  'e3+b3+g4',
  'c3+g3+e4',
  'd3+a3+f#4',
];

/** Three parts of 32 beats: a flute melody, bells with a choir, and a quiet horn melody in a minor key. */
const lobby: Sound = {
  file: 'sound/bglobby.mp3',
  render() {
    const beatSeconds = 60 / 92; // 92 beats per minute
    const mixer = new Mixer(96 * beatSeconds, beatSeconds);
    for (const startBeat of [0, 32])
      mixer.play(harp, arpeggio(MAJOR_CHORDS), { gain: 0.2, pan: -0.25, startBeat });
    const bassLine = 'g2 4, d2 4, e2 4, c2 4, g2 4, c2 4, a2 4, d2 2, d2 2';
    mixer.play(bass, repeat(bassLine, 2), { gain: 0.34 });
    mixer.play(
      flute,
      `b4 1, d5 1, g5 1.5, f#5 .5, e5 1, d5 1, a4 2, b4 1, g4 1, e5 1.5, d5 .5, c5 1, b4 1, g4 2,
       b4 1, d5 1, g5 1.5, a5 .5, g5 1, e5 1, c5 2, e5 1, d5 1, c5 1, b4 1, a4 3, - 1`,
      { gain: 0.2, pan: 0.15 },
    );
    mixer.play(
      bells,
      `d5 1.5, b4 .5, g4 1, b4 1, a4 3, - 1, g4 1.5, b4 .5, e5 1, d5 1, c5 3, - 1,
       d5 1, e5 1, g5 1, b5 1, a5 1.5, g5 .5, e5 2, e5 1, c5 1, a4 1, c5 1, a4 1, f#4 1, d4 2`,
      { gain: 0.2, pan: 0.2, startBeat: 32 },
    );
    mixer.play(
      choir,
      `g3+b3+d4 4, a3+d4+f#4 4, g3+b3+e4 4, g3+c4+e4 4, g3+b3+d4 4, g3+c4+e4 4, a3+c4+e4 4, a3+d4+f#4 4`,
      { gain: 0.1, startBeat: 32 },
    );
    mixer.play(shaker, repeat('- 1, x .5, x .5', 32), { gain: 0.1, pan: 0.3 });
    mixer.play(harp, arpeggio(MINOR_CHORDS), { gain: 0.2, pan: -0.25, startBeat: 64 });
    mixer.play(bass, 'e2 4, b2 4, c2 4, g2 4, a2 4, e2 4, c2 4, d2 2, d2 2', { gain: 0.3, startBeat: 64 });
    mixer.play(
      horn,
      `g4 2, b4 1, e5 1, f#5 1.5, d5 .5, b4 2, e5 1, d5 1, c5 2, b4 1, g4 1, d4 2,
       c5 1, e5 1, a5 2, g5 1, f#5 1, e5 2, e5 1, d5 1, c5 1, g4 1, a4 3, - 1`,
      { gain: 0.08, pan: 0.15, startBeat: 64 },
    );
    return mixer.renderWithReverb(0.32);
  },
};

/** Bass notes of the battle music, one per bar, for the main part and the last quarter. */
const MAIN_BASS_NOTES = ['e', 'e', 'c', 'd', 'e', 'g', 'a', 'b'];
const BRIDGE_BASS_NOTES = ['c', 'd', 'g', 'e', 'c', 'd', 'b', 'b'];

/** Four parts of 32 beats: a horn melody, harp and choir, the horn melody with the harp, and a bridge. */
const battle: Sound = {
  file: 'sound/bgbattle.mp3',
  render() {
    const beatSeconds = 60 / 138; // 138 beats per minute
    const mixer = new Mixer(128 * beatSeconds, beatSeconds);
    const bassBars = [MAIN_BASS_NOTES, MAIN_BASS_NOTES, MAIN_BASS_NOTES, BRIDGE_BASS_NOTES]
      .flat()
      .map((note) => repeat(`${note}2 .5, ${note}2 .5, ${note}3 .5, ${note}2 .5`, 2));
    mixer.play(bass, bassBars.join(', '), { gain: 0.12 });
    mixer.play(drum, repeat('x 1.5, x .5, x 2', 24), { gain: 0.3 });
    mixer.play(drum, repeat('x 2', 16), { gain: 0.3, startBeat: 96 });
    mixer.play(snare, repeat('- 1, x 1, - 1, x 1', 24), { gain: 0.16, pan: 0.1 });
    mixer.play(shaker, repeat('x .5', 192), { gain: 0.07, pan: -0.3 });
    const mainMelody = `e4 1, g4 .5, a4 .5, b4 2, b4 1, a4 .5, g4 .5, e4 2, c4 1, e4 .5, g4 .5, c5 2, a4 1, f#4 1, d4 2,
      e4 1, g4 .5, a4 .5, b4 2, d5 1, b4 1, g4 2, a4 1, c5 .5, b4 .5, a4 1, g4 1, f#4 1, d#4 1, b3 1, - 1`;
    for (const startBeat of [0, 64]) mixer.play(horn, mainMelody, { gain: 0.17, pan: 0.12, startBeat });
    const highChords = [
      'e4+g4+b4',
      'e4+g4+b4',
      'c4+e4+g4',
      'd4+f#4+a4',
      'e4+g4+b4',
      'g4+b4+d5',
      'a4+c5+e5',
      'b3+d#4+f#4',
    ];
    mixer.play(harp, arpeggio(highChords), { gain: 0.2, pan: -0.2, startBeat: 32 });
    mixer.play(choir, 'e4 8, c4 4, d4 4, e4 4, g4 4, a4 4, b4 4', { gain: 0.16, startBeat: 32 });
    mixer.play(harp, arpeggio(highChords), { gain: 0.13, pan: -0.3, startBeat: 64 });
    mixer.play(
      horn,
      `e5 1.5, d5 .5, c5 2, d5 1.5, c5 .5, a4 2, b4 1, d5 1, g5 2, f#5 1, e5 1, b4 2,
       c5 1.5, d5 .5, e5 2, f#5 1, e5 1, d5 2, d#5 3, f#5 1, b4 3, - 1`,
      { gain: 0.2, pan: 0.12, startBeat: 96 },
    );
    return mixer.renderWithReverb(0.2);
  },
};

export default [lobby, battle];
