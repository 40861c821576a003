import { type SoundChannel, SoundManager } from './soundManager';

// Silent until the player's own settings arrive.
let isMusicMuted = true;
let isSoundMuted = true;
let backgroundTrack = '';

/** Plays music and sounds with the player's volume and mute settings. Despite its name, it isn't constant. */
export const MusicConst = {
  playMusic(name: string | null): void {
    if (isMusicMuted) return;
    if (!name) {
      MusicConst.stopMusic();
      return;
    }
    SoundManager.instance.playMusic(MusicConst.getMusicPath(name));
  },
  stopMusic(): void {
    SoundManager.instance.stopAllMusic();
  },
  /** Fades the current music to a fraction of its volume, until music is played again. */
  fadeMusic(volumeFactor: number): void {
    SoundManager.instance.fadeMusic(volumeFactor, /* fadeMs */ 500);
  },
  /** Preloads sounds that must start without delay. */
  loadSounds(names: string[]): void {
    if (isSoundMuted) return;
    for (const name of names) void SoundManager.instance.load(MusicConst.getMusicPath(name));
  },
  /** Plays the sound at a path from `getMusicPath`. */
  playSound(path: string, loop = false, speed = 1): SoundChannel | null {
    if (isSoundMuted) return null;
    return SoundManager.instance.playSound(path, /* start */ 0, loop ? 0 : 1, speed);
  },
  getMusicPath(name: string): string {
    return name.includes('.mp3') ? name : `res/sound/${name}.mp3`;
  },

  /** Sets the music that starts when music is unmuted. */
  updateBgPath(name: string): void {
    backgroundTrack = name;
  },
  get musicVolume(): number {
    return SoundManager.instance.musicVolume;
  },
  set musicVolume(value: number) {
    SoundManager.instance.musicVolume = value;
  },
  get soundVolume(): number {
    return SoundManager.instance.soundVolume;
  },
  set soundVolume(value: number) {
    SoundManager.instance.soundVolume = value;
  },
  /** Whether music is muted. Unmuting it starts the track from `updateBgPath`. */
  get isMusicClosed(): boolean {
    return isMusicMuted;
  },
  set isMusicClosed(isClosed: boolean) {
    isMusicMuted = isClosed;
    if (isClosed) MusicConst.stopMusic();
    else if (backgroundTrack) MusicConst.playMusic(backgroundTrack);
  },
  /** Whether sounds are muted. */
  get isSoundClosed(): boolean {
    return isSoundMuted;
  },
  set isSoundClosed(isClosed: boolean) {
    isSoundMuted = isClosed;
  },

  // All below is unused so far, meant for screens that stop sounds early, or show which music is playing.
  stopSound(path: string): void {
    SoundManager.instance.stopSound(path);
  },
  stopAllSound(): void {
    SoundManager.instance.stopAllSound();
  },
  get bgmPath(): string {
    return backgroundTrack;
  },
};
