// The hero slots of an outpost, shared by all screens that show them.

import type { UIList } from '../../../engine/ui/uiList';
import { CC_HeroBox2 } from '../../comp/common/heroes';
import { createNonVirtualList } from '../../comp/virtualList';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import type { C_HeroBox2 } from '../../ui/Common';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';
import { adventureService } from './mapEntries';

interface HeroSlot {
  hero: UserHeroMaterial | null;
  unlock: boolean;
}

/** Lists the slots with their heroes. A badge marks free slots. */
export class HeroSlotList {
  private readonly _slotList: CL_ListComp<HeroSlot, C_HeroBox2>;
  private _outpostId = 0;

  /** Calls `onSlotClick` for clicks on unlocked slots. Locked ones show the level that unlocks them. */
  constructor(owner: UIList, onSlotClick: (slot: number, hero: UserHeroMaterial | null) => void) {
    this._slotList = createNonVirtualList<HeroSlot, C_HeroBox2>(owner, ({ hero, unlock }, cell) => {
      const cellBox = CC_HeroBox2.of(cell);
      cellBox.refresh(hero);
      cellBox.showRedComp = unlock && !hero;
      const emptyState = unlock ? 'free' : 'locked';
      cellBox.curState = hero ? 'hero' : emptyState;
    })
      // If the content of a slot changes during a tap, the tap is ignored.
      .keyedBy(({ hero, unlock }) => hero?.gId ?? unlock)
      .onClick(({ hero, unlock }, _cell, slot) => {
        if (unlock || hero) onSlotClick(slot, hero);
        else {
          const level = adventureService().houseHeroSeatUnlockLevelName(this._outpostId, slot);
          showToast(`通关【${level}】后解锁`);
        }
      });
  }
  show(outpostId: number): void {
    this._outpostId = outpostId;
    this._slotList.refresh(adventureService().getHouseHeroSeatInfo(outpostId));
  }
}
