/** Settings and hooks of the UI runtime, filled by the application. */
export const UIConfig = {
  /** Sound of buttons that name none: a "ui://" address or a path. */
  buttonSound: '',
  /** Plays a sound file once. */
  playSound: (_path: string): void => {},
};
