// Offers of cards during a battle: when they come, what a pick does, and what a fallen boss wins.

import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { randByWeight } from '../../base/randomUtil';
import { BattleRogueData, ChapterData } from '../../data/levelData';
import type { RogueOptionSettingRow } from '../../data/rows';
import { splitList } from '../../data/tables';
import type { TriggerBtnInfo } from '../core/record/recordModelBase';
import { BattleLog } from '../define/battleLog';
import { PLAYER } from '../define/camps';
import type { RoleDeathNotice } from '../define/damage/damageRecords';
import { OfferCause } from '../model/rogue/rogueOffers';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { Control, ControlQueue } from './controls';
import type { CardEffectNotice } from './rogueEffects';

/** Where offers come from. */

const EXTRA_OFFERS = 'addtional_battle_start_rogue_num';

abstract class PveRogueRefreshPlugin extends BattlePluginModels {
  private readonly _effects = new Map<string, CardEffectNotice['effect'][]>();

  protected addRogueEffect(campId: CampId, cfg: RogueOptionSettingRow): void {
    for (const effect of this.effectsOf(cfg.effect)) {
      if (effect.value.length > 0)
        this.dispatcher.fire('BattleRogueEvent_add_rogue_effect', {
          effect,
          campId,
          cfg,
        } satisfies CardEffectNotice);
    }
  }
  private effectsOf(text: string): CardEffectNotice['effect'][] {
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

export class PveNormalRogueRefreshPlugin extends PveRogueRefreshPlugin {
  private _beforeFirst = true;
  /** Cards are offered and can be picked. While dice roll, the last ones are still there, but can't be picked. */
  private _offered = false;
  private readonly _picks = new ControlQueue(
    this.dispatcher,
    this._recordModel,
    Control.pickCard,
    ({ btnParam }) => Number.isInteger(btnParam) && (btnParam as number) in this._rogueModel.getCards(),
  );

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._picks.listen(method);
  }

  private onTick(): void {
    for (const pick of this._picks.take()) this.pick(pick);
    const time = this._rogueModel.getCurRogueTime();
    // After the last wave there is no next time, but dice may still have won offers.
    const { eventRefreshMgr: offers, specialRule } = this._rogueModel;
    if (time && this._recordModel.battleRecordTime >= time.time) {
      offers.addData(OfferCause.time, time);
      if (this._beforeFirst) {
        this._beforeFirst = false;
        const extra = specialRule.getData(EXTRA_OFFERS);
        if (extra > 0) offers.addDatas(OfferCause.start, extra, time);
      }
      this._rogueModel.nextRogueTime();
    }
    this.offer();
  }

  private pick(control: TriggerBtnInfo): void {
    if (!this._offered) return;
    this._offered = false;
    const { eventRefreshMgr: offers } = this._rogueModel;
    const event = offers.getCurData()!;
    const place = control.btnParam as number;
    const card = this._rogueModel.getCards()[place];
    // The cards may have run out for this place; then the offer is spent all the same.
    if (card) {
      this.addRogueEffect(control.campId, card);
      this._rogueModel.useCard(place, control.campId);
      this.dispatcher.fire('BG_rogue', {
        id: card.id,
        wave: this._rogueModel.curRogueTimeId,
        isBoss: event.type === OfferCause.boss,
      });
    }
    this._picks.confirm(control);
    offers.rogueComplete();
    offers.setRogueLock(false);
    this.offer();
  }

  private offer(): void {
    const { eventRefreshMgr: offers } = this._rogueModel;
    while (!offers.isRogueLock && offers.hasRogueNum) {
      offers.setRogueLock(true);
      const hand = this._rogueModel.buildCards(PLAYER);
      const event = offers.getCurData()!;
      const empty = hand.every((card) => !card);
      this._offered = !empty;
      this.dispatcher.fire('BattleRogueEvent_trigger_rouge', empty ? { ...event, empty } : event);
      if (!empty) return;
      // Nobody can pick from nothing.
      offers.rogueComplete();
      offers.setRogueLock(false);
    }
  }
}

/** The player has the same offer dealt anew. */
export class PveRogueCardRefreshPlugin extends BattlePluginModels {
  private readonly _refreshes = new ControlQueue(
    this.dispatcher,
    this._recordModel,
    Control.refreshCards,
    ({ btnParam }) => this.isLeft(btnParam === 0),
  );

  private isLeft(byAd: boolean): boolean {
    return this._rogueModel.specialRule.getRefreshesLeft(byAd) > 0;
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._refreshes.listen(method);
  }
  private onTick(): void {
    for (const control of this._refreshes.take()) {
      const { specialRule, eventRefreshMgr: offers } = this._rogueModel;
      const event = offers.getCurData();
      if (!event || !this.isLeft(control.btnParam === 0)) continue;
      if (control.btnParam === 0) specialRule.addRogueAdFreshedNum();
      else specialRule.addRogueFreshedNum();
      this._rogueModel.refreshCard(PLAYER);
      this.dispatcher.fire('battlerogueevent_trigger_rouge_refresh_card', event);
      this._refreshes.confirm(control);
    }
  }
}

/** A fallen boss is worth a roll of the dice, which wins further offers. */
export class PveRogueBossDiePlugin extends BattlePluginModels {
  private _bosses = 0;
  /** How many offers the dice win, while they roll. */
  private _won: number | null = null;
  private readonly _rolls = new ControlQueue(this.dispatcher, this._recordModel, Control.diceRolled);

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this._rolls.listen(method);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    if (!this.hasDisposed() && data.sceneRole.getInfo().isBoss) this._bosses++;
  }
  private onTick(): void {
    const { eventRefreshMgr: offers } = this._rogueModel;
    for (const control of this._rolls.take()) {
      if (this._won === null) continue;
      this._rolls.confirm(control);
      offers.addDatas(OfferCause.boss, this._won, this._rogueModel.getCurRogueTime());
      this._won = null;
      offers.setRogueLock(false);
    }
    if (!this._rogueModel.hasCurRogueTime) return;
    if (offers.isRogueLock || offers.hasRogueNum || this._bosses <= 0) return;
    offers.setRogueLock(true);
    this._bosses--;
    this._won = this.roll();
    this.dispatcher.fire('BattleRogueEvent_play_rogue_num', this._won);
  }
  private roll(): number {
    const sides = splitList(ChapterData.barrierConstantCfg.killBossRogue).map((part) =>
      part.split(':').map(Number),
    );
    const at = randByWeight(
      sides.map(([, weight]) => weight),
      () => this.model.random(),
    );
    return sides[at]?.[0] ?? 0;
  }
}

/** In the tower the cards were picked beforehand. */
export class PveAbyssmRogueRefreshPlugin extends PveRogueRefreshPlugin {
  private _applied = false;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    if (this._applied) return;
    this._applied = true;
    const cards: RogueOptionSettingRow[] = [];
    for (const id of this._infoModel.getCampInfo(PLAYER)?.pickedRogueEventList ?? []) {
      const row = BattleRogueData.getRogueOptionCfg(id);
      if (row) cards.push({ ...row });
      else BattleLog.w(`初始化肉鸽卡牌池，服务器给与的卡牌id在表中没有找到 id:${id}`);
    }
    for (const card of cards) this.addRogueEffect(PLAYER, card);
  }
}
