/** What drawing depends on and only the stage knows. */
export const displaySettings = {
  /** Device pixels for a logical pixel. */
  density: 2,
};
