import { expect, it, vi } from 'vitest';
import { ByteWriter } from '../../base/bytes';
import type { FeatureId, StoredValueType } from '../../base/ids';
import { NetManager } from '../../framework/net/netManager';
import { InMessage } from '../../framework/net/outMessage';
import { ServiceKit } from '../../game/services/testing/serviceKit';
import { GenGameMaterialBase } from '../../projectCore/services/materials';
import { GameUserCountMaterialService, OBTAIN_GOODS_CHANGE } from './serverCounts';

const TYPE = 90;
const COIN = 5;
class CoinService extends GameUserCountMaterialService {
  getAllDataCmd = () => '4_1';
  override getModuleId = () => 9000 as FeatureId;
  override getMaterialType = () => TYPE;
  override getGenDataType = () => 90 as StoredValueType;
  override childInit(): void {
    this._materials.set(COIN, new GenGameMaterialBase(TYPE, COIN));
    super.childInit();
  }
}

it('counts follow the initial response and later messages of the server', () => {
  const send = vi.spyOn(NetManager.instance, 'send').mockReturnValue(undefined);
  const coins = new ServiceKit().start(new CoinService());
  expect(coins.hasInitSuccess()).toBe(false);
  const initialCounts = new ByteWriter().writeInt(1).writeInt(COIN).writeDouble(7);
  send.mock.calls[0][1]!(new InMessage('4_1', initialCounts.toBytes()));
  expect([coins.hasInitSuccess(), coins.getCount(COIN)]).toEqual([true, 7]);

  const push = new ByteWriter().writeInt(2);
  for (const [type, count] of [
    [TYPE + 1, 1],
    [TYPE, 9],
  ])
    push.writeByte(type).writeInt(COIN).writeDouble(count).writeDouble(0);
  NetManager.instance.fire(OBTAIN_GOODS_CHANGE, new InMessage(OBTAIN_GOODS_CHANGE, push.toBytes()));
  expect(coins.getCount(COIN)).toBe(9);
});
