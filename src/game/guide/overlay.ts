// Lies over everything: a finger on what matters, a few words, and darkness around it that takes all other presses.

import type { AppEvent } from '../../base/events';
import type { GuideSettingRow } from '../../data/rows';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import { Tween } from '../../framework/utils/tween';
import { hasDialog, hasFinger, hasPlot } from '../services/player/guideService';
import { GuideBinder, GuideMain } from '../ui/Guide';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { PrinterUtil } from '../utils/printerUtil';

export interface Point {
  x: number;
  y: number;
}
export interface Rect extends Point {
  width: number;
  height: number;
}
export interface Presentation {
  row: GuideSettingRow;
  target: UIObject | null;
  /** Where the finger drags the target to. */
  move: UIObject | Rect | null;
  /** The place that is lit up when there is no target. */
  area: Rect | null;
  /** Called at a press on the target; without a target at any press, once all words are written. */
  onPress: (at: Point) => void;
}
const DRAG_MS = 1000;
/** The hole is larger than the target by this on each side, since badges and bands stick out of it. */
const HOLE_MARGIN = 10;
const TEXT_GAP = 24;
const HAND_BELOW_TOP = 64;
const HAND_TO_RIGHT = 58;

function rectOf(object: UIObject | Rect): Rect {
  if (!('localToGlobal' in object)) return object;
  const from = object.localToGlobal(0, 0);
  const to = object.localToGlobal(object.width, object.height);
  const [x, y] = [Math.min(from.x, to.x), Math.min(from.y, to.y)];
  return { x, y, width: Math.abs(to.x - from.x), height: Math.abs(to.y - from.y) };
}
function unionRect(a: Rect, b: Rect): Rect {
  const [x, y] = [Math.min(a.x, b.x), Math.min(a.y, b.y)];
  const right = Math.max(a.x + a.width, b.x + b.width);
  return { x, y, width: right - x, height: Math.max(a.y + a.height, b.y + b.height) - y };
}
const withMargin = ({ x, y, width, height }: Rect): Rect => ({
  x: x - HOLE_MARGIN,
  y: y - HOLE_MARGIN,
  width: width + 2 * HOLE_MARGIN,
  height: height + 2 * HOLE_MARGIN,
});
const centerOf = ({ x, y, width, height }: Rect): Point => ({ x: x + width / 2, y: y + height / 2 });
const containsPoint = (rect: Rect, { x, y }: Point): boolean =>
  x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;

/** Areas of everything that can be tapped, except backgrounds. */
function findTapAreas(node: Node): Rect[] {
  if (!node.visible) return [];
  const { owner } = node;
  const area = owner instanceof UIObject && owner.has(PointerType.CLICK) && rectOf(owner);
  if (area && area.height < LayerManager.instance.logicHeight / 2) return [area];
  return node.children.flatMap(findTapAreas);
}

export class GuideOverlay {
  private readonly _ui: GuideMain;
  private _shown: Presentation | null = null;
  private _hole = '';
  private _printer: string | null = null;

  constructor() {
    GuideBinder.bindAll();
    this._ui = GuideMain.createInstance()!;
    this._ui.visible = false;
    LayerManager.instance.get2dLayerByType('newbie').addChild(this._ui.displayObject);
    this._ui.sp_content.on(PointerType.DOWN, this.onDown, this);
  }

  show(presentation: Presentation): void {
    const { row } = presentation;
    const ui = this._ui;
    this._shown = presentation;
    this._hole = '';
    ui.visible = true;
    ui.sp_content.visible = row.type === 1;
    ui.sp_content.alpha = 1;
    // Steps that end with an event let the player's own gesture through the hole.
    ui.sp_content.opaque = !row.endEvent;
    for (const side of ui.sp_content.children) side.touchable = Boolean(row.endEvent);
    ui.img_bg.visible = !['', '0'].includes(row.sceneBg);
    if (ui.img_bg.visible) ui.img_bg.url = ImagePathUtils.getFGuiBg('guide', row.sceneBg, 'jpg');
    ui.sp_tips.visible = Boolean(row.dialogue) && hasDialog.includes(row.guideType);
    const isStory = hasPlot.includes(row.guideType);
    ui.txt_content.visible = Boolean(row.dialogue) && isStory;
    const words = isStory ? ui.txt_content : ui.sp_tips.txt_tips;
    this._printer = PrinterUtil.addPrinter(words, row.dialogue);
    const { tap, hold, img_ring } = ui.sp_hand;
    img_ring.visible = row.endEvent === 'HERO_LONG_PRESS';
    const [used, other] = img_ring.visible ? [hold, tap] : [tap, hold];
    other.stop();
    used.play(null, -1);
    this.layout();
  }
  hide(): void {
    PrinterUtil.deletPrinter(this._printer);
    this._shown = null;
    this._ui.visible = false;
    Tween.removeTweens(this._ui.sp_hand);
  }

  get isBlocking(): boolean {
    return this._ui.visible && this._ui.sp_content.visible;
  }
  /** Moves the finger, the words and the hole to where the target is now. */
  layout(): void {
    if (!this._shown) return;
    const { target, move, area, row } = this._shown;
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._ui.setSize(logicWidth, logicHeight);
    const own = target && rectOf(target);
    const hole = own ? withMargin(move ? unionRect(own, rectOf(move)) : own) : area;
    const key = JSON.stringify([hole, logicWidth, logicHeight]);
    if (key === this._hole) return;
    this._hole = key;
    this.drawHole(hole ?? { x: logicWidth / 2, y: 0, width: 0, height: 0 }, row.maskalpha / 100);
    this.placeWords(row.textSeat, hole);
    const { sp_tips: tips, txt_content: story, txt_close: goOn } = this._ui;
    goOn.visible = !target && !row.endEvent;
    goOn.y = story.visible ? story.y + story.height : tips.y + tips.height + TEXT_GAP / 2;
    const hand = this._ui.sp_hand;
    hand.visible = own !== null && hasFinger.includes(row.guideType);
    Tween.removeTweens(hand);
    if (!own) return;
    // On a card the finger stands near the top, so that the card's own words stay free.
    const { x } = centerOf(own);
    const y = own.y + Math.min(own.height / 2, HAND_BELOW_TOP);
    hand.setXY(x, y);
    // At the right edge of the screen the hand is mirrored, so that all of it is seen.
    hand.scaleX = x + HAND_TO_RIGHT > logicWidth ? -1 : 1;
    if (move)
      Tween.get(hand, true)
        .to({ ...centerOf(rectOf(move)) }, DRAG_MS)
        .wait(DRAG_MS / 2)
        .to({ x, y }, 1);
  }
  private drawHole({ x, y, width, height }: Rect, alpha: number): void {
    const mask = this._ui.sp_content;
    const [right, bottom] = [x + width, y + height];
    const place = (side: UIObject, left: number, top: number, wide: number, high: number): void => {
      side.alpha = alpha;
      side.setXY(left, top);
      side.setSize(Math.max(0, wide), Math.max(0, high));
    };
    place(mask.up, 0, 0, this._ui.width, y);
    place(mask.down, 0, bottom, this._ui.width, this._ui.height - bottom);
    place(mask.left, 0, y, x, height);
    place(mask.right, right, y, this._ui.width - right, height);
    for (const edge of [this._ui.img_corners, this._ui.img_light]) {
      edge.visible = mask.visible && width > 0 && alpha > 0;
      edge.setXY(x, y);
      edge.setSize(width, height);
    }
    this._ui.img_corners.alpha = alpha;
  }
  /**
   * Puts the text where the table says, such as "left:20#bottom:40", else where it covers neither the hole nor anything
   * else that can be tapped.
   */
  private placeWords(seat: string, hole: Rect | null): void {
    const { sp_tips: words, width, height: screen } = this._ui;
    words.x = (width - words.width) / 2;
    if (seat) {
      for (const [side, distance] of seat.split('#').map((part) => part.split(':'))) {
        const far = Number(distance);
        if (side === 'left') words.x = far;
        else if (side === 'right') words.x = width - far - words.width;
        else if (side === 'top') words.y = far;
        else if (side === 'bottom') words.y = screen - far - words.height;
      }
      return;
    }
    const usual = Math.round(screen * 0.4);
    const free = this.isBlocking ? undefined : this.findFreeY(usual);
    const covers =
      hole && usual < hole.y + hole.height + TEXT_GAP && usual + words.height > hole.y - TEXT_GAP;
    const above = hole ? hole.y - words.height - TEXT_GAP : 0;
    words.y = free ?? (!covers ? usual : above > TEXT_GAP ? above : hole.y + hole.height + TEXT_GAP);
  }
  /** Finds the lowest position, at most `from`, at which the text covers nothing that can be tapped. */
  private findFreeY(from: number): number | undefined {
    const { x: left, width, height: high } = this._ui.sp_tips;
    const taken = findTapAreas(LayerManager.instance.stage).filter(
      (area) => area.x < left + width && area.x + area.width > left,
    );
    const isFree = (at: number): boolean =>
      taken.every(({ y, height }) => at >= y + height || at + high <= y);
    return Array.from({ length: from }, (_, distance) => from - distance).find(isFree);
  }

  private onDown({ data }: AppEvent<{ stageX: number; stageY: number }>): void {
    if (!this._shown) return;
    const at = { x: data.stageX, y: data.stageY };
    const { target, onPress } = this._shown;
    if (target ? containsPoint(rectOf(target), at) : !this.showFullText()) onPress(at);
  }
  /** Whether a press ends a step that darkens nothing. Beside the target it first writes the missing words. */
  isAnswer(at: Point): boolean {
    const target = this._shown?.target;
    return (target && containsPoint(rectOf(target), at)) || !this.showFullText();
  }
  /** Writes the rest of the words at once. True when some were missing. */
  private showFullText(): boolean {
    return PrinterUtil.donePrinter(this._printer);
  }
}
