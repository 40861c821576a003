import { Stamina } from '../../src/data/cells';
import { BuyStaminaData } from '../../src/data/featureData';
import { type Rules, refuse } from '../net/rules';
import { give, pay } from './common/materials';

export const staminaRules = {
  EnergyBuyReward(turn, { adFlag }) {
    const { player } = turn;
    const row = BuyStaminaData.basicCfg;
    const video = adFlag === 1;
    const counter = video ? Stamina.byAd : Stamina.byPurchase;
    const bought = player.get(counter);
    if (bought >= Number(video ? row.advertisementToplimit : row.purchaseToplimit)) refuse('no more today');
    if (!video) pay(turn, row.purchasePrice);
    player.set(counter, bought + 1);
    return { reward: give(turn, video ? row.advertisementRestore : row.purchaseRestore) };
  },
  /** Nothing is left to do: stamina that time has brought back is added before every request. */
  EnergyCheckAndRecover() {},
} satisfies Rules;
