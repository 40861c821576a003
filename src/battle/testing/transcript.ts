// Records everything that happens in a battle as text, to compare it with a reviewed file. Example:
//
//   RDE_skillDirectDamage sourceRoleId=#1 targetRoleId=#-1 damage=23   event with its data
//    RE_roleDamage finalDeltHp=-16                                     event that it has caused
//   → RDE_skillDirectDamage retLostHp=16                               data that its handlers have changed
//   2: #-1 hp=984; #-4 anim=3                                          changes of the roles in tick 2
//
// Only differences are recorded: from the last event with the same data or of the same type, and from the last tick.

import { PropertyComplexInfo } from '../core/prop/propertyComplexInfo';
import { BattleModelBase } from '../core/scene/battleModel';
import type { BattleScene } from '../core/scene/battleScene';
import type { AvatarAnimator, AvatarContainer, AvatarProxy } from '../define/avatar/avatarProxy';
import type { AvatarBackend } from '../define/avatar/avatarProxyFactory';
import type { XY } from '../define/geometry/mathUtil';
import type { SceneAvatarViewInfo } from '../define/info/sceneAvatarViewInfo';
import { SceneObjectInfo, SceneObjectType } from '../define/info/sceneObjectInfo';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import { isSceneObject } from '../define/object/sceneObjects';
import { BattleBuff } from '../model/battleBuff';

/** Positions of moving objects are only recorded in every fourth tick. */
const POSITION_TICKS = 4;
/** Number of ticks after which clips of the test view end. */
const CLIP_TICKS = 5;

/** Fields with the object that an event is about. */
const SUBJECT_KEYS = /^(sceneRole|item)(Id)?$|^battleBuff$/;
/** Fields that are always recorded. Others only if they differ from the previous event of the same type. */
const ROLE_KEYS = /Role(Id)?$/;

/** Texts for players in rows of tables. */
const TEXT_KEYS = /^(name|des\d?|dialogue)$/;

type Fields = Record<string, string>;

/** Names of the test view's objects, which have no ID. */
const namesByObject = new WeakMap<object, string>();

/** Returns "#-1" for a role, "item7" for a bullet or snare. */
function nameObject(info: SceneObjectInfo<any>): string {
  if (info.type === SceneObjectType.role) return `#${info.id}`;
  if (info.type !== SceneObjectType.avatarView) return `item${info.id}`;
  const { ownerRoleId } = info as SceneAvatarViewInfo;
  return `view of #${ownerRoleId} at ${toText(info.getPosition())}+${info.deepOffset}`;
}
/**
 * Returns a text such as "1.25", "300,500" or "[#1 #2]", or an empty string for missing values, functions, and objects
 * without a text.
 */
function toText(value: any): string {
  if (typeof value === 'number') return String(Math.round(value * 100) / 100);
  if (typeof value === 'string' || typeof value === 'boolean') return String(value);
  if (typeof value !== 'object' || value === null) return '';
  if (namesByObject.has(value)) return namesByObject.get(value)!;
  if (isSceneObject(value)) return nameObject(value.getInfo());
  if (value instanceof SceneObjectInfo) return nameObject(value);
  if (value instanceof SceneRoleSkillInfo) return `skill${value.skillId}`;
  if (value instanceof BattleBuff) return `buff${value.getBuffInfo()?.defineId}×${value.composeTimes}`;
  if (value instanceof PropertyComplexInfo) return `${value.propKey}:${value.value}`;
  if (Array.isArray(value)) return `[${value.map(toText).join(' ')}]`;
  if (Number.isFinite(value.x)) return `${toText(value.x)},${toText(value.y)}`;
  if (isPlain(value)) return `{${listChanges(collectFields(value), /* previous */ {})}}`;
  return '';
}
const isPlain = (value: any): value is object => Object.getPrototypeOf(value ?? 0) === Object.prototype;
/** Returns the texts of all fields, including those of nested objects: { targetRoleId: '#-1', damage: '23' }. */
function collectFields(data: object, fields: Fields = {}): Fields {
  for (const [key, value] of Object.entries(data)) {
    if (TEXT_KEYS.test(key)) continue;
    if (isPlain(value) && !namesByObject.has(value)) {
      collectFields(value, fields);
      continue;
    }
    // `targetRoleId` makes `targetRole` needless.
    const hasIdField = `${key}Id` in data;
    if (!hasIdField) fields[key] = key.endsWith('RoleId') ? `#${value}` : toText(value);
  }
  return fields;
}
/** Changes between these texts aren't listed. */
const isDefault = (text: string | undefined): boolean => /^(|0|false|\[\]|undefined)$/.test(text ?? '');
/** Lists the fields that differ from `previous`, such as "#1 damage=23 isCritical=true". */
function listChanges(fields: Fields, previous: Fields): string {
  const hasChanged = (key: string): boolean => {
    if (fields[key] === previous[key]) return false;
    return !isDefault(fields[key]) || !isDefault(previous[key]);
  };
  return Object.keys(fields)
    .filter(hasChanged)
    .map((key) => (SUBJECT_KEYS.test(key) ? fields[key] : `${key}=${fields[key]}`))
    .join(' ');
}

function describeRole(info: SceneRoleInfo): Fields {
  const flags = Object.entries(info.getBuffState()).filter(([, flag]) => flag?.isLock?.());
  const { hp, z, lockTargetId: target, animState: anim, canUseSkill, manualCtrl } = info;
  const looksLeft = info.getVelocity().x < 0;
  const fields = { hp, z, target, anim, canUseSkill, manualCtrl, looksLeft };
  return { ...collectFields(fields), is: flags.map(([name]) => name).join('+') };
}

export class BattleTranscript {
  readonly lines: string[] = [];
  /** Number of events that are being handled. */
  private _depth = 0;
  private _tick = 0;
  // The last recorded fields. Only changes from them are written.
  /** By event data, which handlers change and may fire again. */
  private readonly _fieldsByData = new WeakMap<object, Fields>();
  /** By event type, for events with new data. */
  private readonly _fieldsByType: Record<string, Fields> = {};
  /** By name of the role, bullet or snare, for `recordTick`. */
  private readonly _fieldsByObject = new Map<string, Fields>();
  /** Functions that advance the clips of the avatars by one tick. */
  private readonly _clipUpdates: (() => void)[] = [];
  private readonly _avatarCountsByPath = new Map<string, number>();

  /** Returns a view that records how the battle uses it. Pass it to `setAvatarBackend`, and `uiModel` to the battle. */
  createView(): { backend: AvatarBackend; uiModel: BattleModelBase } {
    const backend: AvatarBackend = {
      proxy: ({ path }) => this.createAvatar(path),
      avatar: ({ path }) => this.createAvatar(path),
    };
    const model = Object.assign(new BattleModelBase('uiModel'), {
      isHelperEnabled: true,
      toDisplayPosition: ({ x, y }: XY) => ({ x, y: y / 2 }),
    });
    for (const method of [
      'addUIView',
      'addBattleSceneView',
      'updateSceneItemPos',
      'centerOnScreen',
      'addGridObject',
    ])
      Object.assign(model, { [method]: (...values: unknown[]) => this.write(`view.${method}`, ...values) });
    return { backend, uiModel: model };
  }

  /** Records all events of the battle, except those whose names match `ignored`. */
  attach({ dispatcher }: BattleScene, ignored = /^CE_/): void {
    const fire = dispatcher.dispatchEventWith.bind(dispatcher);
    // These events are only fired if they have listeners.
    for (const event of ['RE_rolePropChange', 'RE_roleHpMpChange'] as const) dispatcher.on(event, () => {});
    const record = (type: string, data: unknown = null): void => {
      if (ignored.test(type)) {
        fire(type, data);
        return;
      }
      this.write(type, this.formatEvent(type, data));
      this._depth++;
      fire(type, data);
      this._depth--;
      const result = this.formatEvent(type, data);
      if (result) this.write(`→ ${type}`, result);
    };
    dispatcher.dispatchEventWith = record;
  }
  /**
   * Formats the fields that have changed since the last event with the same data, or since the last event of the type.
   */
  private formatEvent(type: string, data: unknown): string {
    if (!isPlain(data)) return toText(data);
    const fields = collectFields(data);
    const previous = this._fieldsByData.get(data) ?? this.getLastFields(type);
    this._fieldsByData.set(data, fields);
    this._fieldsByType[type] = fields;
    return listChanges(fields, previous);
  }
  /** Returns the fields of the last event of this type. Roles are omitted, so that they are always recorded. */
  private getLastFields(type: string): Fields {
    const fields = Object.entries(this._fieldsByType[type] ?? {});
    return Object.fromEntries(fields.filter(([key]) => !ROLE_KEYS.test(key)));
  }

  write(subject: string, ...values: unknown[]): void {
    this.lines.push([' '.repeat(this._depth) + subject, ...values.map(toText)].join(' ').trimEnd());
  }

  /**
   * Records the changes of all roles, bullets and snares. Call it after each tick. If `isSilent`, it only stores their
   * state for the next call.
   */
  recordTick({ battleModel }: BattleScene, isSilent = false): void {
    for (const updateClip of this._clipUpdates) updateClip();
    const recordsPosition = this._tick++ % POSITION_TICKS === 0;
    const changes: string[] = [];
    const compare = (info: SceneObjectInfo<any>, fields: Fields): void => {
      const name = nameObject(info);
      const previous = this._fieldsByObject.get(name) ?? {};
      const current = { at: previous.at, dir: previous.dir, speed: previous.speed, ...fields };
      if (recordsPosition || !previous.at) {
        const { x, y } = info.getPosition();
        current.at = `${toText(x)},${toText(y)}`;
        current.dir = toText(info.dir);
        current.speed = toText(info.speed);
      }
      this._fieldsByObject.set(name, current);
      const text = listChanges(current, previous);
      if (text) changes.push(`${name} ${text}`);
    };
    battleModel.getModel('roleModel').traversalRoles((role) => {
      compare(role.getInfo(), describeRole(role.getInfo()));
    }, /* aliveOnly */ false);
    battleModel.getModel('itemModel').forEachItem((item) => {
      compare(item.getInfo(), {});
    });
    if (changes.length > 0 && !isSilent) this.lines.push(`${this._tick}: ${changes.join('; ')}`);
  }

  private createAvatar(path: string): AvatarProxy {
    const count = (this._avatarCountsByPath.get(path) ?? 0) + 1;
    this._avatarCountsByPath.set(path, count);
    const name = `${path.replace(/\.json$/, '')}${count > 1 ? `(${count})` : ''}`;
    const record = (method: string, ...values: unknown[]): void => this.write(`${name}.${method}`, ...values);
    /** Records all values that are assigned to the object. */
    const recordAssignments = <T extends object>(target: T): T =>
      new Proxy(target, {
        set: (object, key, value) => {
          if ((object as any)[key] !== value) record(`${String(key)} =`, value);
          return Reflect.set(object, key, value);
        },
      });
    const container = recordAssignments<AvatarContainer>({
      visible: true,
      alpha: 1,
      scaleX: 1,
      scaleY: 1,
      rotation: 0,
      anchorOffsetX: 0,
      anchorOffsetY: 0,
      destroyed: false,
    });
    namesByObject.set(container, name);
    let isDisposed = false;
    let isTicked = false;
    let remainingTicks = 0;
    let onEnd: (() => void) | null = null;
    const start = (method: string, ...values: unknown[]): void => {
      record(method, ...values);
      remainingTicks = CLIP_TICKS;
    };
    const animator = recordAssignments<AvatarAnimator>({
      loop: false,
      playSpeed: 1,
      animName: null,
      play: () => record('play'),
      stop: () => record('stop'),
      fadeTo: (...values) => start('fadeTo', ...values),
      resetAnim: (clip) => start('resetAnim', clip),
      setMixedColor: (color) => record('setMixedColor', color),
      setSize: (width, height) => record('setSize', width, height),
      tick() {},
      setPlayCallback: (callback) => void (onEnd = callback),
    });
    const avatar: AvatarProxy = {
      getAnimator: () => animator,
      getContainer: () => container,
      setLayerVis: (...values) => record('setLayerVis', ...values),
      addChildToLayer: (...values) => record('addChildToLayer', ...values),
      // Only the first tick is recorded.
      tick(dt) {
        if (!isTicked) record('tick', dt);
        isTicked = true;
      },
      dispose() {
        isDisposed = true;
        record('dispose');
      },
      hasDisposed: () => isDisposed,
    };
    namesByObject.set(avatar, name);
    this._clipUpdates.push(() => {
      if (remainingTicks > 0 && !animator.loop && --remainingTicks === 0) onEnd?.();
    });
    return avatar;
  }
}
