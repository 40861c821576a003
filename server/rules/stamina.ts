import { BuyStaminaData } from '../../src/game/data/featureData';
import { checkCount, type Rules, refuse } from '../net/rules';
import { Cell } from './ground/cells';
import { give, pay } from './ground/materials';

const BY_VIDEO = 3;
const BY_MONEY = 4;

export const staminaRules: Rules = {
  EnergyBuyReward(turn, { adFlag }) {
    const { player } = turn;
    const row = BuyStaminaData.basicCfg;
    const video = checkCount(adFlag, 1, 0) === 1;
    const counter = video ? BY_VIDEO : BY_MONEY;
    const bought = player.get(Cell.STAMINA, counter, 0);
    if (bought >= Number(video ? row.advertisementToplimit : row.purchaseToplimit)) refuse('no more today');
    if (!video) pay(turn, row.purchasePrice);
    player.set(Cell.STAMINA, counter, bought + 1);
    return { reward: give(turn, video ? row.advertisementRestore : row.purchaseRestore) };
  },
  /** Time has passed before every request already. */
  EnergyCheckAndRecover() {},
};
