type PlayCallback = (animator: AnimatorBase) => void;

/** Playback state of an animation: clip, time and speed. Base class for skeletons, frame clips and still images. */
export class AnimatorBase<Avatar = unknown> {
  /** Pauses all skeletons. */
  static pauseAnim = false;

  loop = true;
  /** Speed factor. Negative values play backwards. */
  playSpeed = 1;
  protected _animName: string | null = null;
  protected _time = 0;
  /** Arbitrary until a clip has loaded. */
  protected _totalTime = 1000;
  protected _isPlaying = false;
  protected _callback: PlayCallback | null = null;
  private _avatar: Avatar | null = null;
  private _isDisposed = false;

  get animName(): string | null {
    return this._animName;
  }
  /** Position in the clip, in ms. */
  get time(): number {
    return this._time;
  }
  /** Length of the clip, in ms. */
  get totalTime(): number {
    return this._totalTime;
  }

  /** Starts or resumes playback. Omitted arguments keep their current values. */
  play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    if (loop !== undefined && loop !== null) this.loop = loop;
    if (startTime !== undefined && startTime !== null) this._time = startTime;
    if (speed !== undefined && speed !== null) this.playSpeed = speed;
    this._isPlaying = true;
    return this;
  }

  /** Plays a clip from its start. */
  resetAnim(name: string): this {
    this._time = 0;
    this._animName = name;
    this._isPlaying = true;
    return this;
  }

  /** Blends to another clip. Animations without blending switch immediately. */
  fadeTo(name: string, _fadeTime = 100): this {
    this._animName = name;
    this._isPlaying = true;
    return this;
  }

  gotoAndStop(time: number): this {
    this._time = time;
    this._isPlaying = false;
    return this;
  }

  stop(): this {
    this._isPlaying = false;
    return this;
  }

  /** Sets a callback that is called once, when a clip without `loop` has ended. */
  setPlayCallback(callback: PlayCallback | null): this {
    this._callback = callback ?? null;
    return this;
  }

  tick(_dt: number): this {
    return this;
  }

  /** Stores the display object that is animated, for `getAvatar`. */
  bindAvatar(avatar: Avatar | null): this {
    this._avatar = avatar;
    return this;
  }

  /** Resizes still images. The size of other animations is defined by their files. */
  setSize(_width: number, _height: number): this {
    return this;
  }
  setSlotVisible(_slot: string, _visible: boolean): this {
    return this;
  }
  /** Blends in a colour, 0xAARRGGBB. 0 removes it. */
  setMixedColor(_color: number): this {
    return this;
  }

  dispose(): void {
    this._animName = null;
    this._callback = null;
    this._avatar = null;
    this._totalTime = -1;
    this._isPlaying = false;
    this.loop = false;
    this.playSpeed = 1;
    this._time = 0;
    this._isDisposed = true;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }

  /**
   * Advances the time by `dt` ms. Without `loop`, it stops at the last frame, or at the first one when playing
   * backwards. Returns true if the clip has just ended: the subclass must then show the frame and call `finish`.
   */
  protected advance(dt: number): boolean {
    const durationMs = this._totalTime;
    this._time += dt * this.playSpeed;
    if (this.loop) {
      this._time = durationMs > 0 ? this._time % durationMs : 0;
      return false;
    }
    // Negative times occur when playing backwards.
    if (this._time < durationMs && this._time > -durationMs) return false;
    if (durationMs <= 0) this._time = 0;
    else this._time = this._time > 0 ? durationMs - 1 : 1 - durationMs;
    this._isPlaying = false;
    return true;
  }

  protected finish(): void {
    const callback = this._callback;
    this._callback = null;
    callback?.(this);
  }

  // All below is unused so far, meant for skeletons with exchangeable parts, and for performance measurements.
  get isPlaying(): boolean {
    return this._isPlaying;
  }
  getAvatar(): Avatar | null {
    return this._avatar;
  }
  replaceSlotTexture(_slot: string, _texture: unknown): this {
    return this;
  }
  getCurAnimVertexCount(): number {
    return 0;
  }
  getCurAnimTriangleCount(): number {
    return 0;
  }
}
