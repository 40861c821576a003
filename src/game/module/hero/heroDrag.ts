// A long press lifts a hero out of the list. Dropped over a place of the team, the hero goes there.

import type { AppEvent } from '../../../base/events';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import type { Stage } from '../../../engine/display/stage';
import { TOUCH_SLOP } from '../../../engine/ui/gesture';
import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import type { HeroAvatar, HeroAvatarComp } from '../../ui/Hero';
import type { TeamCardCntlr } from './cards';
import { M_HeroAvatar, M_HeroAvatarComp } from './cards';
import type { Hero } from './team';

const LONG_PRESS_MS = 400;

interface Team {
  slots: readonly HeroAvatarComp[];
  canTake(hero: Hero, place: number): boolean;
  onDragStart(): void;
  onDrop(hero: Hero, place: number): void;
}

export class HeroDrag {
  private _hero: Hero | null = null;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private _from = { x: 0, y: 0 };
  private _lifted = false;

  constructor(
    private readonly _figure: HeroAvatar,
    private readonly _team: Team,
  ) {}
  private get stage(): Stage {
    return LayerManager.instance.stage;
  }
  /** Whether a hero has been lifted. Still true while the press ends, so that it doesn't count as a tap. */
  get wasDragged(): boolean {
    return this._lifted;
  }

  press(hero: Hero, cell: UIObject): void {
    this.end();
    this._lifted = false;
    this._hero = hero;
    this._from = { x: this.stage.mouseX, y: this.stage.mouseY };
    this.listen('on');
    this._timer = setTimeout(() => this.beginDrag(cell), LONG_PRESS_MS);
  }
  private listen(method: 'on' | 'off'): void {
    this.stage[method](PointerType.MOVE, this.onMove, this);
    this.stage[method](PointerType.UP, this.onUp, this);
    this.stage[method](PointerType.OUT, this.end, this);
  }

  private beginDrag(cell: UIObject): void {
    const hero = this._hero;
    if (!hero || cell.isDisposed || this._figure.isDisposed) return;
    this._lifted = true;
    const figure = this._figure;
    const at = cell.localToGlobal(0, cell.height / 2);
    const { x, y } = figure.parent!.globalToLocal(at.x, at.y);
    // The figure stands above the finger, which points at the ground under its feet.
    figure.setXY(x, y - figure.loader_ani.y);
    figure.visible = true;
    M_HeroAvatar.of(figure).refresh(hero);
    figure.startDrag();
    this._team.slots.forEach((place, i) => {
      card(place).isDropTarget = this._team.canTake(hero, i);
    });
    this._team.onDragStart();
  }

  private onMove(): void {
    const { mouseX, mouseY } = this.stage;
    if (!this._lifted) {
      if (Math.hypot(mouseX - this._from.x, mouseY - this._from.y) > TOUCH_SLOP) this.end();
      return;
    }
    const hit = this.hitPlace();
    this._team.slots.forEach((place, i) => {
      card(place).showEffect(i === hit && this._team.canTake(this._hero!, i));
    });
  }
  private onUp({ data }: AppEvent<PointerData>): void {
    const hero = this._hero;
    const place = this._lifted && !data.cancelled ? this.hitPlace() : -1;
    this.end();
    if (hero && place >= 0) this._team.onDrop(hero, place);
  }
  /** The place whose ground is nearest to the lifted hero's feet. */
  private hitPlace(): number {
    const { x, y, width, height, loader_ani: feet } = this._figure;
    let [best, nearest] = [-1, Number.POSITIVE_INFINITY];
    for (const [i, place] of this._team.slots.entries()) {
      const dx = Math.abs(place.x + place.gp_hero.x - x - feet.x);
      const dy = Math.abs(place.y + place.gp_hero.y - y - feet.y);
      if (dx > width || dy > height / 2 || Math.hypot(dx, dy) >= nearest) continue;
      [best, nearest] = [i, Math.hypot(dx, dy)];
    }
    return best;
  }

  end(): void {
    clearTimeout(this._timer);
    this.listen('off');
    this._hero = null;
    if (this._figure.isDisposed) return;
    this._figure.stopDrag();
    this._figure.visible = false;
    for (const place of this._team.slots) {
      card(place).isDropTarget = false;
      card(place).showEffect(false);
    }
  }
}
const card = (place: HeroAvatarComp): TeamCardCntlr => M_HeroAvatarComp.of(place);
