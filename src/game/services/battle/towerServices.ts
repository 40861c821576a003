// The player's collection of cards, and the runs in the tower.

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
  /** True if a reward can be claimed. */
  red: boolean;
  frontSkillTreeInfos: TreeCard[];
  nextSkillTreeInfos: TreeCard[];
  exclusionSkillTreeInfos: TreeCard[];
  bonusItem: ReturnType<BonusWrapper['getAllBonuses']>[number] | undefined;
  /** 0 for locked, 1 for unlocked, 2 for unlocked with a claimable reward. */
  state: number;
}

export class BattleRogueSkillService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & { BattleRogueSkill_UPDATA_INFO: null };

  override getModuleId(): FeatureId {
    return ModuleId.BattleRogueSkill;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const userData = serviceOf('UserDataService');
    userData.on('UDE_pushUserGenDataChanged', ({ data: change }) => {
      if (change.type === Cards.type) this.fire('BattleRogueSkill_UPDATA_INFO');
    });
    const battles = serviceOf('BattleEventService');
    battles.on('BE_ROGUE_EVENT_PICK_INDEX', ({ data: card }) =>
      this.SecretScriptRogueEventPick(card!.cfg.id),
    );
  }
  private getIds(lists: typeof Cards.picked): number[] {
    const ids: number[] = [];
    for (let i = 0; ; i++) {
      const list = getUserGenData().get(lists(i));
      ids.push(...list);
      if (list.length < CARDS_PER_CELL) return ids;
    }
  }
  get selectIds(): number[] {
    return this.getIds(Cards.picked);
  }
  get rewardIds(): number[] {
    return this.getIds(Cards.rewarded);
  }

  private createInfo(
    cfg: ScriptSettingRow,
    pickedIds: Set<number>,
    rewardedIds: Set<number>,
  ): RogueSkillInfo {
    const castle = serviceOf('CastleService');
    const createCard = (id: number): TreeCard => ({
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected: pickedIds.has(id),
    });
    const createCards = (text: string | undefined): TreeCard[] => splitNumbers(text).map(createCard);
    const id = Number(cfg.rogueSkillId);
    const unlock = !cfg.unLock || castle.checkCondEnough(cfg.unLock);
    const selected = pickedIds.has(id);
    const rewarded = rewardedIds.has(id);
    const red = unlock && selected && !rewarded;
    return {
      cfg,
      unlock,
      locktip: cfg.unLock ? castle.getCondTip(cfg.unLock) : '',
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected,
      rewarded,
      red,
      frontSkillTreeInfos: createCards(cfg.frontSkill),
      nextSkillTreeInfos: createCards(cfg.nextSkill),
      exclusionSkillTreeInfos: createCards(cfg.exclusionSkill),
      bonusItem: BonusWrapper.parseFromString(cfg.reward, true).getAllBonuses()[0],
      state: !unlock ? 0 : red ? 2 : 1,
    };
  }
  getRogueSkillInfosByJob(career: number): RogueSkillInfo[] {
    const picked = new Set(this.selectIds);
    const rewarded = new Set(this.rewardIds);
    const rows = BattleRogueSkillData.getBattlerogueskillsByJob(career) ?? [];
    return rows.map((row) => this.createInfo(row, picked, rewarded));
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
  /** Returns whether the player can continue a run, or pay for a new one. */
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
  /** Shows a tip that the last floor was won, because no result dialog does. */
  showVictory(): void {
    showTip(`第${this.floor - 1}层已通过！`);
  }
}
