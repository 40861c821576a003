import type { CampId } from '../../base/ids';
import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { BattleModelBase } from '../core/scene/battleModel';
import type { BattleConfig } from '../define/battleConfig';
import { CAMPS, PLAYER_CAMP } from '../define/camps';
import { type RoleInfoRecord, SpecialJob } from '../define/info/roleRecord';
import type { SceneHeroInfo } from '../define/info/sceneHeroInfo';
import { SceneItemDataFactory } from '../define/object/sceneItemFactory';
import { matchesJob } from './roleModel';

interface CampHeroes {
  heroes: Map<number, SceneHeroInfo>;
  jobs: Set<number>;
  /** Slots of deployed heroes, from left to right. */
  slots: (SceneHeroInfo | null)[];
}

/** Slots are filled from the centre outwards. */
const SLOT_ORDER = [2, 1, 3, 0, 4];

/** Heroes of both camps. The deployed ("awake") ones have a slot, and send soldiers to the field. */
export class HeroModel extends BattleModelBase {
  private readonly _camps = new Map<number, CampHeroes>();

  constructor() {
    super('heroModel');
  }

  override init(param: BattleConfig): void {
    for (const campId of CAMPS) {
      this._camps.set(campId, {
        heroes: new Map(),
        jobs: new Set(),
        slots: SLOT_ORDER.map(() => null),
      });
    }
    for (const key of Object.keys(param.campInfo)) {
      for (const role of param.campInfo[key].roleInfoList ?? []) this.addHero(role, Number(key) as CampId);
    }
  }

  /** Adds a hero. Replaces one with the same `defineId`, and keeps its position in the list. */
  addHero(role: RoleInfoRecord | null | undefined, campId = PLAYER_CAMP): void {
    const camp = this._camps.get(campId);
    if (!role || !camp) return;
    const hero = SceneItemDataFactory.buildHeroInfo(ObjectUtils.deepCopy(role));
    camp.heroes.set(hero.defineId, hero);
    camp.jobs.add(hero.job);
  }

  getHero(defineId: number, campId = PLAYER_CAMP): SceneHeroInfo | undefined {
    return this._camps.get(campId)?.heroes.get(defineId);
  }
  getCampHeros(campId: CampId): ReadonlyMap<number, SceneHeroInfo> {
    return this._camps.get(campId)?.heroes ?? new Map();
  }
  /** Returns the heroes of a job, deployed or not. */
  getJobHeros(campId: CampId, job: number): SceneHeroInfo[] {
    return [...this.getCampHeros(campId).values()].filter(
      (hero) => hero.job !== SpecialJob.leader && matchesJob(job, hero.job),
    );
  }

  /** Deploys a hero. */
  awakeHero(defineId: number, campId = PLAYER_CAMP): void {
    const camp = this._camps.get(campId);
    const hero = camp?.heroes.get(defineId);
    if (!camp || !hero || hero.isAwake) return;
    hero.awake();
    const slot = SLOT_ORDER.find((index) => !camp.slots[index]);
    // Doesn't happen, because a team has at most as many heroes as there are slots.
    if (slot === undefined) {
      reportError('唤醒英雄无法找到可落下的槽位');
      return;
    }
    hero.setSoltId(slot);
    camp.slots[slot] = hero;
    this.dispatcher.fire('BattleHeroEvent_awake_hero', hero);
  }
  isAwakeHero(defineId: number, campId = PLAYER_CAMP): boolean {
    return this.getHero(defineId, campId)?.isAwake ?? false;
  }
  /** Returns whether a hero of this job is deployed. */
  isAwakedJob(campId: CampId, job: number): boolean {
    return this.getDeployedHeroes(campId).some((hero) => hero.job === job);
  }
  /** Returns the number of deployed heroes. */
  getAwakedNum(campId: CampId): number {
    return this.getDeployedHeroes(campId).length;
  }
  /** Returns all five slots, including empty ones. */
  getAwakeCampHeros(campId: CampId): readonly (SceneHeroInfo | null)[] {
    return this._camps.get(campId)?.slots ?? [];
  }
  /** Returns the deployed heroes of a job. */
  getAwakeJobHeros(campId: CampId, job: number): SceneHeroInfo[] {
    return this.getDeployedHeroes(campId).filter((hero) => matchesJob(job, hero.job));
  }
  /** The order of the parameters differs from `getAwakeJobHeros`. */
  getAwakeJobHeroIds(job: number, campId: CampId): number[] {
    return this.getAwakeJobHeros(campId, job).map((hero) => hero.heroId);
  }
  getAwakeHeroIdHero(heroId: number, campId: CampId): SceneHeroInfo | undefined {
    return this.getDeployedHeroes(campId).find((hero) => hero.heroId === heroId);
  }
  setBattleLevel(heroId: number, campId: CampId, level: number): void {
    const hero = this.getAwakeHeroIdHero(heroId, campId);
    if (!hero) return;
    hero.setBattleLevel(level);
    this.dispatcher.fire('BattleHeroEvent_hero_level_up', hero);
  }
  /** Swaps the heroes of two slots ("solts"). Either slot may be empty. */
  swapHeroSolt(a: number, b: number, campId = PLAYER_CAMP): void {
    const slots = this._camps.get(campId)?.slots;
    if (!slots) return;
    [slots[a], slots[b]] = [slots[b], slots[a]];
    slots[a]?.setSoltId(a);
    slots[b]?.setSoltId(b);
  }
  /** Calls the visitor for each deployed hero. */
  forEachAwakedHero(visitor: (hero: SceneHeroInfo) => void, campId: CampId): void {
    for (const hero of this.getDeployedHeroes(campId)) visitor(hero);
  }

  override dispose(): void {
    for (const camp of this._camps.values()) for (const hero of camp.heroes.values()) hero.dispose();
    this._camps.clear();
    super.dispose();
  }

  private getDeployedHeroes(campId: CampId): SceneHeroInfo[] {
    return (this._camps.get(campId)?.slots ?? []).filter((hero) => hero !== null);
  }

  // All below is unused so far, meant for screens and rules that find heroes by slot, job or ID.
  hasHeroJob(job: number, campId: CampId): boolean {
    return this._camps.get(campId)?.jobs.has(job) ?? false;
  }
  getAwakeIdHero(id: number, campId: CampId): SceneHeroInfo | undefined {
    return this.getDeployedHeroes(campId).find((hero) => hero.id === id);
  }
  hasHeroBySite(slot: number, campId: CampId): boolean {
    return Boolean(this._camps.get(campId)?.slots[slot]);
  }
  getSiteByIndex(index: number): number {
    return SLOT_ORDER[index];
  }
}
