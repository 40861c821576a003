import { UIFactory } from '../../engine/ui/uiFactory';
import type { UIList } from '../../engine/ui/uiList';
import { AsyncFguiPanel } from '../../framework/panels/asyncPanels';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import type { MyZoneInfo, ZoneInfo } from '../../protocol/webReplies';
import * as Login from '../ui/Login';

type ListedZone = Pick<ZoneInfo, 'zoneId' | 'zoneName' | 'zoneStatus'> & { onlineTime?: number };
/** Storage key of the zone that the next start selects. */
export const CHOSEN_SERVER_KEY = 'SELECT_ZONEID_INGAME';
const isVisibleZone = (zone: { zoneStatus?: number }): boolean => (zone.zoneStatus ?? -1) >= 0;

export class ZoneGroupItem extends Login.Button1 {
  refresh(label: string): void {
    this.name = label;
    this.lbl_zone.text = label;
  }
}
export class ZoneItem extends Login.Button2 {
  refresh(zone: ListedZone, isCurrent: boolean): void {
    this.lbl_info.text = zone.zoneName;
    // 0: maintenance, 1: free, 2: busy, 3: full.
    this.c1.selectedIndex = zone.zoneStatus;
    this.img_current.visible = isCurrent;
  }
}

/** List of zone groups, such as the recently used zones. */
export class ZoneGroupListController {
  constructor(
    private readonly _list: UIList<Login.Button1>,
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

/** List of zones from last to first: the newest zone is at the top, and the latest login at the end of recent zones. */
export class ZoneListController {
  private _zones: ListedZone[] = [];

  constructor(
    private readonly _list: UIList<Login.Button2>,
    currentZoneId: number,
    onSelect: (zone: ListedZone) => void,
  ) {
    _list.itemRenderer = (index, cell: ZoneItem) => {
      const zone = this.getZone(index);
      cell.refresh(zone, zone.zoneId === currentZoneId);
    };
    _list.on('clickItem', (event) => onSelect(this.getZone(event.data.index)));
  }
  refresh(zones: ListedZone[]): void {
    this._zones = zones;
    this._list.numItems = zones.length;
    this._list.selectedIndex = -1;
    this._list.scrollPane?.scrollToTop();
  }
  private getZone(index: number): ListedZone {
    return this._zones[this._zones.length - 1 - index];
  }
}

/** Panel to choose a zone: groups on the left, zones on the right. */
export class SelectServerPanel extends AsyncFguiPanel<Login.SelectServerPanelSkin> {
  private _zones: ZoneInfo[] = [];
  private _ownZones: ListedZone[] = [];
  private _currentZoneId = -1;
  private _onSelect: ((zone: ListedZone) => void) | null = null;

  constructor() {
    super(Login.SelectServerPanelSkin);
  }
  setInfo(zones: ZoneInfo[], ownZones: MyZoneInfo[], _lastZoneId: number, currentZoneId: number): this {
    this._currentZoneId = currentZoneId;
    this._zones = zones.filter(isVisibleZone);
    // The player's own zones may only contain IDs, so add names and states from the list of all zones.
    const completeZones = ownZones.map((ownZone) => {
      const zone = zones.find(({ zoneId }) => zoneId === ownZone.zoneId);
      return { ...zone, ...ownZone } as ListedZone;
    });
    this._ownZones = completeZones.filter(isVisibleZone);
    return this;
  }
  setSelectFunc(callback: (zone: ListedZone) => void): this {
    this._onSelect = callback;
    return this;
  }

  protected override bind(done: () => void): void {
    Login.LoginBinder.bindAll();
    UIFactory.registerClass(Login.Button1.URL, ZoneGroupItem);
    UIFactory.registerClass(Login.Button2.URL, ZoneItem);
    done();
  }

  protected override onCreated(): void {
    const { gp_list0, gp_list1, comp_panelbg } = this.ui;
    const zones = new ZoneListController(gp_list1, this._currentZoneId, (zone) => {
      this._onSelect?.(zone);
      this.closeMe();
    });
    const recentZones = [...this._ownZones].sort((a, b) => (b.onlineTime ?? 0) - (a.onlineTime ?? 0));
    const groups = [{ label: '最近登录', zones: recentZones }, ...ZoneUtils.groupZones(this._zones)];
    const showGroup = (group: number): void => zones.refresh(groups[group].zones);
    const labels = groups.map(({ label }) => label);
    // The first group after the recent zones, if there is one.
    const selectedGroup = this._zones.length > 0 ? 1 : 0;
    new ZoneGroupListController(gp_list0, labels, showGroup).select(selectedGroup);
    showGroup(selectedGroup);
    comp_panelbg.btn_close.onClick(this.closeMe, this);
  }
}
