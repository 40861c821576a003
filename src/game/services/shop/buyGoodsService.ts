import { BonusItem } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { GameModuleMgr } from '../../registry/gameModuleMgr';

/** Contents of the dialog. The callbacks receive the selected quantity. */
export interface BuyGoodsInfo {
  goods: BonusItem;
  /** Price per item. */
  cost: BonusItem;
  min: number;
  max: number;
  affirmCb: ((count: number) => void) | null;
  cancelCb: ((count: number) => void) | null;
}

/** Asks for the quantity of goods or stamina that the player wants to buy. */
export class BuyGoodsService extends ServiceBase {
  override getModuleId(): FeatureId {
    return FeatureId.BuyGoods;
  }
  /** Opens the dialog. `cost` can be a list of prices, of which the first one that isn't free is used. */
  buy(
    goods: string,
    cost: string,
    affirmCb: BuyGoodsInfo['affirmCb'],
    max = 99,
    cancelCb: BuyGoodsInfo['cancelCb'] = null,
    min = 1,
  ): void {
    const item = BonusItem.parseFromString(goods);
    const price = BonusItem.parseFromString(cost.split('#').find((entry) => entry.includes(':')));
    if (!item || !price) return;
    const info: BuyGoodsInfo = { goods: item, cost: price, min, max, affirmCb, cancelCb };
    GameModuleMgr.me.openModule(FeatureId.BuyGoods, info);
  }
}
