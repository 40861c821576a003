// Choosing a zone: groups on the left, zones on the right.

import { UIFactory } from '../../engine/ui/uiFactory';
import type { UIList } from '../../engine/ui/uiList';
import { AsyncFguiPanel } from '../../framework/panels/asyncPanels';
import { type MyZoneInfo, type ZoneInfo, ZoneUtils } from '../../projectCore/net/zoneUtils';
import * as Login from '../ui/Login';

type Zone = Pick<ZoneInfo, 'zoneId' | 'zoneName' | 'zoneStatus'> & { onlineTime?: number };
/** Stored under this key: the zone that the next start offers first. */
export const CHOSEN_ZONE_KEY = 'SELECT_ZONEID_INGAME';
const isVisibleZone = (zone: { zoneStatus?: number }): boolean => (zone.zoneStatus ?? -1) >= 0;

export class ZoneGroupItem extends Login.Button1 {
  refresh(label: string): void {
    this.name = label;
    this.lbl_zone.text = label;
  }
}
export class ZoneItem extends Login.Button2 {
  refresh(zone: Zone, current: boolean): void {
    this.lbl_info.text = zone.zoneName;
    this.c1.selectedIndex = zone.zoneStatus;
    this.img_here.visible = current;
  }
}

export class ZoneGroupListController {
  constructor(
    private readonly _list: UIList,
    labels: string[],
    onSelect: (group: number) => void,
  ) {
    _list.itemRenderer = (index, cell: ZoneGroupItem) => cell.refresh(labels[index]);
    _list.numItems = labels.length;
    _list.on('clickItem', (event) => onSelect(event.data.index));
  }
  select(group: number): void {
    this._list.selectedIndex = group;
  }
}

/** The list runs from its last zone to its first. */
export class ZoneListController {
  private _zones: Zone[] = [];

  constructor(
    private readonly _list: UIList,
    current: number,
    onSelect: (zone: Zone) => void,
  ) {
    _list.itemRenderer = (index, cell: ZoneItem) => {
      const zone = this.at(index);
      cell.refresh(zone, zone.zoneId === current);
    };
    _list.on('clickItem', (event) => onSelect(this.at(event.data.index)));
  }
  refresh(zones: Zone[]): void {
    this._zones = zones;
    this._list.numItems = zones.length;
    this._list.selectedIndex = -1;
    this._list.scrollPane?.scrollTop();
  }
  private at(index: number): Zone {
    return this._zones[this._zones.length - 1 - index];
  }
}

export class SelectServerPanel extends AsyncFguiPanel<Login.SelectServerPanelSkin> {
  private _zones: ZoneInfo[] = [];
  private _mine: Zone[] = [];
  private _current = -1;
  private _select: ((zone: Zone) => void) | null = null;

  constructor() {
    super(Login.SelectServerPanelSkin);
  }
  setInfo(zones: ZoneInfo[], mine: MyZoneInfo[], _lastZoneId: number, current: number): this {
    this._current = current;
    this._zones = zones.filter(isVisibleZone);
    // The player's own zones may come as mere ids: the list of all zones adds names and states.
    const known = mine.map(
      (own): Zone => ({ ...zones.find((zone) => zone.zoneId === own.zoneId)!, ...own }) as Zone,
    );
    this._mine = known.filter(isVisibleZone);
    return this;
  }
  setSelectFunc(callback: (zone: Zone) => void): this {
    this._select = callback;
    return this;
  }

  protected override bind(done: () => void): void {
    Login.LoginBinder.bindAll();
    UIFactory.setExtension(Login.Button1.URL, ZoneGroupItem);
    UIFactory.setExtension(Login.Button2.URL, ZoneItem);
    done();
  }

  protected override onCreated(): void {
    const { gp_list0, gp_list1, comp_panelbg } = this.ui as any;
    const zones = new ZoneListController(gp_list1, this._current, (zone) => {
      this._select?.(zone);
      this.closeMe();
    });
    const recent = [...this._mine].sort((a, b) => (b.onlineTime ?? 0) - (a.onlineTime ?? 0));
    const groups = [{ label: '最近登录', zones: recent }, ...ZoneUtils.groupZones(this._zones)];
    const show = (group: number): void => zones.refresh(groups[group].zones);
    const labels = groups.map(({ label }) => label);
    const first = this._zones.length > 0 ? 1 : 0;
    new ZoneGroupListController(gp_list0, labels, show).select(first);
    show(first);
    comp_panelbg.btn_close.onClick(this.closeMe, this);
  }
}
