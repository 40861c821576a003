// Unused so far: for clients with a busy sign of their own. Whatever is drawn moves while it is
// shown.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { Node } from '../../engine/display/node';
import { AppMovieClip } from '../../framework/panels/appMovieClip';
import { PanelManager } from '../../framework/panels/panelManager';
import type { LoadingPanel } from '../../framework/panels/systemPanels';

/** A turn takes so long. */
const ROTATION_MS = 3000;
const frames = EnterFrameDispatcher.instance;

/** Clips in the content play, and its child "sp_rotate" turns. */
export class SystemLoadingPanel implements LoadingPanel, IFrameListener {
  private readonly _at: { x: number; y: number };
  private readonly _turning: Node | undefined;
  private readonly _clips: AppMovieClip[];
  private _disposed = false;

  constructor(
    private readonly _content: Node,
    private readonly _container: Node | null = null,
  ) {
    this._at = { x: _content.x, y: _content.y };
    this._turning = _content.children.find(({ name }) => name === 'sp_rotate');
    this._clips = _content.children.filter((child) => child instanceof AppMovieClip);
  }
  show(blocks = true): void {
    Object.assign(this._content, this._at);
    for (const clip of this._clips) clip.play();
    if (this._turning) frames.on(this);
    PanelManager.instance.addPanel(this, this._container, blocks);
  }
  close(): void {
    for (const clip of this._clips) clip.stop();
    frames.off(this);
    PanelManager.instance.removePanel(this, false);
  }
  onEnterFrame(elapsed: number): void {
    if (this._turning)
      this._turning.rotation = (this._turning.rotation + (360 * elapsed) / ROTATION_MS) % 360;
  }
  getContent(): Node {
    return this._content;
  }
  active(): void {}
  deactive(): void {}
  hasDisposed(): boolean {
    return this._disposed;
  }
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    frames.off(this);
    this._content.destroy();
  }
}
