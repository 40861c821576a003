// How the rules see a figure on the screen. Battles without pictures have none, and run the same.

import { reportError } from '../../../base/report';

export interface AvatarContainer {
  visible: boolean;
  alpha: number;
  scaleX: number;
  scaleY: number;
  /** Degrees. */
  rotation: number;
  /** What is drawn is shifted this far to the left and up. */
  anchorOffsetX: number;
  anchorOffsetY: number;
  readonly destroyed: boolean;
}

export interface AvatarAnimator {
  loop: boolean;
  playSpeed: number;
  readonly animName: string | null;
  /** Goes on from where it is. */
  play(): void;
  /** Without `fadeMs` the animator takes its own time. */
  fadeTo(clip: string, fadeMs?: number): void;
  resetAnim(clip: string): void;
  stop(): void;
  /** A colour over the figure; 0 takes it off. */
  setMixedColor(colour: number): void;
  /** How large it is drawn, whatever its pictures are. */
  setSize(width: number, height: number): void;
  /** Called when a clip ends. */
  setPlayCallback(callback: (() => void) | null): void;
}

/** A picture that moves. */
export interface Avatar {
  getContainer(): AvatarContainer | null;
  getAnimator(): AvatarAnimator | null;
  dispose(): void;
  hasDisposed(): boolean;
}

/** The figure of a thing on the field, with layers below and above it. */
export interface AvatarProxy extends Avatar {
  setLayerVis(layers: readonly string[], visible: boolean): void;
  addChildToLayer(layer: string, child: AvatarContainer): void;
  /** ms of view time. */
  tick(dt: number): void;
}

export const isAvatar = (value: any): value is Avatar =>
  typeof value?.getAnimator === 'function' && typeof value.getContainer === 'function';
export const isAvatarProxy = (value: any): value is AvatarProxy =>
  isAvatar(value) && typeof (value as AvatarProxy).addChildToLayer === 'function';

/**
 * Shows something for the rules, and reports what fails. A failure must change nothing of the fight, which is repeated
 * without any pictures.
 */
export function tryUpdateView<T>(work: () => T, describe: () => string = () => 'a figure'): T | null {
  try {
    return work();
  } catch (error) {
    reportError(`${describe()} can't be shown`, error);
    return null;
  }
}
