// What the pages of a controller do to an object. A value that code sets while a page is chosen belongs to that
// page from then on.

import { animate } from './animate';
import type { GearData, GearValue, XY } from './format';
import type { UIController } from './uiController';
import type { UIObject } from './uiObject';

type Prop = GearData['prop'];

interface Gear {
  data: GearData;
  controller: UIController;
  stop: (() => void) | null;
}

export class GearSet {
  private _gears: Gear[] = [];
  private _applying = false;

  constructor(private readonly _owner: UIObject) {}

  add(data: GearData, controller: UIController): void {
    // The package's record serves every instance; this object's own changes must not reach it.
    const own = data.values ? { ...data, values: { ...data.values } } : { ...data };
    this._gears.push({ data: own, controller, stop: null });
  }

  /** The controller has turned to another page; the first time nothing moves. */
  apply(controller: UIController, first = false): void {
    this._applying = true;
    for (const gear of this._gears) if (gear.controller === controller) this.applyOne(gear, first);
    this._applying = false;
  }

  /** Code has changed the property. */
  store(prop: Prop): void {
    if (this._applying) return;
    for (const gear of this._gears) {
      if (gear.data.prop !== prop || !gear.data.values) continue;
      const page = gear.controller.selectedIndex;
      const value = read(this._owner, prop);
      if (value !== undefined) gear.data.values[page] = value;
    }
  }

  dispose(): void {
    for (const gear of this._gears) gear.stop?.();
    this._gears = [];
  }

  private applyOne(gear: Gear, first: boolean): void {
    const { data, controller } = gear;
    const owner = this._owner;
    const page = controller.selectedIndex;
    if (data.prop === 'visible') {
      owner.pageVisible = this._gears.every(
        (each) =>
          each.data.prop !== 'visible' || (each.data.pages?.includes(each.controller.selectedIndex) ?? true),
      );
      return;
    }
    if (data.prop === 'touchable' && data.pages) {
      owner.touchable = data.pages.includes(page);
      return;
    }
    const value = data.values?.[page] ?? data.fallback;
    if (value === undefined) return;
    gear.stop?.();
    gear.stop = null;
    const from = read(owner, data.prop);
    if (first || !data.tween || !owner.onStage || typeof from !== 'object') {
      write(owner, data.prop, value);
      return;
    }
    gear.stop = animate(data.tween, (share) => {
      this._applying = true;
      write(owner, data.prop, mix(from, value, share));
      this._applying = false;
    });
  }
}

function read(object: UIObject, prop: Prop): GearValue | undefined {
  switch (prop) {
    case 'xy':
      return [object.x, object.y];
    case 'size':
      return [object.width, object.height];
    case 'look':
      return {
        alpha: object.alpha,
        rotation: object.rotation,
        grayed: object.grayed,
        scale: [object.scaleX, object.scaleY],
      };
    case 'color':
      return object.color;
    case 'text':
      return object.text ?? '';
    case 'icon':
      return object.icon ?? '';
    default:
      return undefined;
  }
}

function write(object: UIObject, prop: Prop, value: GearValue): void {
  switch (prop) {
    case 'xy':
      object.setXY(...(value as XY));
      break;
    case 'size':
      object.setSize(...(value as XY));
      break;
    case 'look': {
      const look = value as { alpha?: number; rotation?: number; grayed?: boolean; scale?: XY };
      if (look.alpha !== undefined) object.alpha = look.alpha;
      if (look.rotation !== undefined) object.rotation = look.rotation;
      if (look.grayed !== undefined) object.grayed = look.grayed;
      if (look.scale) object.setScale(...look.scale);
      break;
    }
    case 'color':
      object.color = value as string;
      break;
    case 'text':
      object.text = value as string;
      break;
    case 'icon':
      object.icon = value as string;
      break;
    case 'fontSize':
      (object as { fontSize?: number }).fontSize = value as number;
      break;
    case 'clip': {
      const clip = object as { frame?: number; playing?: boolean };
      const next = value as { frame?: number; playing?: boolean };
      if (next.frame !== undefined) clip.frame = next.frame;
      if (next.playing !== undefined) clip.playing = next.playing;
      break;
    }
  }
}

function mix(from: GearValue, to: GearValue, share: number): GearValue {
  if (typeof from === 'number' && typeof to === 'number') return from + (to - from) * share;
  if (Array.isArray(from) && Array.isArray(to))
    return [mix(from[0], to[0], share), mix(from[1], to[1], share)] as XY;
  if (typeof from !== 'object' || typeof to !== 'object') return to;
  const mixed: Record<string, GearValue> = {};
  for (const [key, value] of Object.entries(to))
    mixed[key] = mix((from as unknown as Record<string, GearValue>)[key], value as GearValue, share);
  return mixed as GearValue;
}
