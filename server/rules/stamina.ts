import { Stamina } from '../../src/data/cells';
import { BuyStaminaData } from '../../src/data/featureData';
import { type Rules, refuse } from '../net/rules';
import { grant, pay } from './common/materials';

export const staminaRules = {
  EnergyBuyReward(context, { adFlag }) {
    const { player } = context;
    const row = BuyStaminaData.basicCfg;
    const video = adFlag === 1;
    const counter = video ? Stamina.byAd : Stamina.byPurchase;
    const bought = player.get(counter);
    if (bought >= Number(video ? row.advertisementToplimit : row.purchaseToplimit)) refuse('no more today');
    if (!video) pay(context, row.purchasePrice);
    player.set(counter, bought + 1);
    return { reward: grant(context, video ? row.advertisementRestore : row.purchaseRestore) };
  },
  /** Nothing is left to do: stamina that time has brought back is added before every request. */
  EnergyCheckAndRecover() {},
} satisfies Rules;
