import { UIPackage } from './uiPackage';

/** Settings and hooks of the UI runtime, filled by the application. */
export const UIConfig = {
  /** Default sound of buttons: a "ui://" URL or a path. */
  buttonSound: '',
  /** Plays a sound file once. */
  playSound: (_path: string): void => {},
};

/** Plays a sound by its path or "ui://" URL. Does nothing if the URL leads to no sound. */
export function playSound(sound: string): void {
  if (!UIPackage.isPackageUrl(sound)) {
    if (sound) UIConfig.playSound(sound);
    return;
  }
  // The first screens are shown before the package with the default sounds has loaded.
  const item = UIPackage.getByUrl(sound) && UIPackage.find(sound)?.item;
  if (item?.type === 'sound') UIConfig.playSound(item.file);
}
