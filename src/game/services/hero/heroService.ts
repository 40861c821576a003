import type { AppEvent } from '../../../base/events';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { careers, HeroCareer } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { MaterialType } from '../../../data/materialType';
import { Heroes, PlayerValues, type Team, Teams } from '../../../data/storedValues';
import { getTeamBonuses } from '../../../data/strength';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { MDispatchMgr } from '../../registry/mDispatchMgr';
import { getGlobalGenData, getUserGenData, serviceOf } from '../../registry/serviceMgr';
import type { AttrMap } from '../../utils/formulaRoleUtils';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { createResultHandler, type ResultCallback, withOptimisticValue } from '../featureService';
import { GenGameUserUniqueMaterialService } from '../material/genMaterialServices';
import type { DataChange } from '../player/userDataService';
import { HeroMaterial, type HeroPropValue, UserHeroMaterial } from './userHeroMaterial';

const TEAM_COUNT = 3;

const net = ProtoSendHelper.instance;

interface HeroPreview {
  star?: number;
  /** Defaults to the level of the player's camp. */
  level?: number;
  /** Power, as calculated by the server. */
  force?: number;
  propValue?: HeroPropValue[];
  /** ID of the player's hero that is previewed, or -1. */
  gId?: number;
}

/**
 * Manages the player's heroes, and the three teams in which they fight. Many names call heroes in a team "up", and a team
 * a formation.
 */
export class HeroService extends GenGameUserUniqueMaterialService<HeroMaterial, UserHeroMaterial> {
  declare readonly eventTypes: GenGameUserUniqueMaterialService['eventTypes'] & {
    /** Fired when a team has changed, or another team was selected. */
    UP_HERO_DATA_UPDATE: null;
    /** Fired when heroes have changed, for example their stars. */
    HERO_INFO_UPGRADE: null;
    // No listeners so far: for screens that show a single hero, or announce changes of the team.
    UPGRADE_HERO: null;
    HERO_JOIN_FIGHT_TEAM: null;
  };
  private _selectedTeam: number | null = null;
  /** Hero types by the ID of their item row. `_materials` contains them by hero ID. */
  readonly materialsId2Map = new Map<number, HeroMaterial>();

  override getModuleId(): FeatureId {
    return FeatureId.Hero;
  }
  override getMaterialType(): number {
    return MaterialType.HERO;
  }
  override getGenDataType(): StoredValueType {
    return Heroes.type;
  }
  override childInit(): void {
    for (const row of rowsOf('heroItems')) {
      const material = new HeroMaterial(MaterialType.HERO, row.id);
      material.defineData = row;
      material.name = row.name;
      material.desc = row.des;
      material.basicCfg = HeroData.getHeroCfg(row.heroID);
      this.materialsId2Map.set(row.id, material);
      this._materials.set(row.heroID, material);
    }
    this.syncSevData();
    this.notifyInited();
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onPushUserGenDataChanged, this);
  }
  private onPushUserGenDataChanged({ data }: AppEvent<DataChange>): void {
    const isTeamSwitched = data.type === PlayerValues.type && data.id === PlayerValues.selectedTeam.id;
    if (data.type === Teams.type || isTeamSwitched) this.fire('UP_HERO_DATA_UPDATE');
    // Batched, because a reward can change many heroes.
    else if (data.type === Heroes.type) MDispatchMgr.me.dispatch(this, 'HERO_INFO_UPGRADE');
  }

  override buildUserUniqueMaterial(material: HeroMaterial, gId: number): UserHeroMaterial {
    return new UserHeroMaterial(material, gId);
  }
  /** Finds a hero type by its hero ID, or by the ID of its item row. Both are the same in the current tables. */
  override getMaterialById(id: number): HeroMaterial | null {
    return this._materials.get(Number(id)) ?? this.materialsId2Map.get(Number(id)) ?? null;
  }
  override getQuality(id: number): number {
    return this.getMaterialById(id)?.defineData.quality ?? 1;
  }
  /** Returns the career of a hero. */
  getJob(id: number): number {
    return this.getMaterialById(id)?.basicCfg?.heroType ?? 1;
  }
  override getMiddleViewPath(id: number): string {
    return ImagePathUtils.getMiddleHeroHeadPath(this.getMaterialById(id)?.defineData.icon);
  }
  override getSmallViewPath(id: number): string {
    const icon = this.getMaterialById(id)?.defineData.icon;
    return icon ? ImagePathUtils.getSmallHeroHeadPath(icon) : this.getMiddleViewPath(id);
  }
  /** Creates a hero for display. The player needn't own it. */
  previewHero(
    id: number,
    { star = 1, level = 0, force = 0, propValue = [], gId = -1 }: HeroPreview = {},
  ): UserHeroMaterial | null {
    const material = this.getMaterialById(id);
    if (!material) return null;
    const hero = new UserHeroMaterial(material, gId).setStar(star).setLevel(level);
    hero.force = force;
    hero.propValue = propValue;
    return hero;
  }

  /** Returns an owned hero, or null. */
  getHeroInfoById(gId: number): UserHeroMaterial | null {
    return this._ownedItems.get(Number(gId)) ?? null;
  }
  get allHeroList(): UserHeroMaterial[] {
    return this.getMyMaterials();
  }
  /** IDs of all heroes that the player has ever owned. */
  get ownedHeroMaterails(): readonly number[] {
    return getGlobalGenData(PlayerValues.ownedHeroIds);
  }

  private getTeam(index: number): Team {
    const team = getUserGenData().get(Teams.byId(index));
    return { ...team, formationName: team.formationName || `自定义${index + 1}` };
  }
  /** All saved teams. */
  get fromationInfo(): Team[] {
    return Array.from({ length: TEAM_COUNT }, (_, index) => this.getTeam(index));
  }
  /** Index of the active team. */
  get serverFormationId(): number {
    return getGlobalGenData(PlayerValues.selectedTeam);
  }
  /** Index of the team that is edited. Defaults to the active team. */
  get currSelectTeam(): number {
    return this._selectedTeam ?? this.serverFormationId;
  }
  set currSelectTeam(index: number) {
    this._selectedTeam = index;
  }
  get currSelectTeamFormationInfo(): Team {
    return this.getTeam(this.currSelectTeam);
  }
  /** Heroes of the active team. Despite its name, this isn't the team that is edited. */
  get currSelectTeamFormationHeroList(): UserHeroMaterial[] {
    return this.getUpHeroList(this.serverFormationId);
  }
  /** Returns the heroes of a team. */
  getUpHeroList(index: number): UserHeroMaterial[] {
    const { heroIdList } = this.getTeam(index);
    return heroIdList.map((gId) => this.getHeroInfoById(gId)).filter((hero) => hero !== null);
  }
  /** Heroes of all three teams. */
  get upHeroList(): UserHeroMaterial[] {
    return [...new Set(this.fromationInfo.flatMap((_team, index) => this.getUpHeroList(index)))];
  }
  /** IDs of the heroes in any team. */
  get upHeroGidList(): number[] {
    return [...new Set(this.fromationInfo.flatMap((team) => team.heroIdList))];
  }
  /** IDs of the heroes in the team that is edited. */
  get upCurrHeroGidList(): number[] {
    return [...new Set(this.currSelectTeamFormationInfo.heroIdList)];
  }
  /** Counts the heroes: all of them at index 0, those of each career at its ID. */
  getUpHeroCareerList(heroes: UserHeroMaterial[]): number[] {
    const countCareer = (career: number): number => heroes.filter((hero) => hero.career === career).length;
    return [heroes.length, ...careers.map(countCareer)];
  }
  getOwnedHeroByCareer(career: number, excludesTeam = true): UserHeroMaterial[] {
    const team = excludesTeam ? this.upCurrHeroGidList : [];
    return this.sortHeros(
      this.allHeroList.filter(
        (hero) => (career === HeroCareer.ALL || hero.career === career) && !team.includes(hero.gId),
      ),
    );
  }
  /** Sorts the list in place, strongest heroes first. */
  sortHeros(heroes: UserHeroMaterial[] | null): UserHeroMaterial[] {
    if (!heroes) return [];
    // The power is calculated on each access, so it is read only once per hero.
    const power = new Map(heroes.map((hero) => [hero, hero.power]));
    return heroes.sort(
      (a, b) => power.get(b)! - power.get(a)! || a.career - b.career || a.materialId - b.materialId,
    );
  }

  /** Returns the number of owned items that substitute for heroes of this quality and career. */
  CheckCommonMaterial(quality: number, career: number): number {
    const items = serviceOf('BasicItemService').getMyMaterials();
    const card = items.find(
      ({ material: { defineData } }) => defineData.quality === quality && defineData.parameter === career,
    );
    return card?.count ?? 0;
  }

  reqStarUpgrade(gId: number, callback: ResultCallback = null): void {
    net.HeroUpStar(gId, 0, ({ result }) => {
      if (result === 0) this.fire('UPGRADE_HERO');
      else reportError(`HeroLevelUp error${result}`);
      callback?.(result);
    });
  }

  // No server supports the next six upgrades yet. Their screens are ready.

  levelUp(_gId: number, _callback: ResultCallback): void {}
  levelUpOneKey(_gId: number, _callback: ResultCallback): void {}
  starUp(_gId: number, _consumedHeroIds: number[], _callback: ResultCallback): void {}
  /** Returns no heroes, because none can be upgraded yet. */
  starUpOneKey(callback: (result: number, upgradedHeroes: UserHeroMaterial[]) => void): void {
    callback(/* result */ 0, []);
  }
  lvRebirth(_gId: number, _flag: number, _callback: ResultCallback): void {}
  starUpRebirth(_gId: number, _flag: number, _callback: ResultCallback): void {}

  /** Saves changes of the team that is edited. */
  private changeTeam(change: Partial<Team>, callback: ResultCallback): void {
    const team = { ...this.currSelectTeamFormationInfo, ...change };
    const { formationId, formationName, heroIdList } = team;
    const onReply = createResultHandler('FormationUpdate error', (result) => {
      // A tutorial may wait for a new hero or tactic, but not for a new name.
      if (result === 0 && change.formationName === undefined) serviceOf('GuideService').fire('HERO_UP');
      callback?.(result);
    });
    net.FormationUpdate(
      formationId,
      formationName,
      heroIdList,
      // An empty list keeps the current tactics, including those that the server has just added.
      change.skillList ?? [],
      withOptimisticValue(Teams.byId(formationId), team, onReply),
    );
  }
  /** Puts a hero into a slot of the team. */
  upHero(slot: number, gId: number, callback: ResultCallback = null): void {
    const heroIdList = [...this.currSelectTeamFormationInfo.heroIdList];
    heroIdList[slot] = gId;
    // Earlier slots may never have been filled.
    for (let i = 0; i < heroIdList.length; i++) heroIdList[i] ??= 0;
    const handleResult = (result: number): void => {
      if (result === 0) this.fire('HERO_JOIN_FIGHT_TEAM');
      callback?.(result);
    };
    this.changeTeam({ heroIdList }, handleResult);
  }
  upHeroTactics(skills: number[], callback: ResultCallback = null): void {
    // The server ignores an empty list, so [0] removes all tactics.
    const skillList = skills.length > 0 ? skills : [0];
    // A repeated tap sends nothing, because the same tactics are already being saved.
    if (String(skillList) === String(this.currSelectTeamFormationInfo.skillList)) return;
    this.changeTeam({ skillList }, callback);
  }
  changeName(formationName: string, callback: ResultCallback = null): void {
    // After a failure, the dialog stays open, so that the player can choose another name.
    const handleResult = (result: number): void => {
      if (result === 0) callback?.(0);
    };
    this.changeTeam({ formationName }, handleResult);
  }
  /** Makes another team the active one. */
  changeFormation(index: number, callback: ResultCallback = null): void {
    const onReply = createResultHandler('ChangeUsingFormationId error', callback);
    this._selectedTeam = null;
    net.ChangeUsingFormationId(index, withOptimisticValue(PlayerValues.selectedTeam, index, onReply));
  }

  // All below is unused so far, meant for screens that filter heroes, and remember their last tab. Only unused members of
  // `UserHeroMaterial` call it.
  readonly teamCount = TEAM_COUNT;
  /** Bonuses that the stars of its heroes add to the whole active team, by attribute. */
  get starTeamAttrMap(): AttrMap {
    return getTeamBonuses(getUserGenData());
  }
  lastSelectTab = 0;
  get ownedHeros(): Record<number, true> {
    return Object.fromEntries(this.allHeroList.map((hero) => [hero.heroID, true]));
  }
  /** IDs of the heroes in the team, without duplicates. */
  get upCurrSameHeroIdList(): number[] {
    return [...new Set(this.currSelectTeamFormationHeroList.map((hero) => hero.heroID))];
  }
  getFormationHeroByHeroId(heroId: number): UserHeroMaterial | undefined {
    return this.currSelectTeamFormationHeroList.find((hero) => hero.heroID === heroId);
  }
  getHeroLvByJob(career: number): number {
    return serviceOf('CastleService').getHeroLvByJob(career);
  }
  /** Counts the player's other heroes of this quality and of the hero's career. */
  CheckHeroMaterial(quality: number, hero: UserHeroMaterial): number {
    return this.allHeroList.filter(
      (other) => other.gId !== hero.gId && other.quality === quality && other.career === hero.career,
    ).length;
  }
  /** Finds the item row of a hero for a quality, because its texts can differ. */
  rectifyMaterial(heroId: number, quality: number): HeroMaterial | undefined {
    return [...this.materialsId2Map.values()].find(
      ({ defineData }) => defineData.heroID === heroId && defineData.quality === quality,
    );
  }
}

export const heroService = () => serviceOf('HeroService');
