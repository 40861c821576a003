// Short sounds for buttons, attacks and results.

import {
  bells,
  choir,
  drum,
  envelope,
  filteredNoise,
  horn,
  Mixer,
  mix,
  pitchOf,
  pitchSweep,
  type Samples,
  type Sound,
} from './synth';

// `mix` takes parts of the form [samples, volume, start in seconds]. `envelope(decay, attack)` is a volume curve in
// seconds.

/** Soft wooden click. */
const click = mix(
  [pitchSweep(0.09, 760, 520, envelope(0.018)), 0.6],
  [pitchSweep(0.05, 2100, 1700, envelope(0.007)), 0.22],
  [filteredNoise(0.012, 3000, 2000, 0.3, envelope(0.004)), 0.25],
);
/** Notes played on bells one after another. */
const chime = (notes: string, intervalSeconds: number): Samples =>
  mix(
    ...notes
      .split(' ')
      .map((note, i): [Samples, number, number] => [bells(pitchOf(note), 1), 0.35, i * intervalSeconds]),
  );

/** Ringing metal: two tones in an inharmonic ratio. */
const metalRing = (pitch: number): Samples =>
  mix(
    [pitchSweep(0.3, pitch, pitch * 0.99, envelope(0.06)), 0.14],
    [pitchSweep(0.3, pitch * 1.52, pitch * 1.5, envelope(0.05)), 0.1],
  );
/** Low thud. Phone speakers barely play it, so `woodenKnock` adds a wooden sound with the given pitch. */
const lowThud = pitchSweep(0.16, 190, 62, envelope(0.05));
const woodenKnock = (pitch: number): Samples =>
  mix(
    [pitchSweep(0.09, pitch, pitch * 0.55, envelope(0.022)), 0.9],
    [pitchSweep(0.05, pitch * 2.3, pitch * 1.7, envelope(0.01)), 0.35],
    [filteredNoise(0.05, 2800, 1300, 0.4, envelope(0.012)), 0.5],
    [lowThud, 0.25],
  );
/** Ice and glass: high, inharmonic tones. */
const glassChime = mix(
  ...[2637, 3821, 5209, 6133].map((pitch, i): [Samples, number, number] => [
    pitchSweep(0.3, pitch, pitch * 0.995, envelope(0.05 - i * 0.008)),
    0.3 - i * 0.05,
    i * 0.018,
  ]),
);

/** Drums ignore pitch and length. */
const DRUM_BEAT = drum(0, 0);

/** Notes for rewards. Higher qualities play more of them. */
const REWARD_NOTES = ['c5', 'e5', 'g5', 'c6', 'e6', 'g6', 'c7'];
const NOTE_INTERVAL_S = 0.07;
function rewardSound(quality: number): Samples {
  const lastNoteStart = quality * NOTE_INTERVAL_S;
  const parts: Parameters<typeof mix> = [
    [chime(REWARD_NOTES.slice(0, quality + 1).join(' '), NOTE_INTERVAL_S)],
  ];
  // The best qualities add wind, horns and drums.
  if (quality >= 4) parts.push([filteredNoise(0.7, 900, 6000, 0.75, envelope(0.2, 0.3)), 0.4]);
  if (quality >= 5)
    for (const note of ['c4', 'g4', 'e5']) parts.push([horn(pitchOf(note), 0.5), 0.25, lastNoteStart]);
  if (quality >= 6) for (const start of [0, lastNoteStart]) parts.push([DRUM_BEAT, 0.6, start]);
  return mix(...parts);
}

/** Volume and samples by the names that `getMusicPath` accepts. Frequent sounds such as hits are quieter. */
const BATTLE_SOUNDS = {
  slash: [
    0.6,
    mix(
      [filteredNoise(0.2, 900, 3400, 0.7, envelope(0.06, 0.04)), 0.7],
      [metalRing(2050), 0.8, 0.07],
      [lowThud, 0.6, 0.07],
    ),
  ],
  thrust: [
    0.55,
    mix([filteredNoise(0.14, 1200, 3000, 0.74, envelope(0.04, 0.03)), 0.6], [woodenKnock(700), 0.8, 0.06]),
  ],
  shoot: [
    0.5,
    mix(
      [pitchSweep(0.18, 330, 180, envelope(0.035)), 0.8],
      [filteredNoise(0.2, 2700, 1300, 0.7, envelope(0.06, 0.02)), 0.4],
    ),
  ],
  charge: [
    0.6,
    mix(
      [woodenKnock(380), 0.8],
      [woodenKnock(380), 0.6, 0.1],
      [filteredNoise(0.3, 400, 1600, 0.5, envelope(0.1, 0.08)), 0.5, 0.04],
    ),
  ],
  cast: [
    0.5,
    mix(
      [pitchSweep(0.5, 420, 1180, envelope(0.16, 0.1)), 0.3],
      [pitchSweep(0.5, 634, 1770, envelope(0.16, 0.12)), 0.16],
      [filteredNoise(0.5, 1100, 3000, 0.8, envelope(0.15, 0.12)), 0.22],
    ),
  ],
  hit: [0.6, woodenKnock(560)],
  critical: [
    0.95,
    mix(
      [woodenKnock(480)],
      [pitchSweep(0.26, 240, 48, envelope(0.08)), 0.4],
      [filteredNoise(0.12, 3600, 700, 0.4, envelope(0.03)), 0.7],
      [metalRing(1900), 0.9],
    ),
  ],
  /** Metallic sound of a blocked hit. */
  block: [0.45, mix([metalRing(1150), 1], [pitchSweep(0.12, 420, 300, envelope(0.04)), 0.3])],
  ice: [0.45, mix([glassChime], [filteredNoise(0.2, 3400, 2200, 0.6, envelope(0.05)), 0.25])],
  fire: [
    0.5,
    mix(
      [filteredNoise(0.42, 380, 1500, 0.35, envelope(0.12, 0.03)), 1],
      [pitchSweep(0.3, 120, 60, envelope(0.09)), 0.5],
    ),
  ],
  thunder: [
    0.6,
    mix(
      [filteredNoise(0.09, 2600, 800, 0.45, envelope(0.025)), 0.7],
      [filteredNoise(0.5, 700, 120, 0.4, envelope(0.16, 0.02)), 1, 0.03],
    ),
  ],
  heal: [0.55, chime('g5 c6 e6', 0.07)],
  enemyDeath: [
    0.42,
    mix(
      [pitchSweep(0.11, 300, 820, envelope(0.03)), 0.7],
      [filteredNoise(0.16, 1500, 500, 0.3, envelope(0.05)), 0.4, 0.05],
    ),
  ],
  allyDeath: [0.5, pitchSweep(0.3, 520, 170, envelope(0.1, 0.01))],
  alarm: [0.6, mix([horn(pitchOf('a4'), 0.12), 1], [horn(pitchOf('f4'), 0.2), 1, 0.15])],
  collapse: [
    0.95,
    mix(
      [pitchSweep(0.9, 110, 30, envelope(0.3)), 0.6],
      [filteredNoise(1.1, 1800, 160, 0.25, envelope(0.32, 0.01)), 0.9],
      [filteredNoise(0.5, 900, 300, 0.3, envelope(0.1)), 0.5, 0.25],
      // Falling parts of the house, each quieter than the one before.
      ...[700, 520, 620, 460, 420].map((pitch, i): [Samples, number, number] => [
        woodenKnock(pitch),
        1.2 - i * 0.1,
        [0.02, 0.15, 0.24, 0.41, 0.56][i],
      ]),
    ),
  ],
  allySpawn: [0.3, mix([pitchSweep(0.14, 380, 640, envelope(0.05, 0.01)), 0.7], [click, 0.4, 0.05])],
  heroJoined: [0.9, mix([chime('c5 e5 g5 c6', 0.07)], [DRUM_BEAT, 0.4])],
  levelup: [0.65, chime('g5 b5 d6 g6', 0.06)],
  awaken: [
    0.85,
    mix(
      [chime('c5 g5 c6 e6 g6 c7', 0.07)],
      [filteredNoise(0.7, 900, 6200, 0.75, envelope(0.2, 0.3)), 0.4],
      [DRUM_BEAT, 0.6, 0.35],
    ),
  ],
  /** Cards are offered. */
  offer: [
    0.75,
    mix([filteredNoise(0.3, 1200, 4800, 0.7, envelope(0.1, 0.12)), 0.4], [chime('e5 a5 c#6', 0.08), 1, 0.08]),
  ],
  dice: [
    0.6,
    mix([click, 0.9], [click, 0.7, 0.13], [click, 0.9, 0.24], [click, 0.6, 0.33], [click, 1, 0.46]),
  ],
  boss: [
    0.95,
    mix(
      [horn(pitchOf('d3'), 0.5), 1],
      [horn(pitchOf('a3'), 0.5), 0.7],
      [horn(pitchOf('eb3'), 0.9), 1, 0.6],
      [horn(pitchOf('bb3'), 0.9), 0.7, 0.6],
      [DRUM_BEAT, 1],
      [DRUM_BEAT, 1, 0.6],
    ),
  ],
  /** Signal for a tactic: a horn, because phone speakers can't play lower sounds. */
  tactics: [
    0.8,
    mix(
      [filteredNoise(0.4, 500, 3800, 0.6, envelope(0.1, 0.2)), 0.7],
      [horn(pitchOf('e4'), 0.1), 0.8],
      [horn(pitchOf('b4'), 0.3), 0.8, 0.12],
      [pitchSweep(0.5, 160, 40, envelope(0.16)), 0.6, 0.22],
    ),
  ],
} satisfies Record<string, [volume: number, samples: Samples]>;
export type BattleSound = keyof typeof BATTLE_SOUNDS;

/** Volume of the reward sound by quality, as a fraction of the full volume. */
const REWARD_VOLUMES = [0.48, 0.6, 0.63, 0.74, 0.75, 0.9];

/** Pitch in Hz at which each guest of the tavern speaks, by character ID. Speech is a short melody without words. */
const VOICES = {
  dog: 210,
  rabbit: 430,
  raccoon: 290,
  frog: 150,
  cat: 370,
  /** The polar bear. */
  polar: 120,
  lion: 165,
};
export type Voice = keyof typeof VOICES;
/** Speech melodies, as factors of the guest's pitch. */
const SPEECH_MELODIES = [
  [1, 1.25, 1.1, 1.4],
  [1.3, 1, 1.15, 0.9, 1.2],
];
const speechSound = (basePitch: number, melody: number[]): Samples =>
  mix(
    ...melody.map((factor, i): [Samples, number, number] => [
      // A syllable: three harmonics that fall in pitch.
      mix(
        ...[0.5, 0.32, 0.16].map((volume, harmonic): [Samples, number] => {
          const pitch = basePitch * factor * (harmonic + 1);
          return [pitchSweep(0.13, pitch, pitch * 0.84, envelope(0.05, 0.015)), volume];
        }),
      ),
      1,
      i * 0.11,
    ]),
  );

const renderVictory = (): Samples[] => {
  const mixer = new Mixer(4.4, 0.16);
  mixer.play(horn, 'g4 1, g4 1, g4 1, c5 3, g4 1, c5 1, e5 8', { gain: 0.2 });
  mixer.play(horn, 'e4 1, e4 1, e4 1, g4 3, e4 1, g4 1, c5 8', { gain: 0.14, pan: -0.2 });
  mixer.play(drum, 'x 1, x 1, x 1, x 5, x 8', { gain: 0.5 });
  mixer.play(bells, '- 8, c6 1, e6 1, g6 1, c7 1', { gain: 0.2, pan: 0.25 });
  return mixer.renderWithReverb(0.3);
};
const renderDefeat = (): Samples[] => {
  const mixer = new Mixer(4.2, 0.3);
  mixer.play(horn, 'e4 1, d4 1, c4 1, a3 4', { gain: 0.18 });
  mixer.play(choir, 'c4 1, b3 1, a3 1, e3 4', { gain: 0.24 });
  mixer.play(drum, 'x 3, x 1', { gain: 0.5 });
  return mixer.renderWithReverb(0.35);
};

export default [
  ...['sound/click', 'login/button'].map((name): Sound => ({ file: `${name}.mp3`, render: () => [click] })),
  ...Object.entries(BATTLE_SOUNDS).map(
    ([name, [volume, samples]]): Sound => ({
      file: `sound/${name}.mp3`,
      volume,
      render: () => [samples],
    }),
  ),
  ...REWARD_VOLUMES.map(
    (volume, i): Sound => ({
      file: `sound/reward${i + 1}.mp3`,
      volume,
      render: () => [rewardSound(i + 1)],
    }),
  ),
  ...Object.entries(VOICES).flatMap(([guest, pitch]) =>
    SPEECH_MELODIES.map(
      (melody, i): Sound => ({
        file: `sound/voice/${guest}${i + 1}.mp3`,
        volume: 0.35,
        render: () => [speechSound(pitch, melody)],
      }),
    ),
  ),
  { file: 'sound/victory.mp3', render: renderVictory },
  // "failfare" is the file name that the game expects.
  { file: 'sound/failfare.mp3', render: renderDefeat },
] satisfies Sound[];
