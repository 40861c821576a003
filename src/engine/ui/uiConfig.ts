import { UIPackage } from './uiPackage';

/** Settings and hooks of the UI runtime, filled by the application. */
export const UIConfig = {
  /** Sound of buttons that name none: a "ui://" address or a path. */
  buttonSound: '',
  /** Plays a sound file once. */
  playSound: (_path: string): void => {},
};

/** By the path of a file or the address of a package's sound; what leads to no sound is not played. */
export function playSound(sound: string): void {
  if (!UIPackage.isPackageUrl(sound)) {
    if (sound) UIConfig.playSound(sound);
    return;
  }
  // The first screens are there before the package with the usual sounds.
  const item = UIPackage.getByUrl(sound) && UIPackage.find(sound)?.item;
  if (item?.type === 'sound') UIConfig.playSound(item.file);
}
