// The tree of badges: a red leaf lights every button on the way to it.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { reportError } from '../../base/report';
import { RedPointManager } from '../../framework/services/redPointManager';
import { RedPointNode } from '../../projectCore/ui/redPointNode';
import { CastleData } from '../data/castleData';
import { serviceOf, watch } from '../framework/serviceMgr';
import {
  BASE,
  campSkillRule,
  castleRule,
  type LeafRule,
  leafRules,
  lotteryRule,
  rogueSkillRule,
} from './leaves';
import { type RedPointType, RedPointTypeIds as Type } from './typeIds';

class RedLeaf extends RedPointNode implements IFrameListener {
  constructor(private readonly _rule: LeafRule) {
    super();
    this.setListeners(true);
    if (!_rule.late) this.refreshRedStatus();
  }
  /** The rule arrives after the base has been built. */
  override init(): void {}

  override setListeners(on: boolean): void {
    watch(this._rule.on, on ? 'on' : 'off', this.refreshRedStatus, this);
    if (!this._rule.every) return;
    if (on) EnterFrameDispatcher.instance.addTimeListener(this, this._rule.every);
    else EnterFrameDispatcher.instance.off(this);
  }
  onEnterFrame(): void {
    this.refreshRedStatus();
  }
  override refreshRedStatus(): void {
    const modules = serviceOf('ModuleOpenService');
    const open = (this._rule.gate ?? []).every((id) => modules.tryModuleOpen(id));
    if (open || !this._rule.keepWhileClosed) this.setSelfRedStatus(open && this.isShowRed());
  }
  isShowRed(): boolean {
    try {
      return Boolean(this._rule.isRed());
    } catch (error) {
      // A badge is not worth a game that doesn't start.
      reportError(`badge ${this.nodeId}`, error);
      return false;
    }
  }
}

type Branch = { [K in RedPointType]?: Branch };
/** Parents come before their children; the places of single items hang in it too. */
const TREE: Branch = {
  CHAT: {},
  LOBBY_BTN_HERO: { HERO_CULTIVATE: { HERO_CAN_STAR_UP: {}, HANDBOOK: {} } },
  LOBBY_BTN_CASTLE: {},
  LOBBY_BTN_LOTTERY: { LOTTERY_ROLE: {}, LOTTERY_TREASURE: {} },
  VENTURE: {
    VENTURE_HOUSE: {},
    SOLDIER_STORE: {},
    MINECAVE_BTN: { MINECAVE_BTN_ITEM: {} },
    FURNACE_BTN: { FURNACE_ECO: {}, FURNACE_BATTLE: {} },
    CHALLENGEABYSS: {},
  },
  FRIEND: { FRIENDAPPLY: {}, FRIENDPHYSICAL: {} },
  MAIL_BTN: {},
  ROLE: { ROLE_EQUIP: { EQUIP_SMITHING: {} }, ROLE_GEM: { GEM_INLAY: {} }, HERO_TACTICS: {} },
  SIGN_IN: { TODAY_SIGN_IN: {} },
  SHOP: { FREE_GOODS: {} },
  LOBBY_MONTHCARD: { MONTH_CARD: {} },
  TASK: { DAILY_TASK: {}, ACHIVE_TASK: {} },
  ACTIVITY_BTN: { GIFT_DAILY: {}, GIFT_WEEKLY: {}, GIFT_MONTHLY: {}, GIFT_RECHARGE: {} },
  WEEKLY_TARGET: {},
  FIRST_PAY: {},
  PERMITS_BTN: { PERMITS_PHYSICAL: {} },
  LOBBY_BTN_MEDAL: {},
  LOBBY_BTN_BARTENDER: {},
  CHAPTER_REWARD: {},
};

const ROOT = -1;
const CAREERS = [1, 2, 3, 4, 5];
const LOTTERIES: [RedPointType, RedPointType, number][] = [
  ['LOTTERY_ITEM', 'LOTTERY_ROLE', 1],
  ['LOTTERY_TREASURE_ITEM', 'LOTTERY_TREASURE', 2],
];

export const RedPointInitNavigator = {
  /** Once, when all services have started. */
  init(): void {
    const manager = RedPointManager.instance;
    manager.setDefaultType2IdFunc((type, subId) =>
      subId === undefined ? type : 1_000_000 * subId + 1000 * type,
    );
    const add = (branch: Branch, parent: number): void => {
      for (const [name, children] of Object.entries(branch) as [RedPointType, Branch][]) {
        const rule = leafRules[name];
        manager.registerRedNode(Type[name], rule ? new RedLeaf(rule) : new RedPointNode(), parent);
        add(children, Type[name]);
      }
    };
    add(TREE, ROOT);

    const addItem = (type: RedPointType, subId: number, rule: LeafRule, parent: number): void =>
      manager.registerRedNode(manager.getFinalIdByTypeId(Type[type], subId), new RedLeaf(rule), parent);
    const castleNode = (type: number): number =>
      manager.getFinalIdByTypeId(Type.CASTLE_CAN_LEVEL_UP_ITEM, type);
    for (const type of [BASE, ...CAREERS])
      addItem('CASTLE_CAN_LEVEL_UP_ITEM', type, castleRule(type), Type.LOBBY_BTN_CASTLE);
    for (const { id } of CastleData.getUnitUnlockCfgList(BASE))
      addItem('CASTLE_SKILL_CAN_LEVEL_UP_ITEM', id, campSkillRule(id), castleNode(BASE));
    for (const [type, parent, lottery] of LOTTERIES)
      addItem(type, lottery, lotteryRule(lottery), Type[parent]);
    for (const career of CAREERS)
      addItem('BATTLE_ROGUE_SKILL', career, rogueSkillRule(career), castleNode(career));
  },
};
