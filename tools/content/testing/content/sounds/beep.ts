export default [
  { file: 'sound/beep.mp3', render: () => [new Float32Array(4410).map((_, i) => Math.sin(i / 10) / 3)] },
];
