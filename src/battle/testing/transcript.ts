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

/** Names of objects without an ID, such as avatars. */
const namesByObject = new WeakMap<object, string>();

function formatObject(info: SceneObjectInfo<any>): string {
  if (info.type === SceneObjectType.avatarView)
    return `view of #${(info as SceneAvatarViewInfo).ownerRoleId} at ${format(info.getPosition())}+${info.deepOffset}`;
  const kind = info.type === SceneObjectType.role ? '#' : 'item';
  return `${kind}${info.id}`;
}
/** Returns an empty string for missing values, functions, and objects without a text. */
function format(value: any): string {
  if (typeof value === 'number') return String(Math.round(value * 100) / 100);
  if (typeof value === 'string' || typeof value === 'boolean') return String(value);
  if (typeof value !== 'object' || value === null) return '';
  if (namesByObject.has(value)) return namesByObject.get(value)!;
  if (isSceneObject(value)) return formatObject(value.getInfo());
  if (value instanceof SceneObjectInfo) return formatObject(value);
  if (value instanceof SceneRoleSkillInfo) return `skill${value.skillId}`;
  if (value instanceof BattleBuff) return `buff${value.getBuffInfo()?.defineId}×${value.composeTimes}`;
  if (value instanceof PropertyComplexInfo) return `${value.propKey}:${value.value}`;
  if (Array.isArray(value)) return `[${value.map(format).join(' ')}]`;
  if (Number.isFinite(value.x)) return `${format(value.x)},${format(value.y)}`;
  return isPlain(value) ? `{${formatFields(formatAll(value), {})}}` : '';
}
const isPlain = (value: any): value is object => Object.getPrototypeOf(value ?? 0) === Object.prototype;
/** Formats all fields, including those of nested objects. Omits objects whose ID is another field. */
function formatAll(data: object, fields: Fields = {}): Fields {
  for (const [key, value] of Object.entries(data)) {
    if (TEXT_KEYS.test(key)) continue;
    if (isPlain(value) && !namesByObject.has(value)) formatAll(value, fields);
    else if (!(`${key}Id` in data)) fields[key] = key.endsWith('RoleId') ? `#${value}` : format(value);
  }
  return fields;
}
/** True if a field with this text needn't be listed. */
const isDefault = (text: string | undefined): boolean => /^(|0|false|\[\]|undefined)$/.test(text ?? '');
/** Lists the fields that differ from `previous`. */
const formatFields = (fields: Fields, previous: Fields): string =>
  Object.entries(fields)
    .filter(([key, text]) => text !== previous[key] && !(isDefault(text) && isDefault(previous[key])))
    .map(([key, text]) => (SUBJECT_KEYS.test(key) ? text : `${key}=${text}`))
    .join(' ');

function describeRole(info: SceneRoleInfo): Fields {
  const flags = Object.entries(info.getBuffState()).filter(([, flag]) => flag?.isLock?.());
  const { hp, z, lockTargetId: target, animState: anim, canUseSkill, manualCtrl } = info;
  const looksLeft = info.getVelocity().x < 0;
  const fields = { hp, z, target, anim, canUseSkill, manualCtrl, looksLeft };
  return { ...formatAll(fields), is: flags.map(([name]) => name).join('+') };
}

export class BattleTranscript {
  readonly lines: string[] = [];
  /** Number of events that are being handled. */
  private _depth = 0;
  private _tick = 0;
  private readonly _fieldsByType: Record<string, Fields> = {};
  /** Last recorded fields by event data. */
  private readonly _fieldsByData = new WeakMap<object, Fields>();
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
      toDisplayY: (y: number) => y / 2,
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
    if (!isPlain(data)) return format(data);
    const fields = formatAll(data);
    const { [type]: lastOfType = {} } = this._fieldsByType;
    const previous =
      this._fieldsByData.get(data) ??
      Object.fromEntries(Object.entries(lastOfType).filter(([key]) => !ROLE_KEYS.test(key)));
    this._fieldsByData.set(data, fields);
    this._fieldsByType[type] = fields;
    return formatFields(fields, previous);
  }

  write(subject: string, ...values: unknown[]): void {
    this.lines.push([' '.repeat(this._depth) + subject, ...values.map(format)].join(' ').trimEnd());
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
      const name = formatObject(info);
      const previous = this._fieldsByObject.get(name) ?? {};
      const { x, y } = info.getPosition();
      const { at, dir, speed } = previous;
      const movement =
        recordsPosition || !at
          ? { at: `${format(x)},${format(y)}`, dir: format(info.dir), speed: format(info.speed) }
          : { at, dir, speed };
      const current = { ...movement, ...fields };
      this._fieldsByObject.set(name, current);
      const text = formatFields(current, previous);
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
