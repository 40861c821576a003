import type { AppEvent } from '../../../base/events';
import { getTimer } from '../../../base/getTimer';
import { PLAYER } from '../../../battle/define/camps';
import type { DamageInfo } from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { ImageNode } from '../../../engine/display/imageNode';
import { Node } from '../../../engine/display/node';
import { AssetManager, type AssetWrapper } from '../../../framework/assets/assetManager';
import { Tween } from '../../../framework/utils/tween';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { BattleViewPlugin } from '../viewPlugin';
import { type GlyphMap, TextureText } from './textureText';

interface NumberStyle {
  /** The digits over a role of the player, and over one of the enemy. */
  own: GlyphMap;
  enemy: GlyphMap;
  spacing: number;
  /** Pixels above the role. */
  rise: number;
  style: (text: TextureText) => Tween;
}

const riseTween = (text: TextureText): Tween =>
  Tween.get(text)
    .to({ y: text.y - 36 }, 270)
    .to({ y: text.y - 72, alpha: 0.1 }, 180);
const popTween = (text: TextureText): Tween =>
  Tween.get(text)
    .to({ scaleX: 1.4, scaleY: 1.4 }, 60)
    .to({ scaleX: 1, scaleY: 1 }, 60)
    .wait(150)
    .to({ y: text.y - 54, alpha: 0.1 }, 150);
const growTween = (text: TextureText): Tween =>
  Tween.get(text)
    .set({ scaleX: 0.7, scaleY: 0.7 })
    .to({ scaleX: 0.85, scaleY: 0.85, y: text.y - 12 }, 90)
    .to({ scaleX: 1, scaleY: 1, alpha: 0.9, y: text.y - 24 }, 90)
    .to({ alpha: 0.1, y: text.y - 44 }, 180);

const sameForBoth = (glyphs: GlyphMap) => ({ own: glyphs, enemy: glyphs });
const NUMBER_STYLES = {
  critical: {
    own: { prefix: 'critical', '.': 'criticaldot' },
    enemy: { prefix: 'enemycri', '.': 'enemycridot' },
    spacing: -2,
    rise: 80,
    style: popTween,
  },
  normal: {
    own: { prefix: 'backup', '.': 'backupdot' },
    enemy: { prefix: 'battleatk', '.': 'battleatk' },
    spacing: -4,
    rise: 70,
    style: riseTween,
  },
  miss: { ...sameForBoth({ prefix: 'battlemiss' }), spacing: -4, rise: 70, style: riseTween },
  defense: { ...sameForBoth({ prefix: 'battledefense' }), spacing: -4, rise: 70, style: riseTween },
  heal: {
    ...sameForBoth({ prefix: 'battlecure', '.': 'battlecuredot' }),
    spacing: -2,
    rise: 70,
    style: growTween,
  },
} satisfies Record<string, NumberStyle>;

/** A new number takes the first of these places, in half widths and lines, that no other one covers. */
const NUMBER_OFFSETS: readonly (readonly [x: number, y: number])[] = [
  [0, 0],
  [1.2, 0.4],
  [-1.2, 0.4],
  [0, -1.1],
];
const LINE_HEIGHT = 27;
/** Two numbers in a line must not read as one. */
const MIN_GAP = 8;
const FADED_ALPHA = 0.6;
/** Numbers stay between these two on the stage. At the left the bar of the next offer would hide digits. */
const STAGE_BOUNDS = { left: 34, right: 636 };
/** On the field the title hides what is above this. Numbers there are left out, or all would stand on one line. */
const MIN_Y = 100;
/** At the right three buttons hang further down, and numbers rise. */
const BUTTON_AREA = { left: 440, bottom: 155 };

/** Bursts of blows show this many numbers at once; more could not be read. */
const MAX_NUMBERS = 24;
/** Blows on one target within this time share a number, which shows their sum. */
const MERGE_MS = 300;

/** A blow that hits many of the player's figures at once is told by so many numbers. */
const MAX_PER_HIT = 2;

interface Sum {
  kind: 'critical' | 'normal';
  value: number;
  since: number;
  text: TextureText | null;
}
const TEN_THOUSAND = 1e4;
const inTenths = (value: number): string => String(Math.round(value * 10) / 10);
/** Large numbers are written shorter than elsewhere, as "1.2万" or "22万": they would hide the fight. */
const formatShort = (value: number): string => {
  if (value < TEN_THOUSAND) return inTenths(value);
  const shown = value / TEN_THOUSAND;
  return `${shown < 10 ? inTenths(shown) : Math.round(shown)}万`;
};
const charsOf = (kind: keyof typeof NUMBER_STYLES, value: number): string =>
  kind === 'critical' ? `#${formatShort(value)}` : formatShort(value);
type Notice = Partial<DamageInfo> & { targetRole: BattleSceneRole; noShow?: boolean };

/** Numbers fly up from every blow and heal. */
export class SceneRoleDamageNumberPlugin extends BattleViewPlugin {
  private _atlas: AssetWrapper | null = null;
  private readonly _container = new Node();
  private readonly _free: TextureText[] = [];
  private readonly _letters = new Map<string, ImageNode[]>();
  private readonly _flying: TextureText[] = [];
  private readonly _sums = new WeakMap<BattleSceneRole, Sum>();
  /** How many numbers a striker has had lately, by his id. */
  private readonly _told = new Map<number, { since: number; count: number }>();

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
        super.onActive();
      },
      null,
      'atlas',
    );
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('RE_heal', this.onHeal, this);
    this.dispatcher[method]('RDE_damageMiss', this.onMiss, this);
  }

  private onDamage({ data }: AppEvent<Notice>): void {
    const { noShow, isDefense, reason = 0, isCritical, causeDamage, damage, targetRole, sourceRoleId } = data;
    // Who blows himself up gets no number.
    if (noShow || sourceRoleId === targetRole.getInfo().id) return;
    if (isDefense) this.showWord('defense', targetRole);
    else if (reason > 0)
      this.strike(isCritical ? 'critical' : 'normal', targetRole, causeDamage || damage, sourceRoleId);
  }
  private onHeal({ data }: AppEvent<Notice>): void {
    const { noShow, reason = 0, damage, targetRole } = data;
    if (!noShow && reason > 0) this.show('heal', targetRole, Math.abs(damage ?? 0));
  }
  private onMiss({ data }: AppEvent<Notice>): void {
    if (!data.noShow) this.showWord('miss', data.targetRole);
  }

  /** What comes soon after another blow on the same target is added to its number. */
  private strike(
    kind: Sum['kind'],
    role: BattleSceneRole,
    value: number | undefined,
    source: number | undefined,
  ): void {
    if (value === undefined || !Number.isFinite(value)) return;
    const now = getTimer();
    const last = this._sums.get(role);
    if (!last || now - last.since > MERGE_MS) {
      const text = this.isNews(role, source ?? 0, now) ? this.show(kind, role, value) : null;
      this._sums.set(role, { kind, value, since: now, text });
      return;
    }
    last.value += value;
    if (kind === 'critical' && last.kind === 'normal') {
      if (last.text) this.land(last.text);
      last.kind = kind;
      last.text = this.show(kind, role, last.value);
    } else if (last.text) this.write(last.text, last.kind, role, charsOf(last.kind, last.value));
  }
  private isNews(role: BattleSceneRole, source: number, now: number): boolean {
    if (role.getInfo().campId !== PLAYER) return true;
    const last = this._told.get(source);
    if (last && now - last.since <= MERGE_MS) return ++last.count <= MAX_PER_HIT;
    this._told.set(source, { since: now, count: 1 });
    return true;
  }
  private showWord(kind: keyof typeof NUMBER_STYLES, role: BattleSceneRole): void {
    this.draw(kind, role, role.getInfo().campId === PLAYER ? '1' : '0');
  }
  private show(
    kind: keyof typeof NUMBER_STYLES,
    role: BattleSceneRole,
    value: number | undefined,
  ): TextureText | null {
    return value === undefined || !Number.isFinite(value)
      ? null
      : this.draw(kind, role, charsOf(kind, value));
  }
  private write(
    text: TextureText,
    kind: keyof typeof NUMBER_STYLES,
    role: BattleSceneRole,
    chars: string,
  ): void {
    const { own, enemy, spacing }: NumberStyle = NUMBER_STYLES[kind];
    text.updateText(chars, role.getInfo().campId === PLAYER ? own : enemy, spacing, 1, 1);
    this.keepInSight(text);
  }
  private keepInSight(text: TextureText): void {
    const half = text.totalWidth / 2;
    text.x = Math.min(STAGE_BOUNDS.right - half, Math.max(STAGE_BOUNDS.left + half, text.x));
  }
  private draw(kind: keyof typeof NUMBER_STYLES, role: BattleSceneRole, chars: string): TextureText | null {
    if (!this.ui.isHelperEnabled || !this._atlas || this._flying.length >= MAX_NUMBERS) return null;
    const { rise, style }: NumberStyle = NUMBER_STYLES[kind];
    const info = role.getInfo();
    const text = this._free.pop() ?? new TextureText(this._atlas, this._letters);
    this.write(text, kind, role, chars);
    const { x, y } = info.getPosition();
    // Figures that stand in each other's way are shown beside their place.
    const figure = info.isHouse ? null : (role.getAvatarProxy()?.getContainer() as Node | null);
    this.ui.updateSceneEffectPos(text, x, (info.isHouse ? y : this.ui.getViewLogicY(y)) - rise);
    if (figure && !figure.destroyed) this.ui.placeOver(text, figure.x, figure.y - rise);
    if (info.isHouse) text.y = Math.max(this.fieldTop + MIN_Y, text.y);
    this.keepInSight(text);
    if (this.isCovered(text) || (!this.findPlace(text) && kind !== 'critical' && kind !== 'heal')) {
      this._free.push(text);
      return null;
    }
    this._container.addChild(text);
    this._flying.push(text);
    style(text).call(() => this.land(text));
    return text;
  }
  private land(text: TextureText): void {
    Tween.removeTweens(text);
    this._flying.splice(this._flying.indexOf(text), 1);
    text.removeFromParent();
    text.alpha = text.scaleX = text.scaleY = 1;
    if (this.hasDisposed()) text.destroy();
    else this._free.push(text);
  }
  private get fieldTop(): number {
    return this.ui.getSceneUI().y;
  }
  /** Whether the title or the buttons hide a number. */
  private isCovered({ x, y, totalWidth }: TextureText): boolean {
    const below = y - this.fieldTop;
    return below < MIN_Y || (below < BUTTON_AREA.bottom && x + totalWidth / 2 > BUTTON_AREA.left);
  }

  /** Puts a number beside those that are still bright. False without room: of many blows at once only some are told. */
  private findPlace(text: TextureText): boolean {
    const half = text.totalWidth / 2;
    const { x, y } = text;
    const isTaken = ([right, down]: readonly [number, number]): boolean =>
      x + (right - 1) * half < STAGE_BOUNDS.left ||
      x + (right + 1) * half > STAGE_BOUNDS.right ||
      this._flying.some(
        (other) =>
          other.alpha > FADED_ALPHA &&
          Math.abs(other.x - x - right * half) < other.totalWidth / 2 + half + MIN_GAP &&
          Math.abs(other.y - y - down * LINE_HEIGHT) < LINE_HEIGHT * 0.85,
      );
    const place = NUMBER_OFFSETS.find((each) => !isTaken(each));
    if (!place) return false;
    text.x += place[0] * half;
    text.y += place[1] * LINE_HEIGHT;
    return true;
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    super.dispose();
    this._atlas?.dispose();
    for (const text of this._free) text.destroy();
    this._free.length = 0;
  }
}
