import { type SceneObjectInfo, SceneObjectType } from '../define/info/sceneObjectInfo';

const TYPE_NAMES: Record<number, string> = {
  [SceneObjectType.role]: 'Roles',
  [SceneObjectType.bullet]: 'Bullets',
  [SceneObjectType.snare]: 'Snares',
};

/**
 * Log of the events in a battle, by kind. Each entry starts with the frame of the event. Two runs of the same battle
 * must create equal logs.
 */
export class RecordTimeLineData {
  readonly recordInfos: Record<string, string[]> = {};

  constructor(private readonly _getFrame: () => number) {}

  // All below is unused so far, meant for rules that log their actions.
  addRandomValue(a: unknown, b: unknown, c: unknown = ''): void {
    this.addEntry('randoms', a, b, c);
  }
  addSceneObjValue(info: SceneObjectInfo): void {
    if (TYPE_NAMES[info.type]) this.addObjectEntry(`add${TYPE_NAMES[info.type]}`, info);
  }
  /** Records the removal of an object. */
  dieSceneObjValue(info: SceneObjectInfo): void {
    if (TYPE_NAMES[info.type]) this.addObjectEntry(`die${TYPE_NAMES[info.type]}`, info);
  }
  /** Records the appearance of a monster. */
  refreshMonster(info: SceneObjectInfo): void {
    this.addObjectEntry('monsterRefresh', info);
  }
  /** Records the appearance of a soldier. */
  refreshServant(info: SceneObjectInfo): void {
    this.addObjectEntry('servantRefresh', info);
  }
  addHeroValue(a: unknown, b: unknown, c: unknown): void {
    this.addEntry('addHero', a, b, c);
  }
  buildRogueCardsValue(cards: readonly { id: number }[], t: unknown): void {
    this.addEntry('buildCards', cards.map(({ id }) => id).join('&'), t);
  }
  useRogueCardValue(a: unknown, b: unknown): void {
    this.addEntry('useCard', a, b);
  }

  private addObjectEntry(kind: string, info: SceneObjectInfo): void {
    this.addEntry(kind, info.id, info.getDefineId(), info.campId);
  }
  private addEntry(kind: string, ...values: unknown[]): void {
    this.recordInfos[kind] ??= [];
    this.recordInfos[kind].push([this._getFrame(), ...values].join('_'));
  }
}
