import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { Settings } from '../../../data/storedValues';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { GenSettingService } from './genSettingService';

interface BasicSettings {
  /** 0 for 60 FPS, 1 for 30 FPS. */
  fps: number;
  /** Volume in percent. */
  sound: number;
  music: number;
  /** 1: on, 0: off. */
  switchMusic: number;
  switchSound: number;
}
/** Key under which all of these settings are stored together. */
const AUDIO_VIDEO_SETTINGS_KEY = 1;
/** Frames per second, by the value of the setting. */
const FRAME_RATES: Record<number, number | undefined> = { 0: 60, 1: 30 };
const DEFAULTS: BasicSettings = { fps: 0, sound: 50, music: 50, switchMusic: 1, switchSound: 1 };

/** Applies and stores the settings for sound and frame rate. */
export class SettingService extends GenSettingService {
  override getModuleId(): FeatureId {
    return FeatureId.Setting;
  }
  getGenDataType(): StoredValueType {
    return Settings.type;
  }
  override afterInit(): void {
    const settings = this.getBasicCfg();
    // Adds settings that didn't exist when the player last saved them.
    const allSettings = { ...DEFAULTS, ...settings };
    if (Object.keys(allSettings).some((key) => !(key in settings)))
      this.updateSetting(AUDIO_VIDEO_SETTINGS_KEY, allSettings);
    this.applyFps(allSettings.fps);
    MusicConst.musicVolume = allSettings.music / 100;
    MusicConst.soundVolume = allSettings.sound / 100;
    MusicConst.isMusicClosed = allSettings.switchMusic === 0;
    MusicConst.isSoundClosed = allSettings.switchSound === 0;
  }
  /** Returns the stored settings, which are complete after `afterInit`. */
  getBasicCfg(): BasicSettings {
    return this.getOrDefault(AUDIO_VIDEO_SETTINGS_KEY, {} as BasicSettings);
  }

  private saveChange(change: Partial<BasicSettings>): void {
    this.updateSetting(AUDIO_VIDEO_SETTINGS_KEY, { ...this.getBasicCfg(), ...change });
  }
  /** Ignores other values than those of the two buttons. */
  private applyFps(value: number): void {
    const frameRate = FRAME_RATES[value];
    if (frameRate) EnterFrameDispatcher.instance.frameRate = frameRate;
  }
  updateMusicSwitch(switchMusic: number): void {
    MusicConst.isMusicClosed = switchMusic === 0;
    MusicConst.musicVolume = (this.getBasicCfg().music * switchMusic) / 100;
    this.saveChange({ switchMusic });
  }
  updateSoundSwitch(switchSound: number): void {
    MusicConst.isSoundClosed = switchSound === 0;
    MusicConst.soundVolume = (this.getBasicCfg().sound * switchSound) / 100;
    this.saveChange({ switchSound });
  }

  // All below is unused so far, meant for settings with more values than on and off.
  updateFps(fps: number): void {
    this.applyFps(fps);
    this.saveChange({ fps });
  }
  updateMusicVolume(value: number): void {
    MusicConst.musicVolume = value / 100;
    this.saveChange({ music: Math.floor(value) });
  }
  updateSoundVolume(value: number): void {
    MusicConst.soundVolume = value / 100;
    this.saveChange({ sound: Math.floor(value) });
  }
}
