import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { ObjectUtils } from '../../base/objectUtils';
import { randArray } from '../../base/randomUtil';
import { ChallengeAbyssData, ChapterData, MonsterType } from '../../data/levelData';
import { Attr } from '../../data/props';
import { RoleData } from '../../data/roleData';
import { ENEMY_CAMP } from '../define/camps';
import type { XY } from '../define/geometry/mathUtil';
import { CreateMonsterData } from '../define/info/monsterData';
import { type RoleInfoRecord, type SkillRecord, SpecialJob } from '../define/info/roleRecord';
import { BattleGeneralUtils, FIELD_WIDTH, getHousePosition } from '../model/battleGeneralUtils';
import { type CardOffer, OfferCause } from '../model/rogue/rogueOffers';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { BOSS_WARNING_MS, isBossGroup, planWave, type SpawnEntry, type SpawnGroup } from './monsterWaves';

// Positions on the field, in logic units. The enemy's side is at the top.
const LANE_COUNT = 10;
const LANE_WIDTH = FIELD_WIDTH / LANE_COUNT;
const MONSTER_Y = 100;
const BOSS_POSITION: XY = { x: FIELD_WIDTH / 2, y: 285 };
/** `warnType` of strong enemies. */
const BOSS_WARNING_TYPE = 2;

interface GroupSizeLimits {
  turnMin: number;
  turnMax: number;
}

/** Removes and returns the first group of a list if its time has come. */
function takeDueGroup(
  groups: SpawnGroup[],
  now: number,
  timeField: 'time' | 'bossTime' = 'time',
): SpawnGroup | undefined {
  const dueTime = groups[0]?.[timeField];
  return dueTime !== undefined && now >= dueTime ? groups.shift() : undefined;
}

/** Adds the enemy's house and the waves of monsters. "Refresh" in the names means that monsters appear. */
abstract class PveMonsterRefreshPlugin extends BattlePluginModels {
  protected _waveId = 1;
  /** Duration of the wave in ms. */
  protected _waveTime = 0;
  // Limits for the random number of monsters per group.
  protected _turnMin = 2;
  protected _turnMax = 3;
  private _entriesByBornType: ReadonlyMap<number, SpawnEntry> = new Map();
  /** Groups of the current wave that haven't appeared yet. */
  private _curRunningCfgList: SpawnGroup[] = [];
  /** Bosses that haven't appeared yet, including those of previous waves. */
  private readonly _curRunningBossCfgList: SpawnGroup[] = [];
  /** Bosses that haven't been announced yet. */
  private readonly _curRunningPrevNoticeBossCfgList: SpawnGroup[] = [];

  protected abstract getChapterRefreshCfgs(chapterId: number): ReadonlyMap<number, SpawnEntry>;
  /** Despite its name, returns the limits for the size of a group. */
  protected abstract getTurnTime(): GroupSizeLimits | undefined;
  /** Multiplier for the growth of attack and hit points. */
  protected abstract getGrowthSteps(): number;

  protected getBossPrevNoticeTime(): number {
    return BOSS_WARNING_MS;
  }
  /** Sets the time at which the boss is announced. */
  protected setBossTime(group: SpawnGroup): void {
    group.bossTime = group.time - this.getBossPrevNoticeTime();
  }

  override onActive(): void {
    this._entriesByBornType = this.getChapterRefreshCfgs(this.getEnterParam().modeData?.chapterId ?? 0);
    const groupSizeLimits = this.getTurnTime();
    if (groupSizeLimits) {
      this._turnMin = groupSizeLimits.turnMin;
      this._turnMax = groupSizeLimits.turnMax;
    }
    super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RME_houseAdded', this.onHouseAdded, this);
  }

  /** Adds the enemy's house after the player's, the only one that fires this event. */
  private onHouseAdded(): void {
    const entries = [...this._entriesByBornType].sort(([a], [b]) => a - b).map(([, entry]) => entry);
    const house = entries.find((entry) => entry.monsterType === MonsterType.house);
    if (!house) {
      console.warn('关卡怪物表中没有找到基地类型的怪物配置');
      return;
    }
    const role = this.buildSceneRoleInfoDataByRoleId(house.bornMonster, getHousePosition(ENEMY_CAMP));
    // The character of the house is always a skeleton, whatever the unit table says.
    role.defineData.avatarType = 'spn';
    this.addRoleProp(role, house);
    this._roleModel.notifyAddRole(role);
  }

  /** Starts a wave. Missing monsters of the previous wave are cancelled, but its bosses still come. */
  protected startWave(counts: string): void {
    const groups = planWave(
      {
        counts,
        start: this._recordModel.battleRecordTime,
        duration: this._waveTime,
        turnMin: this._turnMin,
        turnMax: this._turnMax,
      },
      this._entriesByBornType,
      () => this.model.random(),
    );
    for (const group of groups) {
      if (!isBossGroup(group)) continue;
      this.setBossTime(group);
      this._curRunningPrevNoticeBossCfgList.push(group);
      this._curRunningBossCfgList.push(group);
    }
    this._curRunningCfgList = groups;
  }

  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    const now = this._recordModel.battleRecordTime;
    const group = takeDueGroup(this._curRunningCfgList, now);
    if (group) this.spawn(group);
    const announcedBoss = takeDueGroup(this._curRunningPrevNoticeBossCfgList, now, 'bossTime');
    if (announcedBoss) this.announceBoss(announcedBoss);
    const boss = takeDueGroup(this._curRunningBossCfgList, now);
    if (boss) this.spawn(boss, { withBosses: true });
  }
  private announceBoss(group: SpawnGroup): void {
    this.dispatcher.fire('PME_pveBossAboutToRefresh', { refreshCfg: group, warnType: BOSS_WARNING_TYPE });
  }

  /**
   * Adds the monsters of a group, which are all of one type. Bosses are skipped in the list of the wave, because they have
   * a separate list.
   */
  private spawn(group: SpawnGroup, { withBosses = false } = {}): void {
    const freeLanes = Array.from({ length: LANE_COUNT }, (_, lane) => lane);
    for (const entry of group.cfgs) {
      const isBoss = entry.monsterType === MonsterType.boss;
      if (isBoss && !withBosses) continue;
      // Each monster of the group gets another random lane.
      const lane = randArray(freeLanes, () => this.model.random()).shift() ?? 0;
      const position = isBoss ? BOSS_POSITION : { x: LANE_WIDTH * lane + LANE_WIDTH / 2, y: MONSTER_Y };
      const role = this.buildSceneRoleInfoDataByRoleId(entry.bornMonster, position);
      this.addRoleProp(role, entry);
      this._roleModel.notifyAddRole(role);
    }
  }

  protected buildSceneRoleInfoDataByRoleId(unitId: number, position: XY): RoleInfoRecord {
    return buildUnit(unitId, this._roleModel.buildEntityId(ENEMY_CAMP), ENEMY_CAMP, position);
  }
  protected addRoleProp(role: RoleInfoRecord, entry: SpawnEntry): void {
    const { propValues } = role.propInfo;
    // The growth with each wave or floor is added to the level's fixed increase.
    const steps = this.getGrowthSteps();
    propValues[Attr.atk] *= steps * entry.atkParm + 1 + entry.barrierAtkParm;
    propValues[Attr.hp] *= steps * entry.hpParm + 1 + entry.barrierHpParm;
    propValues[Attr.maxHp] = propValues[Attr.hp];
  }
}

/** Creates a role of a camp from the unit table. */
export function buildUnit(unitId: number, id: number, campId: CampId, { x, y }: XY): RoleInfoRecord {
  const role = CreateMonsterData.createData(unitId, id, x, y);
  BattleGeneralUtils.fixRoleInfo(role);
  role.baseInfo.campId = campId;
  role.baseInfo.teamId = campId;
  return role;
}

/** Starts a wave with each timed card offer. Offers for the death of a boss start none. */
export class PveNormalMonsterRefreshPlugin extends PveMonsterRefreshPlugin {
  protected getChapterRefreshCfgs(chapterId: number): ReadonlyMap<number, SpawnEntry> {
    return ChapterData.getChapterRefreshCfgs(chapterId);
  }
  protected getTurnTime(): GroupSizeLimits {
    return ChapterData.barrierConstantCfg;
  }
  protected getGrowthSteps(): number {
    return this._waveId - 1;
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('BattleRogueEvent_trigger_rouge', this.onOffer, this);
  }
  private onOffer({ data }: AppEvent<CardOffer>): void {
    const { type, timeVO } = data;
    if (type !== OfferCause.time || !timeVO) return;
    this._waveId = timeVO.id;
    // No monsters appear after the last offer, which has no duration: a group whose time is NaN is never due.
    this._waveTime = timeVO.duration ?? Number.NaN;
    const row = ChapterData.getMonsterBornTypeCfg(timeVO.id);
    if (row) this.startWave(row.monsterType);
    else console.error(`G-关卡_出怪类型表中没有数据 id:${timeVO.id}`);
  }
}

/**
 * Starts the single wave of a tower floor ("abyss"). Its monsters grow with the floor, and have the skills of the current
 * run.
 */
export class PveAbyssmMonsterRefreshPlugin extends PveMonsterRefreshPlugin {
  private _floor = 0;
  private _skills: SkillRecord[] = [];

  protected getChapterRefreshCfgs(chapterId: number): ReadonlyMap<number, SpawnEntry> {
    return ChallengeAbyssData.getChapterRefreshCfgs(chapterId);
  }
  protected getTurnTime(): GroupSizeLimits {
    return ChallengeAbyssData.constantCfg;
  }
  protected getGrowthSteps(): number {
    return this._floor;
  }
  protected override setBossTime(group: SpawnGroup): void {
    group.time = ChallengeAbyssData.constantCfg.bossTime;
    super.setBossTime(group);
  }
  override onActive(): void {
    super.onActive();
    const { floor, monsterSkillInfoList } = this.getEnterParam().modeData ?? {};
    this._floor = floor ?? 0;
    this._skills = monsterSkillInfoList ?? [];
    this._waveTime = ChallengeAbyssData.constantCfg.monsterTime;
    const row = ChallengeAbyssData.getMonsterBornTypeCfg(this._waveId);
    if (row) this.startWave(row.monsterType);
  }
  protected override buildSceneRoleInfoDataByRoleId(unitId: number, position: XY): RoleInfoRecord {
    const role = super.buildSceneRoleInfoDataByRoleId(unitId, position);
    if (role.defineData.roleJob !== SpecialJob.house) {
      role.skillInfo ??= { skillInfoList: [] };
      role.skillInfo.skillInfoList.push(...ObjectUtils.deepCopy(this._skills));
    }
    return role;
  }
}

/** True if the ID is in the unit table. Scripts may use invalid ones. */
export const isUnitId = (id: number): boolean => RoleData.getRoleCfg(id) !== undefined;
