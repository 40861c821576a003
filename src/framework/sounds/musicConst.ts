import { type SoundChannel, SoundManager } from './soundManager';

let musicVolume = 0.5;
let soundVolume = 0.5;
// Silent until the player's own settings arrive.
let musicMuted = true;
let soundMuted = true;
let backgroundTrack = '';

/** The one way to music and sounds, with the player's switches and volumes. */
export const MusicConst = {
  playMusic(name: string | null): void {
    if (musicMuted) return;
    if (!name) {
      MusicConst.stopMusic();
      return;
    }
    SoundManager.instance.playMusic(MusicConst.getMusicPath(name), 0, 0, 500);
    SoundManager.instance.musicVolume = musicVolume;
  },
  stopMusic(): void {
    SoundManager.instance.stopAllMusic();
  },
  /** To a share of its volume, until another piece begins or this one is played again. */
  fadeMusic(share: number): void {
    SoundManager.instance.fadeMusic(share, 500);
  },
  /** Fetches what must sound at once when its moment comes. */
  loadSounds(names: string[]): void {
    if (soundMuted) return;
    for (const name of names) void SoundManager.instance.load(MusicConst.getMusicPath(name));
  },
  playSound(name: string, loop = false, speed = 1): SoundChannel | null {
    if (soundMuted) return null;
    SoundManager.instance.soundVolume = soundVolume;
    return SoundManager.instance.playSound(name, 0, loop ? 0 : 1, speed);
  },
  getMusicPath(name: string): string {
    return name.includes('.mp3') ? name : `res/sound/${name}.mp3`;
  },

  /** What plays when music is switched on again. */
  updateBgPath(name: string): void {
    backgroundTrack = name;
  },
  get musicVolume(): number {
    return musicVolume;
  },
  set musicVolume(value: number) {
    musicVolume = value;
    SoundManager.instance.musicVolume = value;
  },
  get soundVolume(): number {
    return soundVolume;
  },
  set soundVolume(value: number) {
    soundVolume = value;
    SoundManager.instance.soundVolume = value;
  },
  get isMusicClosed(): boolean {
    return musicMuted;
  },
  set isMusicClosed(closed: boolean) {
    musicMuted = closed;
    if (closed) MusicConst.stopMusic();
    else if (backgroundTrack) MusicConst.playMusic(backgroundTrack);
  },
  get isSoundClosed(): boolean {
    return soundMuted;
  },
  set isSoundClosed(closed: boolean) {
    soundMuted = closed;
  },

  // Unused so far: for screens that end sounds before they are over, or ask what music plays.
  stopSound(name: string): void {
    SoundManager.instance.stopSound(name);
  },
  stopAllSound(): void {
    SoundManager.instance.stopAllSound();
  },
  get bgmPath(): string {
    return backgroundTrack;
  },
};
