// Interface of the rules to the animated images of roles and objects. Headless battles have none, and run the same.

import { reportError } from '../../../base/report';

export interface AvatarContainer {
  visible: boolean;
  alpha: number;
  scaleX: number;
  scaleY: number;
  /** Degrees. */
  rotation: number;
  /** Shifts the content this far to the left and up, in px. */
  anchorOffsetX: number;
  anchorOffsetY: number;
  readonly destroyed: boolean;
}
/** Numeric properties, which scripts can animate. */
export type AnimatedProp = Exclude<keyof AvatarContainer, 'visible' | 'destroyed'>;

export interface AvatarAnimator {
  loop: boolean;
  playSpeed: number;
  readonly animName: string | null;
  /** Continues at the current frame. */
  play(): void;
  /** Without `fadeMs` the animator uses its default duration. */
  fadeTo(animName: string, fadeMs?: number): void;
  resetAnim(animName: string): void;
  stop(): void;
  /** Tints the avatar. 0 removes the tint. */
  setMixedColor(color: number): void;
  /** Sets the displayed size, independent of the size of the images. */
  setSize(width: number, height: number): void;
  /** `dt` is view time in ms. */
  tick(dt: number): void;
  /** Sets a callback that is called once, when the animation has ended. */
  setPlayCallback(callback: (() => void) | null): void;
}

/** An animated image. */
export interface Avatar {
  getContainer(): AvatarContainer | null;
  getAnimator(): AvatarAnimator | null;
  dispose(): void;
  hasDisposed(): boolean;
}

/** The avatar of an object on the field, with layers below and above it. */
export interface AvatarProxy extends Avatar {
  setLayerVis(layers: readonly string[], visible: boolean): void;
  addChildToLayer(layer: string, child: AvatarContainer): void;
  /** `dt` is view time in ms. */
  tick(dt: number): void;
}

export function isAvatar(value: unknown): value is Avatar {
  const avatar = value as Partial<Avatar> | null | undefined;
  return typeof avatar?.getAnimator === 'function' && typeof avatar.getContainer === 'function';
}
export const isAvatarProxy = (value: unknown): value is AvatarProxy =>
  isAvatar(value) && typeof (value as AvatarProxy).addChildToLayer === 'function';

/**
 * Updates the view, and reports errors instead of throwing them. They must not affect the battle, because its headless
 * replay has no view. `describe` is only called for an error.
 */
export function tryUpdateView<T>(update: () => T, describe: () => string = () => 'an avatar'): T | null {
  try {
    return update();
  } catch (error) {
    reportError(`${describe()} can't be shown`, error);
    return null;
  }
}
