import { BuyStaminaData } from '../../src/data/featureData';
import { Stamina } from '../../src/data/storedValues';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { grant, pay } from './common/materials';

export const staminaHandlers = {
  EnergyBuyReward(context, { adFlag }) {
    const { player } = context;
    const row = BuyStaminaData.basicCfg;
    const isAd = adFlag === 1;
    const counter = isAd ? Stamina.adPurchases : Stamina.paidPurchases;
    const purchaseCount = player.get(counter);
    if (purchaseCount >= Number(isAd ? row.advertisementToplimit : row.purchaseToplimit))
      throwRequestError('no more today');
    if (!isAd) pay(context, row.purchasePrice);
    player.set(counter, purchaseCount + 1);
    return { reward: grant(context, isAd ? row.advertisementRestore : row.purchaseRestore) };
  },
  /** Does nothing, because stamina is restored before every request. */
  EnergyCheckAndRecover() {},
} satisfies RequestHandlers;
