import { type SceneObjectInfo, SceneObjectType } from '../define/info/sceneObjectInfo';

const KINDS: Record<number, string> = {
  [SceneObjectType.role]: 'Roles',
  [SceneObjectType.bullet]: 'Bullets',
  [SceneObjectType.snare]: 'Snares',
};

/** Notes by their kind, each with its frame first. Two runs of a battle must have made the same ones. */
export class RecordTimeLineData {
  readonly recordInfos: Record<string, string[]> = {};

  constructor(private readonly _frame: () => number) {}

  // Unused so far: for rules that note what they do. None does so far.
  addRandomValue(a: unknown, b: unknown, c: unknown = ''): void {
    this.note('randoms', a, b, c);
  }
  addSceneObjValue(info: SceneObjectInfo): void {
    if (KINDS[info.type]) this.noteObject(`add${KINDS[info.type]}`, info);
  }
  dieSceneObjValue(info: SceneObjectInfo): void {
    if (KINDS[info.type]) this.noteObject(`die${KINDS[info.type]}`, info);
  }
  refreshMonster(info: SceneObjectInfo): void {
    this.noteObject('monsterRefresh', info);
  }
  refreshServant(info: SceneObjectInfo): void {
    this.noteObject('servantRefresh', info);
  }
  addHeroValue(a: unknown, b: unknown, c: unknown): void {
    this.note('addHero', a, b, c);
  }
  buildRogueCardsValue(cards: readonly { id: number }[], t: unknown): void {
    this.note('buildCards', cards.map(({ id }) => id).join('&'), t);
  }
  useRogueCardValue(a: unknown, b: unknown): void {
    this.note('useCard', a, b);
  }

  private noteObject(list: string, info: SceneObjectInfo): void {
    this.note(list, info.id, info.getDefineId(), info.campId);
  }
  private note(list: string, ...parts: unknown[]): void {
    (this.recordInfos[list] ??= []).push([this._frame(), ...parts].join('_'));
  }
}
