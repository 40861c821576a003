/** What drawing depends on and only the stage knows. */
export const displaySettings = {
  /** Device pixels for a logical pixel. */
  density: 2,
  /** Longest side of a picture that the graphics card takes. */
  longestSide: 4096,
};
