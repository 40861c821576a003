// The hero seats of an outpost, shared by all screens that show them.

import type { UIList } from '../../../engine/ui/uiList';
import { CC_HeroBox2 } from '../../comp/common/heroes';
import { NOT_VIRTUAL } from '../../comp/recordList';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import type { C_HeroBox2 } from '../../ui/Common';
import { CL_ListComp } from '../../utils/clListComp';
import { showTip } from '../../utils/tips';
import { adventureService } from './entries';

interface HeroSlot {
  hero: UserHeroMaterial | null;
  unlock: boolean;
}
const CellPage = { HERO: 1, EMPTY: 2, LOCKED: 3 } as const;

/** Lists the seats with their heroes. A badge marks free seats. */
export class HeroSlotList {
  private readonly _list: CL_ListComp<HeroSlot, C_HeroBox2>;
  private _ventureId = 0;

  /** Calls `onSeatClick` for clicks on unlocked seats. Locked ones show the level that unlocks them. */
  constructor(owner: UIList, onSeatClick: (seat: number, hero: UserHeroMaterial | null) => void) {
    this._list = new CL_ListComp<HeroSlot, C_HeroBox2>(
      owner,
      [],
      this,
      ({ hero, unlock }, cell) => {
        const slot = CC_HeroBox2.of(cell);
        slot.refresh(hero);
        slot.showRedComp = unlock && !hero;
        const emptyPage = unlock ? CellPage.EMPTY : CellPage.LOCKED;
        slot.curState = hero ? CellPage.HERO : emptyPage;
      },
      NOT_VIRTUAL,
    )
      .keyedBy(({ hero, unlock }) => hero?.gId ?? unlock)
      .onClick(({ hero, unlock }, _cell, seat) => {
        if (unlock || hero) onSeatClick(seat, hero);
        else {
          const level = adventureService().houseHeroSeatUnlockLevelName(this._ventureId, seat);
          showTip(`通关【${level}】后解锁`);
        }
      });
  }
  show(ventureId: number): void {
    this._ventureId = ventureId;
    this._list.refresh(adventureService().getHouseHeroSeatInfo(ventureId));
  }
}
