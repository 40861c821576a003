// Drags a hero from the list into a team slot after a long press.

import type { AppEvent } from '../../../base/events';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import type { Stage } from '../../../engine/display/stage';
import { TOUCH_SLOP } from '../../../engine/ui/gesture';
import type { UIObject } from '../../../engine/ui/uiObject';
import { LayerManager } from '../../../framework/panels/layerManager';
import type { HeroAvatar, HeroAvatarComp } from '../../ui/Hero';
import type { SlotCardCntlr } from './cards';
import { M_HeroAvatar, M_HeroAvatarComp } from './cards';
import type { Hero } from './team';

const LONG_PRESS_MS = 400;

/** The team slots onto which heroes can be dragged. */
interface Team {
  slots: readonly HeroAvatarComp[];
  canDeploy(hero: Hero, slot: number): boolean;
  onDragStart(): void;
  onDrop(hero: Hero, slot: number): void;
}

/** Handles one drag at a time. `startPress` starts it. */
export class HeroDrag {
  /** True if the last press has dragged a hero. Stays true until the next press, so that no tap follows. */
  hasDragged = false;
  private _hero: Hero | null = null;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private _startPosition = { x: 0, y: 0 };

  constructor(
    private readonly _floatingAvatar: HeroAvatar,
    private readonly _team: Team,
  ) {}
  private get stage(): Stage {
    return LayerManager.instance.stage;
  }

  /** Called when the player presses a hero in the list. The drag begins if it becomes a long press. */
  startPress(hero: Hero, cell: UIObject): void {
    this.end();
    this.hasDragged = false;
    this._hero = hero;
    this._startPosition = { x: this.stage.mouseX, y: this.stage.mouseY };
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
    if (!hero || cell.isDisposed || this._floatingAvatar.isDisposed) return;
    this.hasDragged = true;
    const avatar = this._floatingAvatar;
    const cellPosition = cell.localToGlobal(0, cell.height / 2);
    const { x, y } = avatar.parent!.globalToLocal(cellPosition.x, cellPosition.y);
    // Shows the avatar above the pointer, which is at its feet.
    avatar.setXY(x, y - avatar.loader_ani.y);
    avatar.visible = true;
    M_HeroAvatar.of(avatar).refresh(hero);
    avatar.startDrag();
    this._team.slots.forEach((slotComp, i) => {
      cardOf(slotComp).isSelectable = this._team.canDeploy(hero, i);
    });
    this._team.onDragStart();
  }

  private onMove(): void {
    const { mouseX, mouseY } = this.stage;
    if (!this.hasDragged) {
      // The pointer moved before the drag began, so the player is scrolling the list.
      if (Math.hypot(mouseX - this._startPosition.x, mouseY - this._startPosition.y) > TOUCH_SLOP) this.end();
      return;
    }
    const hoveredSlot = this.findSlotAtFeet();
    this._team.slots.forEach((slotComp, i) => {
      cardOf(slotComp).showEffect(i === hoveredSlot && this._team.canDeploy(this._hero!, i));
    });
  }
  private onUp({ data }: AppEvent<PointerData>): void {
    // Read before `end`, which forgets the hero.
    const hero = this._hero;
    const slot = this.hasDragged && !data.cancelled ? this.findSlotAtFeet() : -1;
    this.end();
    if (hero && slot >= 0) this._team.onDrop(hero, slot);
  }
  /** Returns the slot nearest to the feet of the dragged hero, -1 if none is close. */
  private findSlotAtFeet(): number {
    const { x, y, width, height, loader_ani: feetAnchor } = this._floatingAvatar;
    let nearestSlot = -1;
    let minDistance = Number.POSITIVE_INFINITY;
    for (const [i, slotComp] of this._team.slots.entries()) {
      const dx = Math.abs(slotComp.x + slotComp.gp_hero.x - x - feetAnchor.x);
      const dy = Math.abs(slotComp.y + slotComp.gp_hero.y - y - feetAnchor.y);
      const distance = Math.hypot(dx, dy);
      const isClose = dx <= width && dy <= height / 2;
      if (!isClose || distance >= minDistance) continue;
      nearestSlot = i;
      minDistance = distance;
    }
    return nearestSlot;
  }

  end(): void {
    clearTimeout(this._timer);
    this.listen('off');
    this._hero = null;
    if (this._floatingAvatar.isDisposed) return;
    this._floatingAvatar.stopDrag();
    this._floatingAvatar.visible = false;
    for (const slotComp of this._team.slots) {
      cardOf(slotComp).isSelectable = false;
      cardOf(slotComp).showEffect(false);
    }
  }
}
const cardOf = (slotComp: HeroAvatarComp): SlotCardCntlr => M_HeroAvatarComp.of(slotComp);
