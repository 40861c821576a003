// The player's collection of cards, and the run through the challenge tower.

import { BonusWrapper } from '../../../base/bonus';
import type { FeatureId } from '../../../base/ids';
import { CARDS_PER_CELL, Cards, Tower, TowerState } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { BattleRogueData, BattleRogueSkillData, ChallengeAbyssData } from '../../../data/levelData';
import type { RogueOptionSettingRow, ScriptSettingRow } from '../../../data/rows';
import { splitNumbers } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { showTip } from '../../utils/tips';
import { canAfford, onReward, onSuccess, showAward } from '../featureService';

const net = ProtoSendHelper.instance;

interface TreeCard {
  rogueCfg: RogueOptionSettingRow | undefined;
  selected: boolean;
}
export interface RogueSkillInfo {
  cfg: ScriptSettingRow;
  unlock: boolean;
  locktip: string;
  rogueCfg: RogueOptionSettingRow | undefined;
  selected: boolean;
  rewarded: boolean;
  /** A reward can be claimed. */
  red: boolean;
  frontSkillTreeInfos: TreeCard[];
  nextSkillTreeInfos: TreeCard[];
  exclusionSkillTreeInfos: TreeCard[];
  bonusItem: ReturnType<BonusWrapper['getAllBonuses']>[number] | undefined;
  /** 0 locked, 1 open, 2 open with a reward. */
  state: number;
}

export class BattleRogueSkillService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & { BattleRogueSkill_UPDATA_INFO: null };

  override getModuleId(): FeatureId {
    return ModuleId.BattleRogueSkill;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const data = serviceOf('UserDataService');
    data.on('UDE_pushUserGenDataChanged', ({ data: change }) => {
      if (change.type === Cards.type) this.fire('BattleRogueSkill_UPDATA_INFO');
    });
    const battles = serviceOf('BattleEventService');
    battles.on('BE_ROGUE_EVENT_PICK_INDEX', ({ data: card }) =>
      this.SecretScriptRogueEventPick(card!.cfg.id),
    );
  }
  private ids(lists: typeof Cards.picked): number[] {
    const all: number[] = [];
    for (let i = 0; ; i++) {
      const list = getUserGenData().get(lists(i));
      all.push(...list);
      if (list.length < CARDS_PER_CELL) return all;
    }
  }
  get selectIds(): number[] {
    return this.ids(Cards.picked);
  }
  get rewardIds(): number[] {
    return this.ids(Cards.rewarded);
  }

  private info(cfg: ScriptSettingRow, picked: Set<number>, given: Set<number>): RogueSkillInfo {
    const castle = serviceOf('CastleService');
    const card = (id: number): TreeCard => ({
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected: picked.has(id),
    });
    const cards = (text: string | undefined): TreeCard[] => splitNumbers(text).map(card);
    const id = Number(cfg.rogueSkillId);
    const unlock = !cfg.unLock || castle.checkCondEnough(cfg.unLock);
    const selected = picked.has(id);
    const rewarded = given.has(id);
    const red = unlock && selected && !rewarded;
    return {
      cfg,
      unlock,
      locktip: cfg.unLock ? castle.getCondTip(cfg.unLock) : '',
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected,
      rewarded,
      red,
      frontSkillTreeInfos: cards(cfg.frontSkill),
      nextSkillTreeInfos: cards(cfg.nextSkill),
      exclusionSkillTreeInfos: cards(cfg.exclusionSkill),
      bonusItem: BonusWrapper.parseFromString(cfg.reward, true).getAllBonuses()[0],
      state: !unlock ? 0 : red ? 2 : 1,
    };
  }
  getRogueSkillInfosByJob(career: number): RogueSkillInfo[] {
    const picked = new Set(this.selectIds);
    const rewarded = new Set(this.rewardIds);
    const rows = BattleRogueSkillData.getBattlerogueskillsByJob(career) ?? [];
    return rows.map((row) => this.info(row, picked, rewarded));
  }
  checkJobState(career: number): boolean {
    return this.getRogueSkillInfosByJob(career).some(({ red }) => red);
  }
  SecretScriptRogueEventPick(id: number): void {
    net.SecretScriptRogueEventPick(id, onSuccess('SecretScriptRogueEventPick error '));
  }
  SecretScriptRogueEventReward(
    id: number,
    callback: ((result: number, reward: BonusWrapper) => void) | null = null,
  ): void {
    net.SecretScriptRogueEventReward(
      id,
      onReward('SecretScriptRogueEventReward error ', (reward) => {
        showAward(reward);
        callback?.(0, reward);
      }),
    );
  }
}

export class ChallengeAbyssService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return ModuleId.ChallengeAbyss;
  }
  get playState(): number {
    return getUserGenData().get(Tower.state);
  }
  get maxFloor(): number {
    return getUserGenData().get(Tower.top);
  }
  get round(): number {
    return getUserGenData().get(Tower.round);
  }
  get rougeEventNum(): number {
    return getUserGenData().get(Tower.picks);
  }
  get rougeEventList(): readonly number[] {
    return getUserGenData().get(Tower.offer);
  }
  get pickRougeEventList(): readonly number[] {
    return getUserGenData().get(Tower.picked);
  }
  get monsterSkillInfoList(): readonly { skillId: number; skillLevel: number }[] {
    return getUserGenData().get(Tower.monsterSkills);
  }
  get pickHeroIdList(): readonly number[] {
    return getUserGenData().get(Tower.heroes);
  }
  get chapterId(): number {
    return getUserGenData().get(Tower.chapter);
  }
  get floor(): number {
    return this.maxFloor + this.round - (this.maxFloor > 1 ? 1 : 0);
  }
  get rougeEventMaxNum(): number {
    return splitNumbers(ChallengeAbyssData.constantCfg?.rogueTimes)[this.round] ?? 0;
  }
  /** Whether the player can go on: a run is under way, or he can pay for a new one. */
  checkState(): boolean {
    return this.playState !== TowerState.resting || canAfford(ChallengeAbyssData.constantCfg?.item);
  }

  gameStart(callback: (() => void) | null = null): void {
    net.TowerStart(({ result }) => {
      if (result === 0) callback?.();
      else console.warn(`开启深渊失败：${result} `);
    });
  }
  gamePickBattleHero(heroes: number[], callback: ((result: number) => void) | null = null): void {
    net.TowerPickBattleHero(heroes, ({ result }) => {
      callback?.(result);
      if (result !== 0) console.warn(`选择英雄失败：${result} `);
    });
  }
  gamePickRogueEvent(cards: number[], callback: ((result: number) => void) | null = null): void {
    net.TowerPickRogueEvent(cards, ({ result }) => {
      callback?.(result);
      if (result !== 0) console.warn(`选择rogue事件失败：${result} `);
    });
  }
  gameBattleStart(): void {
    serviceOf('BattleEventService').requestBattle((done) =>
      net.TowerBattleStart(AppEnvironment.getGameVersion(), done),
    );
  }
  /** Tells the player that the last floor was won, which no result dialog shows. */
  showVictory(): void {
    showTip(`第${this.floor - 1}层已通过！`);
  }
}
