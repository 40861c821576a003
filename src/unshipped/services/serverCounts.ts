// For materials whose counts the server stores outside of the player data. It sends all counts on request, and later
// pushes changed ones. The second class is for unique materials that follow `UserDataService`.

import type { AppEvent } from '../../base/events';
import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import type { InMessage } from '../../framework/net/outMessage';
import { onDataChange } from '../../game/services/featureService';
import {
  GenGameUserCountMaterialService,
  GenGameUserUniqueMaterialService,
} from '../../game/services/material/genMaterialServices';
import type { Material, UserUniqueMaterial } from '../../projectCore/services/materials';

/** Message ID of the push with changed counts. */
export const OBTAIN_GOODS_CHANGE = '4_3';

export abstract class GameUserCountMaterialService<
  Definition extends Material = Material,
> extends GenGameUserCountMaterialService<Definition> {
  private _hasReceivedCounts = false;

  /** Command that requests all counts. */
  abstract getAllDataCmd(): string;

  hasInitSuccess(): boolean {
    return this._hasReceivedCounts;
  }
  override childInit(): void {
    this.getServerMaterialCount();
    super.childInit();
  }
  override afterInit(): void {
    NetManager.instance.on(OBTAIN_GOODS_CHANGE, this.onGoodsChange, this);
  }
  override handleReconnect(): void {
    this._hasReceivedCounts = false;
    this.getServerMaterialCount();
  }
  override getCount(id: number): number {
    return this._ownedItems.get(id)?.count ?? 0;
  }

  /** Requests all counts, and stores them when the reply arrives. */
  getServerMaterialCount(): void {
    const request = this.getAllDataCmd();
    NetManager.instance.send(this.getOutMsg(request), (reply) => {
      try {
        this.parseUserMaterial(reply);
        this._hasReceivedCounts = true;
      } catch (error) {
        reportError(`get material fail!${request}`, error);
      }
    });
  }
  parseUserMaterial(reply: InMessage): void {
    for (let remaining = reply.readInt(); remaining > 0; remaining--)
      this.setCount(reply.readInt(), reply.readDouble());
  }
  /** Applies the new counts of this material type. The message contains the counts of all types. */
  onGoodsChange({ data: push }: AppEvent<InMessage>): void {
    // Rewinds, because the services of other material types read the same message.
    push.position = 0;
    for (let remaining = push.readInt(); remaining > 0; remaining--) {
      const type = push.readByte();
      const id = push.readInt();
      const count = push.readDouble();
      push.readDouble(); // Skips a field that isn't used.
      if (type === this.getMaterialType()) this.setCount(id, count);
    }
  }
  private setCount(id: number, count: number): void {
    const record = this.createUserCountMaterial(id, count);
    if (record) this.updateMyMaterial(record);
  }
}

export abstract class GameUserUniqueMaterialService<
  Definition extends Material = Material,
  Owned extends UserUniqueMaterial<Definition> = UserUniqueMaterial<Definition>,
> extends GenGameUserUniqueMaterialService<Definition, Owned> {
  override afterInit(): void {
    onDataChange((type, id) => this.onPushDataChange(type, id));
  }
}
