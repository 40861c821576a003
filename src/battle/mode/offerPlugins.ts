// Card offers ("rogue") during a battle: schedule, picks and refreshes. Each killed boss triggers a dice roll for
// additional offers.

import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { randByWeight } from '../../base/randomUtil';
import { BattleRogueData } from '../../data/cardData';
import { ChapterData } from '../../data/levelData';
import type { CardRow } from '../../data/rows';
import { splitList } from '../../data/tables';
import type { PlayerInput } from '../core/record/recordModelBase';
import { BattleLog } from '../define/battleLog';
import { PLAYER_CAMP } from '../define/camps';
import type { RoleDeathNotice } from '../define/damage/damageRecords';
import { OfferCause, type OfferTime } from '../model/rogue/rogueOffers';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { InputQueue, InputType } from './playerInputs';
import type { CardEffectEvent } from './rogueEffects';

/** Special rule with the number of additional offers at the start. */
const EXTRA_OFFERS_KEY = 'addtional_battle_start_rogue_num';

/** Fires the effects of picked cards, which the plugins in `rogueEffects.ts` apply. */
abstract class PveRogueRefreshPlugin extends BattlePluginModels {
  private readonly _effects = new Map<string, CardEffectEvent['effect'][]>();

  protected addRogueEffect(campId: CampId, card: CardRow): void {
    for (const effect of this.parseEffects(card.effect)) {
      if (effect.value.length > 0)
        this.dispatcher.fire('BattleRogueEvent_add_rogue_effect', { effect, campId, cfg: card });
    }
  }
  /** "0:501#1:2:501" has two effects, each with its `CardEffectType` and parameters. */
  private parseEffects(text: string): CardEffectEvent['effect'][] {
    let effects = this._effects.get(text);
    if (!effects) {
      effects = splitList(text).map((part) => {
        const [type, ...value] = part.split(':');
        return { type: Number(type), value };
      });
      this._effects.set(text, effects);
    }
    return effects;
  }
}

/** Offers cards at the scheduled times and after dice rolls, one offer after the other. */
export class PveNormalRogueRefreshPlugin extends PveRogueRefreshPlugin {
  /** True while cards can be picked. While dice roll, the last cards still exist, but can't be picked. */
  private _canPick = false;
  private readonly _pickInputs = new InputQueue(this.model, InputType.pickCard, ({ btnParam }) =>
    this.isOfferedSlot(btnParam),
  );

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._pickInputs.listen(method);
  }

  private isOfferedSlot(slot: number | string): boolean {
    return Number.isInteger(slot) && Number(slot) in this._rogueModel.getCards();
  }

  private onTick(): void {
    for (const pickInput of this._pickInputs.takeAll()) this.pickCard(pickInput);
    const nextOffer = this._rogueModel.getCurRogueTime();
    if (nextOffer && this._recordModel.battleRecordTime >= nextOffer.time) this.addScheduledOffer(nextOffer);
    // Also after the last scheduled offer, because dice may have won further ones.
    this.showNextOffer();
  }
  private addScheduledOffer(offerTime: OfferTime): void {
    const { eventRefreshMgr: offers, specialRule } = this._rogueModel;
    offers.addData(OfferCause.time, offerTime);
    if (this._rogueModel.isRogueTimeStart)
      offers.addDatas(OfferCause.start, specialRule.getData(EXTRA_OFFERS_KEY), offerTime);
    this._rogueModel.nextRogueTime();
  }

  private pickCard(input: PlayerInput): void {
    if (!this._canPick) return;
    this._canPick = false;
    const { eventRefreshMgr: offers } = this._rogueModel;
    const offer = offers.getCurData()!;
    const slot = input.btnParam as number;
    const card = this._rogueModel.getCards()[slot];
    // The slot is empty if there were too few cards. The offer is used up anyway.
    if (card) {
      this.addRogueEffect(input.campId, card);
      this._rogueModel.useCard(slot, input.campId);
      this.dispatcher.fire('BG_rogue', {
        id: card.id,
        wave: this._rogueModel.curRogueTimeId,
        isBoss: offer.type === OfferCause.boss,
      });
    }
    this._pickInputs.confirm(input);
    offers.rogueComplete();
    offers.setRogueLock(false);
    this.showNextOffer();
  }

  private showNextOffer(): void {
    const { eventRefreshMgr: offers } = this._rogueModel;
    while (!offers.isRogueLock && offers.hasRogueNum) {
      offers.setRogueLock(true);
      const cards = this._rogueModel.buildCards(PLAYER_CAMP);
      const offer = offers.getCurData()!;
      const isEmpty = cards.every((card) => !card);
      this._canPick = !isEmpty;
      this.dispatcher.fire('BattleRogueEvent_trigger_rouge', isEmpty ? { ...offer, empty: true } : offer);
      if (!isEmpty) return;
      // Skips the offer, because there is nothing to pick.
      offers.rogueComplete();
      offers.setRogueLock(false);
    }
  }
}

/** `btnParam` of refreshes that the player gets for watching an ad. All other values mean a free refresh. */
const REFRESH_BY_AD = 0;

/** Replaces the cards of the current offer at the player's request. Free refreshes and those by ad have a limit each. */
export class PveRogueCardRefreshPlugin extends BattlePluginModels {
  private readonly _refreshInputs = new InputQueue(this.model, InputType.refreshCards, ({ btnParam }) =>
    this.hasRemainingRefreshes(btnParam === REFRESH_BY_AD),
  );

  private hasRemainingRefreshes(isByAd: boolean): boolean {
    return this._rogueModel.specialRule.getRemainingRefreshes(isByAd) > 0;
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._refreshInputs.listen(method);
  }
  private onTick(): void {
    for (const input of this._refreshInputs.takeAll()) {
      const { specialRule, eventRefreshMgr: offers } = this._rogueModel;
      const offer = offers.getCurData();
      const isByAd = input.btnParam === REFRESH_BY_AD;
      if (!offer || !this.hasRemainingRefreshes(isByAd)) continue;
      if (isByAd) specialRule.addRogueAdFreshedNum();
      else specialRule.addRogueFreshedNum();
      this._rogueModel.refreshCard(PLAYER_CAMP);
      this.dispatcher.fire('battlerogueevent_trigger_rouge_refresh_card', offer);
      this._refreshInputs.confirm(input);
    }
  }
}

/** Rolls dice for each dead boss. They win further offers. */
export class PveRogueBossDiePlugin extends BattlePluginModels {
  private _deadBossCount = 0;
  /** Number of offers that the current roll wins. Null while no dice are rolling. */
  private _wonOfferCount: number | null = null;
  private readonly _rollInputs = new InputQueue(this.model, InputType.diceRolled);

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this._rollInputs.listen(method);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    if (!this.hasDisposed() && data.sceneRole.getInfo().isBoss) this._deadBossCount++;
  }
  private onTick(): void {
    const { eventRefreshMgr: offers } = this._rogueModel;
    for (const input of this._rollInputs.takeAll()) {
      if (this._wonOfferCount === null) continue;
      this._rollInputs.confirm(input);
      offers.addDatas(OfferCause.boss, this._wonOfferCount, this._rogueModel.getCurRogueTime());
      this._wonOfferCount = null;
      offers.setRogueLock(false);
    }
    if (!this._rogueModel.hasCurRogueTime) return;
    if (offers.isRogueLock || offers.hasRogueNum || this._deadBossCount <= 0) return;
    offers.setRogueLock(true);
    this._deadBossCount--;
    this._wonOfferCount = this.roll();
    this.dispatcher.fire('BattleRogueEvent_play_rogue_num', this._wonOfferCount);
  }
  /** Returns the number of offers that the dice grant. The table has pairs of this number and its weight: "1:70#2:30". */
  private roll(): number {
    const pairs = splitList(ChapterData.barrierConstantCfg.killBossRogue).map((pair) => pair.split(':'));
    const weights = pairs.map(([, weight]) => Number(weight));
    const index = randByWeight(weights, () => this.model.random());
    // -1 if all weights are 0.
    if (index < 0) return 0;
    const [offerCount] = pairs[index];
    return Number(offerCount);
  }
}

/** Applies the cards of the tower ("abyss"), which are picked before the battle. */
export class PveAbyssmRogueRefreshPlugin extends PveRogueRefreshPlugin {
  private _hasApplied = false;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    if (this._hasApplied) return;
    this._hasApplied = true;
    const cards: CardRow[] = [];
    for (const id of this._infoModel.getCampInfo(PLAYER_CAMP)?.pickedRogueEventList ?? []) {
      const row = BattleRogueData.getRogueOptionCfg(id);
      if (row) cards.push({ ...row });
      else BattleLog.w(`初始化肉鸽卡牌池，服务器给与的卡牌id在表中没有找到 id:${id}`);
    }
    for (const card of cards) this.addRogueEffect(PLAYER_CAMP, card);
  }
}
