// Short sounds for buttons, attacks and results.

import {
  bells,
  choir,
  drum,
  filteredNoise,
  horn,
  Mixer,
  mix,
  pitchOf,
  pitchSweep,
  type Samples,
  type Sound,
} from './synth';

// `mix` takes parts of the form [samples, volume, start in seconds].

/** Soft wooden click. */
const click = mix(
  [pitchSweep({ seconds: 0.09, from: 760, to: 520, decay: 0.018 }), 0.6],
  [pitchSweep({ seconds: 0.05, from: 2100, to: 1700, decay: 0.007 }), 0.22],
  [filteredNoise({ seconds: 0.012, from: 3000, to: 2000, resonance: 0.3, decay: 0.004 }), 0.25],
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
    [pitchSweep({ seconds: 0.3, from: pitch, to: pitch * 0.99, decay: 0.06 }), 0.14],
    [pitchSweep({ seconds: 0.3, from: pitch * 1.52, to: pitch * 1.5, decay: 0.05 }), 0.1],
  );
/** Low thud. Phone speakers barely play it, so `woodenKnock` adds a wooden sound with the given pitch. */
const lowThud = pitchSweep({ seconds: 0.16, from: 190, to: 62, decay: 0.05 });
const woodenKnock = (pitch: number): Samples =>
  mix(
    [pitchSweep({ seconds: 0.09, from: pitch, to: pitch * 0.55, decay: 0.022 }), 0.9],
    [pitchSweep({ seconds: 0.05, from: pitch * 2.3, to: pitch * 1.7, decay: 0.01 }), 0.35],
    [filteredNoise({ seconds: 0.05, from: 2800, to: 1300, resonance: 0.4, decay: 0.012 }), 0.5],
    [lowThud, 0.25],
  );
/** Ice and glass: high, inharmonic tones. */
const glassChime = mix(
  ...[2637, 3821, 5209, 6133].map((pitch, i): [Samples, number, number] => [
    pitchSweep({ seconds: 0.3, from: pitch, to: pitch * 0.995, decay: 0.05 - i * 0.008 }),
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
  if (quality >= 4)
    parts.push([
      filteredNoise({ seconds: 0.7, from: 900, to: 6000, resonance: 0.75, decay: 0.2, attack: 0.3 }),
      0.4,
    ]);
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
      [filteredNoise({ seconds: 0.2, from: 900, to: 3400, resonance: 0.7, decay: 0.06, attack: 0.04 }), 0.7],
      [metalRing(2050), 0.8, 0.07],
      [lowThud, 0.6, 0.07],
    ),
  ],
  thrust: [
    0.55,
    mix(
      [
        filteredNoise({ seconds: 0.14, from: 1200, to: 3000, resonance: 0.74, decay: 0.04, attack: 0.03 }),
        0.6,
      ],
      [woodenKnock(700), 0.8, 0.06],
    ),
  ],
  shoot: [
    0.5,
    mix(
      [pitchSweep({ seconds: 0.18, from: 330, to: 180, decay: 0.035 }), 0.8],
      [filteredNoise({ seconds: 0.2, from: 2700, to: 1300, resonance: 0.7, decay: 0.06, attack: 0.02 }), 0.4],
    ),
  ],
  charge: [
    0.6,
    mix(
      [woodenKnock(380), 0.8],
      [woodenKnock(380), 0.6, 0.1],
      [
        filteredNoise({ seconds: 0.3, from: 400, to: 1600, resonance: 0.5, decay: 0.1, attack: 0.08 }),
        0.5,
        0.04,
      ],
    ),
  ],
  cast: [
    0.5,
    mix(
      [pitchSweep({ seconds: 0.5, from: 420, to: 1180, decay: 0.16, attack: 0.1 }), 0.3],
      [pitchSweep({ seconds: 0.5, from: 634, to: 1770, decay: 0.16, attack: 0.12 }), 0.16],
      [
        filteredNoise({ seconds: 0.5, from: 1100, to: 3000, resonance: 0.8, decay: 0.15, attack: 0.12 }),
        0.22,
      ],
    ),
  ],
  hit: [0.6, woodenKnock(560)],
  critical: [
    0.95,
    mix(
      [woodenKnock(480)],
      [pitchSweep({ seconds: 0.26, from: 240, to: 48, decay: 0.08 }), 0.4],
      [filteredNoise({ seconds: 0.12, from: 3600, to: 700, resonance: 0.4, decay: 0.03 }), 0.7],
      [metalRing(1900), 0.9],
    ),
  ],
  /** Metallic sound of a blocked hit. */
  block: [
    0.45,
    mix([metalRing(1150), 1], [pitchSweep({ seconds: 0.12, from: 420, to: 300, decay: 0.04 }), 0.3]),
  ],
  ice: [
    0.45,
    mix(
      [glassChime],
      [filteredNoise({ seconds: 0.2, from: 3400, to: 2200, resonance: 0.6, decay: 0.05 }), 0.25],
    ),
  ],
  fire: [
    0.5,
    mix(
      [filteredNoise({ seconds: 0.42, from: 380, to: 1500, resonance: 0.35, decay: 0.12, attack: 0.03 }), 1],
      [pitchSweep({ seconds: 0.3, from: 120, to: 60, decay: 0.09 }), 0.5],
    ),
  ],
  thunder: [
    0.6,
    mix(
      [filteredNoise({ seconds: 0.09, from: 2600, to: 800, resonance: 0.45, decay: 0.025 }), 0.7],
      [
        filteredNoise({ seconds: 0.5, from: 700, to: 120, resonance: 0.4, decay: 0.16, attack: 0.02 }),
        1,
        0.03,
      ],
    ),
  ],
  heal: [0.55, chime('g5 c6 e6', 0.07)],
  enemyDeath: [
    0.42,
    mix(
      [pitchSweep({ seconds: 0.11, from: 300, to: 820, decay: 0.03 }), 0.7],
      [filteredNoise({ seconds: 0.16, from: 1500, to: 500, resonance: 0.3, decay: 0.05 }), 0.4, 0.05],
    ),
  ],
  allyDeath: [0.5, pitchSweep({ seconds: 0.3, from: 520, to: 170, decay: 0.1, attack: 0.01 })],
  alarm: [0.6, mix([horn(pitchOf('a4'), 0.12), 1], [horn(pitchOf('f4'), 0.2), 1, 0.15])],
  collapse: [
    0.95,
    mix(
      [pitchSweep({ seconds: 0.9, from: 110, to: 30, decay: 0.3 }), 0.6],
      [filteredNoise({ seconds: 1.1, from: 1800, to: 160, resonance: 0.25, decay: 0.32, attack: 0.01 }), 0.9],
      [filteredNoise({ seconds: 0.5, from: 900, to: 300, resonance: 0.3, decay: 0.1 }), 0.5, 0.25],
      // Falling parts of the house, each quieter than the one before.
      ...[700, 520, 620, 460, 420].map((pitch, i): [Samples, number, number] => [
        woodenKnock(pitch),
        1.2 - i * 0.1,
        [0.02, 0.15, 0.24, 0.41, 0.56][i],
      ]),
    ),
  ],
  allySpawn: [
    0.3,
    mix(
      [pitchSweep({ seconds: 0.14, from: 380, to: 640, decay: 0.05, attack: 0.01 }), 0.7],
      [click, 0.4, 0.05],
    ),
  ],
  heroJoined: [0.9, mix([chime('c5 e5 g5 c6', 0.07)], [DRUM_BEAT, 0.4])],
  levelup: [0.65, chime('g5 b5 d6 g6', 0.06)],
  awaken: [
    0.85,
    mix(
      [chime('c5 g5 c6 e6 g6 c7', 0.07)],
      [filteredNoise({ seconds: 0.7, from: 900, to: 6200, resonance: 0.75, decay: 0.2, attack: 0.3 }), 0.4],
      [DRUM_BEAT, 0.6, 0.35],
    ),
  ],
  /** Cards are offered. */
  offer: [
    0.75,
    mix(
      [filteredNoise({ seconds: 0.3, from: 1200, to: 4800, resonance: 0.7, decay: 0.1, attack: 0.12 }), 0.4],
      [chime('e5 a5 c#6', 0.08), 1, 0.08],
    ),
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
      [filteredNoise({ seconds: 0.4, from: 500, to: 3800, resonance: 0.6, decay: 0.1, attack: 0.2 }), 0.7],
      [horn(pitchOf('e4'), 0.1), 0.8],
      [horn(pitchOf('b4'), 0.3), 0.8, 0.12],
      [pitchSweep({ seconds: 0.5, from: 160, to: 40, decay: 0.16 }), 0.6, 0.22],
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
          return [
            pitchSweep({ seconds: 0.13, from: pitch, to: pitch * 0.84, decay: 0.05, attack: 0.015 }),
            volume,
          ];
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
