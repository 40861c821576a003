import { expect, it } from 'vitest';
import { CardKind } from '../../data/cardData';
import { PLAYER_CAMP } from '../define/camps';
import { OfferCause } from '../model/rogue/rogueOffers';
import { createBattleConfig, installTestTables, TestBattle } from '../testing/testBattle';
import { PveNormalRogueRefreshPlugin } from './offerPlugins';
import { InputType } from './playerInputs';

it('allows one pick per offer, even while dice block further offers', () => {
  const card = {
    id: 1,
    cardType: CardKind.skill,
    icon: '0',
    job: -1,
    useNum: -1,
    weight: 1,
    group: 1,
    effect: '',
  };
  installTestTables({ rogueOptionSetting: [card], battlePtSetting: [{ id: 1, needBattlePt: 0 }] });
  const param = createBattleConfig([]);
  param.campInfo[PLAYER_CAMP].rogueEventList = [1];
  const battle = new TestBattle(param).listen('BG_rogue');
  const rogue = battle.scene.battleModel.getModel('cardModel');
  new PveNormalRogueRefreshPlugin(battle.scene.battleModel).onActive();
  const pickCard = (): void => {
    battle.record.tryTriggerBtn(PLAYER_CAMP, InputType.pickCard, 0);
    battle.tick();
  };
  battle.tick();
  pickCard();
  rogue.eventRefreshMgr.setRogueLock(true);
  rogue.eventRefreshMgr.addData(OfferCause.time);
  pickCard();
  expect(battle.events.length).toBe(1);
  rogue.eventRefreshMgr.setRogueLock(false);
  battle.tick();
  pickCard();
  expect(battle.events.length).toBe(2);
});
