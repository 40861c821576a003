import { type SceneObjectInfo, SceneObjectType } from '../define/info/sceneObjectInfo';

const TYPE_NAMES: Record<number, string> = {
  [SceneObjectType.role]: 'Roles',
  [SceneObjectType.bullet]: 'Bullets',
  [SceneObjectType.snare]: 'Snares',
};

/** Notes of the rules by kind, each starting with its frame. Two runs of a battle must create the same notes. */
export class RecordTimeLineData {
  readonly recordInfos: Record<string, string[]> = {};

  constructor(private readonly _getFrame: () => number) {}

  // All below is unused so far, kept for rules that log their actions.
  addRandomValue(a: unknown, b: unknown, c: unknown = ''): void {
    this.addNote('randoms', a, b, c);
  }
  addSceneObjValue(info: SceneObjectInfo): void {
    if (TYPE_NAMES[info.type]) this.addObjectNote(`add${TYPE_NAMES[info.type]}`, info);
  }
  dieSceneObjValue(info: SceneObjectInfo): void {
    if (TYPE_NAMES[info.type]) this.addObjectNote(`die${TYPE_NAMES[info.type]}`, info);
  }
  refreshMonster(info: SceneObjectInfo): void {
    this.addObjectNote('monsterRefresh', info);
  }
  refreshServant(info: SceneObjectInfo): void {
    this.addObjectNote('servantRefresh', info);
  }
  addHeroValue(a: unknown, b: unknown, c: unknown): void {
    this.addNote('addHero', a, b, c);
  }
  buildRogueCardsValue(cards: readonly { id: number }[], t: unknown): void {
    this.addNote('buildCards', cards.map(({ id }) => id).join('&'), t);
  }
  useRogueCardValue(a: unknown, b: unknown): void {
    this.addNote('useCard', a, b);
  }

  private addObjectNote(kind: string, info: SceneObjectInfo): void {
    this.addNote(kind, info.id, info.getDefineId(), info.campId);
  }
  private addNote(kind: string, ...parts: unknown[]): void {
    (this.recordInfos[kind] ??= []).push([this._getFrame(), ...parts].join('_'));
  }
}
