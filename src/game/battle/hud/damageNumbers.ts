import type { AppEvent } from '../../../base/events';
import { getTimer } from '../../../base/getTimer';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { type DamageInfo, hasDamageReason } from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { ImageNode } from '../../../engine/display/imageNode';
import { Node } from '../../../engine/display/node';
import { AssetManager, type AssetWrapper } from '../../../framework/assets/assetManager';
import { Tween } from '../../../framework/utils/tween';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { BattleViewPlugin, findNode } from '../viewPlugin';
import { Align, type GlyphMap, TextureText } from './textureText';

interface NumberStyle {
  /** Glyphs for roles of the player, and for enemies. */
  ownGlyphs: GlyphMap;
  enemyGlyphs: GlyphMap;
  spacing: number;
  /** Distance above the role, in px. */
  distanceAbove: number;
  animate: (text: TextureText) => Tween;
}

const createRiseTween = (text: TextureText): Tween =>
  Tween.get(text)
    .to({ y: text.y - 36 }, 270)
    .to({ y: text.y - 72, alpha: 0.1 }, 180);
const createPopTween = (text: TextureText): Tween =>
  Tween.get(text)
    .to({ scaleX: 1.4, scaleY: 1.4 }, 60)
    .to({ scaleX: 1, scaleY: 1 }, 60)
    .wait(150)
    .to({ y: text.y - 54, alpha: 0.1 }, 150);
const createGrowTween = (text: TextureText): Tween =>
  Tween.get(text)
    .set({ scaleX: 0.7, scaleY: 0.7 })
    .to({ scaleX: 0.85, scaleY: 0.85, y: text.y - 12 }, 90)
    .to({ scaleX: 1, scaleY: 1, alpha: 0.9, y: text.y - 24 }, 90)
    .to({ alpha: 0.1, y: text.y - 44 }, 180);

const forBothCamps = (glyphs: GlyphMap) => ({ ownGlyphs: glyphs, enemyGlyphs: glyphs });
const NUMBER_STYLES = {
  critical: {
    ownGlyphs: { prefix: 'critical', '.': 'criticaldot' },
    enemyGlyphs: { prefix: 'enemycri', '.': 'enemycridot' },
    spacing: -2,
    distanceAbove: 80,
    animate: createPopTween,
  },
  normal: {
    ownGlyphs: { prefix: 'backup', '.': 'backupdot' },
    // The texture of this decimal point has the name of the prefix.
    enemyGlyphs: { prefix: 'battleatk', '.': 'battleatk' },
    spacing: -4,
    distanceAbove: 70,
    animate: createRiseTween,
  },
  miss: {
    ...forBothCamps({ prefix: 'battlemiss' }),
    spacing: -4,
    distanceAbove: 70,
    animate: createRiseTween,
  },
  defense: {
    ...forBothCamps({ prefix: 'battledefense' }),
    spacing: -4,
    distanceAbove: 70,
    animate: createRiseTween,
  },
  heal: {
    ...forBothCamps({ prefix: 'battlecure', '.': 'battlecuredot' }),
    spacing: -2,
    distanceAbove: 70,
    animate: createGrowTween,
  },
} satisfies Record<string, NumberStyle>;
type NumberKind = keyof typeof NUMBER_STYLES;

/** Offsets for new numbers, in half widths and lines. The first one without an overlap is used. */
const NUMBER_OFFSETS: readonly (readonly [x: number, y: number])[] = [
  [0, 0],
  [1.2, 0.4],
  [-1.2, 0.4],
  [0, -1.1],
];
const LINE_HEIGHT_PX = 27;
/** Minimum vertical distance. Digits are slightly lower than a line. */
const MIN_LINE_DISTANCE_PX = LINE_HEIGHT_PX * 0.85;
/** Minimum distance between numbers in a line, so that they aren't read as one. */
const MIN_GAP_PX = 8;
/** Numbers below this opacity may be covered by new ones. */
const FADED_ALPHA = 0.6;
/** Horizontal limits on the stage. Further left, the progress bar of the next offer would hide digits. */
const STAGE_BOUNDS = { left: 34, right: 636 };
/**
 * Top limit on the battlefield, below the title. Numbers above it are omitted, because moving them would stack them
 * all in one line.
 */
const MIN_Y = 100;
/** Area of the buttons at the top right, with space for numbers to rise. Numbers in it are omitted. */
const BUTTON_AREA = { left: 440, bottom: 155 };

/** Maximum number of visible numbers. More would be illegible. */
const MAX_NUMBERS = 24;
/** Hits on the same target within this time share a number, which shows their sum. */
const MERGE_MS = 300;

/** An attack that hits several roles of the player simultaneously shows at most this many numbers. */
const MAX_NUMBERS_PER_ATTACK = 2;

/** Number that shows the sum of recent hits on a target. */
interface DamageSum {
  kind: 'critical' | 'normal';
  value: number;
  startTime: number;
  /** Null if the number isn't shown. */
  text: TextureText | null;
}
const TEN_THOUSAND = 1e4;
const roundToTenths = (value: number): string => String(Math.round(value * 10) / 10);
/** Formats numbers as "1.2万" or "22万", shorter than elsewhere, because longer ones would hide the battle. */
const formatShort = (value: number): string => {
  if (value < TEN_THOUSAND) return roundToTenths(value);
  const tenThousands = value / TEN_THOUSAND;
  return `${tenThousands < 10 ? roundToTenths(tenThousands) : Math.round(tenThousands)}万`;
};
/** "#" is the icon of critical hits in the battle font. */
const formatNumber = (kind: NumberKind, value: number): string =>
  kind === 'critical' ? `#${formatShort(value)}` : formatShort(value);
type DamageEvent = Partial<DamageInfo> & { targetRole: BattleSceneRole; noShow?: boolean };

/** Shows rising numbers for damage and healing, and words for blocked and missed attacks. */
export class SceneRoleDamageNumberPlugin extends BattleViewPlugin {
  private _atlas: AssetWrapper | null = null;
  private readonly _container = new Node();
  private readonly _pool: TextureText[] = [];
  private readonly _glyphs = new Map<string, ImageNode[]>();
  private readonly _visibleNumbers: TextureText[] = [];
  private readonly _damageSums = new WeakMap<BattleSceneRole, DamageSum>();
  /** Number of recently shown numbers, by role ID of the attacker. */
  private readonly _recentCounts = new Map<number, { startTime: number; count: number }>();

  override onActive(): void {
    const { pathHandler } = this.getEnterParam();
    const font = ImagePathUtils.getBattleFontPath();
    const path = pathHandler ? pathHandler(font) : font;
    AssetManager.instance.loadAsset(
      path,
      () => {
        if (this.hasDisposed()) return;
        this._atlas = AssetManager.instance.getAssetWrapper(path);
        this.ui.addUIView('aboveScene', this._container);
        super.onActive(); // Starts listening when the font has loaded.
      },
      /* thisArg */ null,
      'atlas',
    );
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('RE_heal', this.onHeal, this);
    this.dispatcher[method]('RDE_damageMiss', this.onMiss, this);
  }

  private onDamage({ data }: AppEvent<DamageEvent>): void {
    const { noShow, isDefense, reason, isCritical, causeDamage, damage, targetRole, sourceRoleId } = data;
    // Roles that blow themselves up get no number.
    if (noShow || sourceRoleId === targetRole.getInfo().id) return;
    if (isDefense) this.showWord('defense', targetRole);
    else if (hasDamageReason(reason))
      // Unlike `damage`, `causeDamage` isn't limited to the target's remaining hit points.
      this.addDamage(isCritical ? 'critical' : 'normal', targetRole, causeDamage ?? damage, sourceRoleId);
  }
  private onHeal({ data }: AppEvent<DamageEvent>): void {
    const { noShow, reason, damage, targetRole } = data;
    if (!noShow && hasDamageReason(reason)) this.showNumber('heal', targetRole, Math.abs(damage ?? 0));
  }
  private onMiss({ data }: AppEvent<DamageEvent>): void {
    if (!data.noShow) this.showWord('miss', data.targetRole);
  }

  /** Shows the damage of a hit, or adds it to the number of a recent hit on the same target. */
  private addDamage(
    kind: DamageSum['kind'],
    role: BattleSceneRole,
    value: number | undefined,
    sourceRoleId: number | undefined,
  ): void {
    if (value === undefined || !Number.isFinite(value)) return;
    const now = getTimer();
    const recentSum = this._damageSums.get(role);
    if (recentSum && now - recentSum.startTime <= MERGE_MS) {
      this.addToSum(recentSum, kind, role, value);
      return;
    }
    const text = this.tryCountHit(role, sourceRoleId ?? 0, now) ? this.showNumber(kind, role, value) : null;
    this._damageSums.set(role, { kind, value, startTime: now, text });
  }
  /** Adds a hit to a number. A critical hit replaces a normal number by a critical one. */
  private addToSum(sum: DamageSum, kind: DamageSum['kind'], role: BattleSceneRole, value: number): void {
    sum.value += value;
    if (kind === 'critical' && sum.kind === 'normal') {
      if (sum.text) this.removeText(sum.text);
      sum.kind = kind;
      sum.text = this.showNumber(kind, role, sum.value);
    } else if (sum.text) this.updateText(sum.text, sum.kind, role, formatNumber(sum.kind, sum.value));
  }
  /** Counts a hit. Returns false if the attacker has just hit `MAX_NUMBERS_PER_ATTACK` other roles of the player. */
  private tryCountHit(role: BattleSceneRole, sourceRoleId: number, now: number): boolean {
    if (role.getInfo().campId !== PLAYER_CAMP) return true;
    const recentHits = this._recentCounts.get(sourceRoleId);
    if (!recentHits || now - recentHits.startTime > MERGE_MS) {
      this._recentCounts.set(sourceRoleId, { startTime: now, count: 1 });
      return true;
    }
    recentHits.count++;
    return recentHits.count <= MAX_NUMBERS_PER_ATTACK;
  }
  private showWord(kind: NumberKind, role: BattleSceneRole): void {
    // The font contains each word twice: as glyph "1" for roles of the player, and as "0" for enemies.
    this.showText(kind, role, role.getInfo().campId === PLAYER_CAMP ? '1' : '0');
  }
  private showNumber(kind: NumberKind, role: BattleSceneRole, value: number): TextureText | null {
    return Number.isFinite(value) ? this.showText(kind, role, formatNumber(kind, value)) : null;
  }
  /** Replaces the characters of a number, and keeps it on the stage if it has become wider. */
  private updateText(text: TextureText, kind: NumberKind, role: BattleSceneRole, characters: string): void {
    const { ownGlyphs, enemyGlyphs, spacing }: NumberStyle = NUMBER_STYLES[kind];
    text.updateText(
      characters,
      role.getInfo().campId === PLAYER_CAMP ? ownGlyphs : enemyGlyphs,
      spacing,
      Align.CENTER,
      Align.CENTER,
    );
    this.clampToStage(text);
  }
  private clampToStage(text: TextureText): void {
    const halfWidth = text.totalWidth / 2;
    text.x = Math.min(STAGE_BOUNDS.right - halfWidth, Math.max(STAGE_BOUNDS.left + halfWidth, text.x));
  }
  /** Shows a number or word above a role. Returns null if there is no space for it. */
  private showText(kind: NumberKind, role: BattleSceneRole, characters: string): TextureText | null {
    if (this.isInBackground || !this._atlas || this._visibleNumbers.length >= MAX_NUMBERS) return null;
    const { distanceAbove, animate }: NumberStyle = NUMBER_STYLES[kind];
    const text = this._pool.pop() ?? new TextureText(this._atlas, this._glyphs);
    this.updateText(text, kind, role, characters);
    this.placeAbove(text, role, distanceAbove);
    const mayOverlap = kind === 'critical' || kind === 'heal';
    const hasSpace = !this.isCovered(text) && (this.avoidOverlap(text) || mayOverlap);
    if (!hasSpace) {
      this._pool.push(text);
      return null;
    }
    this._container.addChild(text);
    this._visibleNumbers.push(text);
    animate(text).call(() => this.removeText(text));
    return text;
  }
  private placeAbove(text: TextureText, role: BattleSceneRole, distanceAbove: number): void {
    const info = role.getInfo();
    const { x, y } = info.getPosition();
    if (info.isHouse) {
      this.ui.updateSceneEffectPos(text, x, y - distanceAbove);
      text.y = Math.max(this.fieldTop + MIN_Y, text.y);
    } else {
      // In a crowd, characters are drawn next to their positions.
      const character = findNode(role);
      if (character) this.ui.placeAboveField(text, character.x, character.y - distanceAbove);
      else this.ui.updateSceneEffectPos(text, x, this.ui.toDisplayY(y) - distanceAbove);
    }
    this.clampToStage(text);
  }
  private removeText(text: TextureText): void {
    Tween.removeTweens(text);
    this._visibleNumbers.splice(this._visibleNumbers.indexOf(text), 1);
    text.removeFromParent();
    text.alpha = text.scaleX = text.scaleY = 1;
    if (this.hasDisposed()) text.destroy();
    else this._pool.push(text);
  }
  private get fieldTop(): number {
    return this.ui.getSceneUI().y;
  }
  /** Returns true if the title or the buttons would hide the number. */
  private isCovered({ x, y, totalWidth }: TextureText): boolean {
    const fieldY = y - this.fieldTop;
    return fieldY < MIN_Y || (fieldY < BUTTON_AREA.bottom && x + totalWidth / 2 > BUTTON_AREA.left);
  }

  /** Moves a number next to those that are still bright. Returns false if there is no space. */
  private avoidOverlap(text: TextureText): boolean {
    const halfWidth = text.totalWidth / 2;
    for (const [halfWidths, lines] of NUMBER_OFFSETS) {
      const x = text.x + halfWidths * halfWidth;
      const y = text.y + lines * LINE_HEIGHT_PX;
      if (!this.isFree(x, y, halfWidth)) continue;
      text.x = x;
      text.y = y;
      return true;
    }
    return false;
  }
  /** Returns true if a number with its centre at this position is on the stage, and clear of all bright numbers. */
  private isFree(x: number, y: number, halfWidth: number): boolean {
    if (x - halfWidth < STAGE_BOUNDS.left || x + halfWidth > STAGE_BOUNDS.right) return false;
    return !this._visibleNumbers.some(
      (other) =>
        other.alpha > FADED_ALPHA &&
        Math.abs(other.x - x) < other.totalWidth / 2 + halfWidth + MIN_GAP_PX &&
        Math.abs(other.y - y) < MIN_LINE_DISTANCE_PX,
    );
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    super.dispose();
    this._atlas?.dispose();
    for (const text of this._pool) text.destroy();
    this._pool.length = 0;
  }
}
