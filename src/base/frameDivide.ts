export const FrameDivideHelper = {
  /** Runs the callback in a separate task, because frames are drawn between tasks, but not during long work. */
  async frameDivideCall<T>(callback: () => T): Promise<T> {
    await new Promise<void>((resolve) => setTimeout(resolve));
    return callback();
  },
};
