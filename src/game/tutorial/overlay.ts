import type { AppEvent } from '../../base/events';
import type { TutorialStepRow } from '../../data/rows';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { REPEAT_FOREVER } from '../../engine/ui/transition';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import { Tween } from '../../framework/utils/tween';
import { darkensScreen, showsDialog, showsHand, showsStory } from '../services/player/guideService';
import { GuideBinder, GuideMain } from '../ui/Guide';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { PrinterUtil } from '../utils/printerUtil';
import {
  centerOf,
  closestPointIn,
  containsPoint,
  getStageRect,
  type Point,
  type Rect,
  uniteRects,
  withMargin,
} from './rects';

export interface OverlayContent {
  row: TutorialStepRow;
  target: UIObject | null;
  /** Where the hand drags the target. */
  dragTarget: UIObject | Rect | null;
  /** Area to highlight if there is no target. */
  area: Rect | null;
  /** Called with a point on the target. Without a target, called for any tap after the whole text is shown. */
  onPress: (point: Point) => void;
}
/** Duration of the hand's movement from the target to where it must be dragged. */
const DRAG_MS = 1000;
/** Distance between the target and the edge of the cutout, because badges can stick out of the target. */
const CUTOUT_MARGIN_PX = 10;
const TEXT_GAP_PX = 24;
/** Default position of the text, as a fraction of the screen height. */
const DEFAULT_TEXT_Y = 0.4;
const MAX_HAND_OFFSET_PX = 64;
const HAND_WIDTH_PX = 58;
/** Distance from the target to the wrist while the hand is lifted. */
const HAND_HEIGHT_PX = 118;

/** Returns the areas of everything that can be tapped, except backgrounds. */
function findTapAreas(node: Node): Rect[] {
  if (!node.visible) return [];
  const { owner } = node;
  if (owner instanceof UIObject && owner.has(PointerType.CLICK)) {
    const area = getStageRect(owner);
    const isBackground = area.height >= LayerManager.instance.logicHeight / 2;
    if (!isBackground) return [area];
  }
  return node.children.flatMap(findTapAreas);
}

/** Returns the area to highlight: the target, and where it must be dragged. */
const getCutout = (target: Rect, dragTarget: Rect | null): Rect =>
  withMargin(dragTarget ? uniteRects(target, dragTarget) : target, CUTOUT_MARGIN_PX);

/** Overlay above all screens. A hand points at the target, a text explains it, and the darkened rest blocks taps. */
export class TutorialOverlay {
  private readonly _ui: GuideMain;
  private _content: OverlayContent | null = null;
  /** Positions for which the overlay is laid out. */
  private _layoutKey = '';
  /** ID of the animation that types the text. */
  private _typewriterId: string | null = null;

  constructor() {
    GuideBinder.bindAll();
    this._ui = GuideMain.createInstance()!;
    this._ui.visible = false;
    LayerManager.instance.get2dLayerByType('newbie').addChild(this._ui.displayObject);
    this._ui.sp_content.on(PointerType.DOWN, this.onDown, this);
  }

  show(content: OverlayContent): void {
    this._content = content;
    this._layoutKey = '';
    this._ui.visible = true;
    this.showMask(content.row);
    this.showText(content.row);
    this.animateHand(content.row);
    this.layout();
  }
  /** Shows the dark mask, which blocks taps outside of the cutout, and the background image. */
  private showMask(row: TutorialStepRow): void {
    const { sp_content: mask, img_bg: background } = this._ui;
    mask.visible = darkensScreen(row);
    mask.alpha = 1;
    // Steps that end with an event let gestures pass through the cutout: only the four sides around it block them.
    const isCutoutOpen = Boolean(row.endEvent);
    mask.blocksTouches = !isCutoutOpen;
    for (const side of mask.children) side.touchable = isCutoutOpen;
    background.visible = !['', '0'].includes(row.sceneBg); // Both mean no background image.
    if (background.visible) background.url = ImagePathUtils.getFGuiBg('guide', row.sceneBg, 'jpg');
  }
  private showText(row: TutorialStepRow): void {
    const { sp_tips: tips, txt_content: storyText } = this._ui;
    const hasText = Boolean(row.dialogue);
    tips.visible = hasText && showsDialog(row);
    storyText.visible = hasText && showsStory(row);
    const textField = showsStory(row) ? storyText : tips.txt_tips;
    this._typewriterId = PrinterUtil.addPrinter(textField, row.dialogue);
  }
  private animateHand(row: TutorialStepRow): void {
    const { tap, hold, img_ring } = this._ui.sp_hand;
    const isLongPress = row.endEvent === 'HERO_LONG_PRESS';
    img_ring.visible = isLongPress;
    const [animation, otherAnimation] = isLongPress ? [hold, tap] : [tap, hold];
    otherAnimation.stop();
    animation.play(/* onEnd */ null, REPEAT_FOREVER);
  }
  hide(): void {
    PrinterUtil.deletPrinter(this._typewriterId);
    this._content = null;
    this._ui.visible = false;
    Tween.removeTweens(this._ui.sp_hand);
  }

  get isBlocking(): boolean {
    return this._ui.visible && this._ui.sp_content.visible;
  }
  /** Moves the hand, the text and the cutout to the target's current position. */
  layout(): void {
    if (!this._content) return;
    const { target, dragTarget, area, row } = this._content;
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._ui.setSize(logicWidth, logicHeight);
    const targetRect = target && getStageRect(target);
    const dragRect = target && dragTarget && getStageRect(dragTarget);
    const cutout = targetRect ? getCutout(targetRect, dragRect) : area;
    const key = JSON.stringify([cutout, logicWidth, logicHeight]);
    if (key === this._layoutKey) return; // Nothing has moved.
    this._layoutKey = key;
    const emptyCutout = { x: logicWidth / 2, y: 0, width: 0, height: 0 };
    this.drawCutout(cutout ?? emptyCutout, row.maskalpha / 100);
    this.placeText(row.textSeat, cutout);
    this.placeContinueHint(/* isVisible */ !target && !row.endEvent);
    const hand = this._ui.sp_hand;
    hand.visible = target !== null && showsHand(row);
    Tween.removeTweens(hand);
    if (targetRect) this.placeHand(targetRect, dragRect);
  }
  /** Places the hint that any tap continues, below the text. */
  private placeContinueHint(isVisible: boolean): void {
    const { sp_tips: tips, txt_content: storyText, txt_close: hint } = this._ui;
    hint.visible = isVisible;
    if (storyText.visible) hint.y = storyText.y + storyText.height;
    else hint.y = tips.y + tips.height + TEXT_GAP_PX / 2;
  }
  /** Points at the target. If it must be dragged, the hand shows where. */
  private placeHand(targetRect: Rect, dragRect: Rect | null): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    const hand = this._ui.sp_hand;
    // On a card, the hand stays near the top, so that it doesn't cover the text.
    const { x } = centerOf(targetRect);
    const maxY = logicHeight - HAND_HEIGHT_PX;
    const y = Math.min(targetRect.y + Math.min(targetRect.height / 2, MAX_HAND_OFFSET_PX), maxY);
    hand.setXY(x, y);
    // Mirrored at the right edge, so that the whole hand is visible.
    hand.scaleX = x + HAND_WIDTH_PX > logicWidth ? -1 : 1;
    if (!dragRect) return;
    const end = centerOf(dragRect);
    Tween.get(hand, /* loop */ true)
      .to({ x: end.x, y: Math.min(end.y, maxY) }, DRAG_MS)
      .wait(DRAG_MS / 2)
      .to({ x, y }, /* ms */ 1);
  }
  private drawCutout({ x, y, width, height }: Rect, alpha: number): void {
    const mask = this._ui.sp_content;
    const { width: screenWidth, height: screenHeight } = this._ui;
    const right = x + width;
    const bottom = y + height;
    const placeSide = (side: UIObject, area: Rect): void => {
      side.alpha = alpha;
      side.setXY(area.x, area.y);
      side.setSize(Math.max(0, area.width), Math.max(0, area.height));
    };
    // The four sides don't overlap, because overlaps would be darker.
    placeSide(mask.up, { x: 0, y: 0, width: screenWidth, height: y });
    placeSide(mask.down, { x: 0, y: bottom, width: screenWidth, height: screenHeight - bottom });
    placeSide(mask.left, { x: 0, y, width: x, height });
    placeSide(mask.right, { x: right, y, width: screenWidth - right, height });
    for (const edge of [this._ui.img_corners, this._ui.img_light]) {
      edge.visible = mask.visible && width > 0 && alpha > 0;
      edge.setXY(x, y);
      edge.setSize(width, height);
    }
    this._ui.img_corners.alpha = alpha;
  }
  /** Places the text where the table defines, or else where it covers nothing. */
  private placeText(fixedPosition: string, cutout: Rect | null): void {
    const { sp_tips: tips, width } = this._ui;
    tips.x = (width - tips.width) / 2;
    if (fixedPosition) this.placeTextAt(fixedPosition);
    else tips.y = this.findTextY(cutout);
  }
  /** Places the text at the given distances from the screen's edges, such as "left:20#bottom:40". */
  private placeTextAt(position: string): void {
    const { sp_tips: tips, width, height } = this._ui;
    for (const entry of position.split('#')) {
      const [side, distance] = entry.split(':');
      const offset = Number(distance);
      if (side === 'left') tips.x = offset;
      else if (side === 'right') tips.x = width - offset - tips.width;
      else if (side === 'top') tips.y = offset;
      else if (side === 'bottom') tips.y = height - offset - tips.height;
    }
  }
  /** Finds a position at which the text covers neither the cutout nor anything that can be tapped. */
  private findTextY(cutout: Rect | null): number {
    const defaultY = Math.round(this._ui.height * DEFAULT_TEXT_Y);
    const freeY = this.isBlocking ? undefined : this.findFreeY(defaultY);
    if (freeY !== undefined) return freeY;
    if (!cutout) return defaultY;
    const aboveCutout = cutout.y - this._ui.sp_tips.height - TEXT_GAP_PX;
    const belowCutout = cutout.y + cutout.height + TEXT_GAP_PX;
    if (defaultY <= aboveCutout || defaultY >= belowCutout) return defaultY;
    return aboveCutout > TEXT_GAP_PX ? aboveCutout : belowCutout;
  }
  /** Finds the position closest above `maxY` at which the text covers nothing that can be tapped. */
  private findFreeY(maxY: number): number | undefined {
    const { x: left, width, height: textHeight } = this._ui.sp_tips;
    const tapAreas = findTapAreas(LayerManager.instance.stage).filter(
      (area) => area.x < left + width && area.x + area.width > left,
    );
    for (let textY = maxY; textY > 0; textY--) {
      const isFree = tapAreas.every(({ y, height }) => textY >= y + height || textY + textHeight <= y);
      if (isFree) return textY;
    }
    return undefined;
  }

  private onDown({ data }: AppEvent<{ stageX: number; stageY: number }>): void {
    if (!this._content) return;
    const point = { x: data.stageX, y: data.stageY };
    const { target, onPress } = this._content;
    if (!target) {
      // The first tap completes the text.
      if (!this.showFullText()) onPress(point);
      return;
    }
    // The margin of the cutout belongs to the target, also for a drag that starts there.
    const targetRect = getStageRect(target);
    if (containsPoint(withMargin(targetRect, CUTOUT_MARGIN_PX), point))
      onPress(closestPointIn(targetRect, point));
  }
  /**
   * Returns whether a tap ends a step that doesn't darken the screen. A tap outside of the target first completes the
   * text.
   */
  handleTap(point: Point): boolean {
    const target = this._content?.target;
    if (target && containsPoint(getStageRect(target), point)) return true;
    return !this.showFullText();
  }
  /** Shows the rest of the text immediately. Returns false if it was already complete. */
  private showFullText(): boolean {
    return PrinterUtil.donePrinter(this._typewriterId);
  }
}
