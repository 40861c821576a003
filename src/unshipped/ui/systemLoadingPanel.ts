// For clients with a custom loading indicator.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { Node } from '../../engine/display/node';
import { PanelManager } from '../../framework/panels/panelManager';
import type { LoadingPanel } from '../../framework/panels/systemPanels';
import { AppMovieClip } from './appMovieClip';

/** Duration of a full rotation. */
const ROTATION_MS = 3000;
const dispatcher = EnterFrameDispatcher.instance;

/** Plays the animations in `_content`, and rotates its child "sp_rotate". */
export class SystemLoadingPanel implements LoadingPanel, IFrameListener {
  private readonly _initialPosition: { x: number; y: number };
  private readonly _rotatingNode: Node | undefined;
  private readonly _clips: AppMovieClip[];
  private _isDisposed = false;

  constructor(
    private readonly _content: Node,
    private readonly _container: Node | null = null,
  ) {
    this._initialPosition = { x: _content.x, y: _content.y };
    this._rotatingNode = _content.children.find(({ name }) => name === 'sp_rotate');
    this._clips = _content.children.filter((child) => child instanceof AppMovieClip);
  }
  show(blocksClicks = true): void {
    // In case an animation has moved it.
    Object.assign(this._content, this._initialPosition);
    for (const clip of this._clips) clip.play();
    if (this._rotatingNode) dispatcher.on(this);
    PanelManager.instance.addPanel(this, this._container, blocksClicks);
  }
  close(): void {
    for (const clip of this._clips) clip.stop();
    dispatcher.off(this);
    PanelManager.instance.removePanel(this);
  }
  onEnterFrame(elapsed: number): void {
    if (this._rotatingNode)
      this._rotatingNode.rotation = (this._rotatingNode.rotation + (360 * elapsed) / ROTATION_MS) % 360;
  }
  getContent(): Node {
    return this._content;
  }
  active(): void {}
  deactive(): void {}
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    dispatcher.off(this);
    this._content.destroy();
  }
}
