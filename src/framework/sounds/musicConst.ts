import { type SoundChannel, SoundManager } from './soundManager';

let musicVolume = 0.5;
let soundVolume = 0.5;
// Silent until the player's own settings arrive.
let musicClosed = true;
let soundClosed = true;
let bgm = '';

/** The one way to music and sounds, with the player's switches and volumes. */
export const MusicConst = {
  playMusic(name: string | null): void {
    if (musicClosed) return;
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
    if (soundClosed) return;
    for (const name of names) void SoundManager.instance.load(MusicConst.getMusicPath(name));
  },
  playSound(name: string, loop = false, speed = 1): SoundChannel | null {
    if (soundClosed) return null;
    SoundManager.instance.soundVolume = soundVolume;
    return SoundManager.instance.playSound(name, 0, loop ? 0 : 1, speed);
  },
  getMusicPath(name: string): string {
    return name.includes('.mp3') ? name : `res/sound/${name}.mp3`;
  },

  /** What plays when music is switched on again. */
  updateBgPath(name: string): void {
    bgm = name;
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
    return musicClosed;
  },
  set isMusicClosed(closed: boolean) {
    musicClosed = closed;
    if (closed) MusicConst.stopMusic();
    else if (bgm) MusicConst.playMusic(bgm);
  },
  get isSoundClosed(): boolean {
    return soundClosed;
  },
  set isSoundClosed(closed: boolean) {
    soundClosed = closed;
  },

  // Nothing in the game uses these yet: for screens that end sounds before they are over, or ask what music plays.
  stopSound(name: string): void {
    SoundManager.instance.stopSound(name);
  },
  stopAllSound(): void {
    SoundManager.instance.stopAllSound();
  },
  get bgmPath(): string {
    return bgm;
  },
};
