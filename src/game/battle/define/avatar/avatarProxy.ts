// How the rules see a figure on the screen. Battles without pictures have none, and run the same.

export interface AvatarContainer {
  visible: boolean;
  alpha: number;
  scaleX: number;
  scaleY: number;
  readonly destroyed: boolean;
}

export interface AvatarAnimator {
  loop: boolean;
  playSpeed: number;
  readonly animName: string;
  /** Goes on from where it is. */
  play(): void;
  /** Without a time it takes the animator's own. */
  fadeTo(clip: string, fadeMs?: number): void;
  resetAnim(clip: string): void;
  stop(): void;
  /** A colour over the figure; 0 takes it off. */
  setMixedColor(colour: number): void;
}

export interface AvatarProxy {
  getContainer(): AvatarContainer | null;
  getAnimator(): AvatarAnimator | null;
  setLayerVis(layers: readonly string[], visible: boolean): void;
  /** ms of view time. */
  tick(dt: number): void;
  dispose(): void;
  hasDisposed(): boolean;
}
