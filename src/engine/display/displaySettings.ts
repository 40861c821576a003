/** Display properties that the stage determines. */
export const displaySettings = {
  /** Canvas pixels per logical pixel. */
  resolution: 2,
  /** Maximum width and height of a texture on this GPU, in pixels. */
  maxTextureSize: 4096,
};
