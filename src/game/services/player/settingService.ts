import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { CellType, FeatureId } from '../../../base/ids';
import { Settings } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { GenSettingService } from './genSettingService';

interface BasicSettings {
  /** 0: 60 frames a second, 1: 30. */
  fps: number;
  sound: number;
  music: number;
  switchMusic: number;
  switchSound: number;
}
const BASIC_KEY = 1;
const DEFAULTS: BasicSettings = { fps: 0, sound: 50, music: 50, switchMusic: 1, switchSound: 1 };

export class SettingService extends GenSettingService {
  override getModuleId(): FeatureId {
    return ModuleId.Setting;
  }
  getGenDataType(): CellType {
    return Settings.type;
  }
  override afterInit(): void {
    const stored = this.getBasicCfg();
    const complete = { ...DEFAULTS, ...stored };
    if (Object.keys(complete).some((key) => !(key in stored))) this.updateSetting(BASIC_KEY, complete);
    this.applyFps(complete.fps);
    MusicConst.musicVolume = complete.music / 100;
    MusicConst.soundVolume = complete.sound / 100;
    MusicConst.isMusicClosed = complete.switchMusic === 0;
    MusicConst.isSoundClosed = complete.switchSound === 0;
  }
  getBasicCfg(): BasicSettings {
    return this.getOrDefault(BASIC_KEY, {} as BasicSettings);
  }

  private store(change: Partial<BasicSettings>): void {
    this.updateSetting(BASIC_KEY, { ...this.getBasicCfg(), ...change });
  }
  private applyFps(value: number): void {
    if (value === 0 || value === 1) EnterFrameDispatcher.instance.frameRate = value === 0 ? 60 : 30;
  }
  updateMusicSwitch(switchMusic: number): void {
    MusicConst.isMusicClosed = switchMusic === 0;
    MusicConst.musicVolume = (this.getBasicCfg().music * switchMusic) / 100;
    this.store({ switchMusic });
  }
  updateSoundSwitch(switchSound: number): void {
    MusicConst.isSoundClosed = switchSound === 0;
    MusicConst.soundVolume = (this.getBasicCfg().sound * switchSound) / 100;
    this.store({ switchSound });
  }

  // Unused so far: for settings that have more than on and off.
  updateFps(fps: number): void {
    this.applyFps(fps);
    this.store({ fps });
  }
  updateMusicVolume(value: number): void {
    MusicConst.musicVolume = value / 100;
    this.store({ music: Math.floor(value) });
  }
  updateSoundVolume(value: number): void {
    MusicConst.soundVolume = value / 100;
    this.store({ sound: Math.floor(value) });
  }
}
