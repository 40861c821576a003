// The state of whatever is animated: which clip, where in it, how fast. Figures, frame clips and still pictures are all
// played through this.

type PlayCallback = (animator: AnimatorBase) => void;

export class AnimatorBase<Avatar = unknown> {
  /** Stops all figures at once. */
  static pauseAnim = false;

  loop = true;
  /** Factor on the time that passes; below 0 the clip runs backwards. */
  playSpeed = 1;
  protected _animName: string | null = null;
  protected _time = 0;
  protected _totalTime = 1000;
  protected _playing = false;
  protected _callback: PlayCallback | null = null;
  private _avatar: Avatar | null = null;
  private _disposed = false;

  get animName(): string | null {
    return this._animName;
  }
  /** Ms. */
  get time(): number {
    return this._time;
  }
  get totalTime(): number {
    return this._totalTime;
  }

  /** Plays on. Values that are not given stay as they are. */
  play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    if (loop !== undefined && loop !== null) this.loop = loop;
    if (startTime !== undefined && startTime !== null) this._time = startTime;
    if (speed !== undefined && speed !== null) this.playSpeed = speed;
    this._playing = true;
    return this;
  }

  /** Plays a clip from its start. */
  resetAnim(name: string): this {
    this._time = 0;
    this._animName = name;
    this._playing = true;
    return this;
  }

  fadeTo(name: string, _fadeTime = 100): this {
    this._animName = name;
    this._playing = true;
    return this;
  }

  gotoAndStop(time: number): this {
    this._time = time;
    this._playing = false;
    return this;
  }

  stop(): this {
    this._playing = false;
    return this;
  }

  /** Called once, when a clip that does not loop has ended. */
  setPlayCallback(callback: PlayCallback | null): this {
    this._callback = callback ?? null;
    return this;
  }

  tick(_dt: number): this {
    return this;
  }

  bindAvatar(avatar: Avatar | null): this {
    this._avatar = avatar;
    return this;
  }

  /** Only still pictures have a size of their own; the others are placed by their files. */
  setSize(_width: number, _height: number): this {
    return this;
  }
  setSlotVisible(_slot: string, _visible: boolean): this {
    return this;
  }
  /** 0xAARRGGBB; 0 for none. */
  setMixedColor(_color: number): this {
    return this;
  }

  dispose(): void {
    this._animName = this._callback = this._avatar = null;
    this._totalTime = -1;
    this._playing = this.loop = false;
    this.playSpeed = 1;
    this._time = 0;
    this._disposed = true;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }

  /**
   * Moves the time on. A clip that does not loop stops on its last moment (backwards: on its first). True when it has
   * ended just now: the subclass shows the moment and then calls `finish`.
   */
  protected advance(dt: number): boolean {
    const total = this._totalTime;
    this._time += dt * this.playSpeed;
    if (this.loop) {
      this._time = total > 0 ? this._time % total : 0;
      return false;
    }
    if (this._time < total && this._time > -total) return false;
    this._time = total <= 0 ? 0 : this._time > 0 ? total - 1 : 1 - total;
    this._playing = false;
    return true;
  }

  protected finish(): void {
    const callback = this._callback;
    this._callback = null;
    callback?.(this);
  }

  // Unused so far: for figures that exchange their parts, and measurements of what they cost.
  get isPlaying(): boolean {
    return this._playing;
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
