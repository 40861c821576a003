// What opens when. Something new comes every few levels, so that a new player is never lost and an old one never done.

import type { ModuleOpenSettingRow } from '../../src/game/data/rows';

const LEFT = '1';
const RIGHT = '2';
const toBottom = (place: number): string =>
  JSON.stringify(['comp_bottom', 'group_menu', { childindex: place }]);
const TO_LEFT = JSON.stringify(['comp_left_fun', 'list_entry']);
const TO_RIGHT = JSON.stringify(['comp_right_fun', 'list_entry']);

interface Sketch {
  id: number;
  name: string;
  /** Highest main level passed. */
  level?: number;
  /** Lobby entry and its place there. */
  side?: string;
  sort?: number;
  red?: string;
  /** Where its picture flies when it is announced. */
  fly?: string;
  push?: number;
  paid?: boolean;
}

const sketches: Sketch[] = [
  { id: 4, name: '新功能', push: 100 },
  { id: 100, name: '大厅' },
  { id: 101, name: '变强攻略', level: 3, push: 70 },
  { id: 10000, name: '出征' },
  { id: 10311, name: '关卡信息' },
  { id: 10314, name: '扫荡', level: 5 },
  { id: 10345, name: '章节奖励' },
  { id: 10403, name: '章节' },

  // The first evening
  { id: 200, name: '英雄', level: 1, red: 'LOBBY_BTN_HERO', fly: toBottom(1) },
  { id: 10378, name: '英雄阵容', level: 1 },
  { id: 300, name: '城堡', level: 2, red: 'LOBBY_BTN_CASTLE', fly: toBottom(4) },
  { id: 301, name: '爪爪大屋', level: 2 },
  { id: 302, name: '剑士营', level: 2 },
  { id: 304, name: '弓兵营', level: 2 },
  {
    id: 800,
    name: '酒馆招募',
    level: 3,
    red: 'LOBBY_BTN_LOTTERY',
    fly: JSON.stringify(['comp_right_fun', 'comp_zhaomu']),
  },
  { id: 10309, name: '英雄招募', level: 3 },
  { id: 303, name: '枪兵营', level: 4 },
  { id: 10326, name: '任务', level: 4, side: LEFT, sort: 1, red: 'TASK', fly: TO_LEFT },
  { id: 10333, name: '邮件', level: 1, side: LEFT, sort: 2, red: 'MAIL_BTN' },
  { id: 10335, name: '每日签到', level: 5, side: RIGHT, sort: 1, red: 'SIGN_IN', fly: TO_RIGHT, push: 50 },
  { id: 400, name: '商店', level: 6, red: 'SHOP', fly: toBottom(0) },
  { id: 306, name: '法师营', level: 6 },
  {
    id: 601,
    name: '王国勋章',
    level: 7,
    red: 'LOBBY_BTN_MEDAL',
    fly: JSON.stringify(['comp_left_fun', 'comp_medal']),
  },
  { id: 10371, name: '勋章', level: 7 },
  { id: 305, name: '骑兵营', level: 8 },
  { id: 10349, name: '排行榜', level: 8, side: LEFT, sort: 4, fly: TO_LEFT },

  // The first days
  { id: 500, name: '探险', level: 9, red: 'VENTURE', fly: toBottom(5) },
  { id: 514, name: '伐木场', level: 9 },
  { id: 350, name: '主角', level: 10, red: 'ROLE', fly: toBottom(2) },
  { id: 201, name: '战术', level: 10 },
  { id: 10388, name: '战术', level: 10 },
  { id: 10351, name: '聊天', level: 11, red: 'CHAT' },
  { id: 10357, name: '发言', level: 11 },
  { id: 502, name: '研究所', level: 12, red: 'FURNACE_BTN', fly: toBottom(5) },
  { id: 10331, name: '内政研究', level: 12 },
  { id: 10330, name: '军事研究', level: 12 },
  { id: 10550, name: '好友', level: 13, side: LEFT, sort: 5, red: 'FRIEND', fly: TO_LEFT },
  { id: 351, name: '装备', level: 14, fly: toBottom(2) },
  { id: 353, name: '装备', level: 14 },
  { id: 10379, name: '英雄图鉴', level: 15, red: 'HANDBOOK', fly: toBottom(1) },
  { id: 513, name: '低语森林', level: 16, fly: toBottom(5) },
  { id: 10360, name: '战役', level: 18, fly: toBottom(5) },
  { id: 10361, name: '深渊之塔', level: 18, red: 'CHALLENGEABYSS' },

  // The first weeks
  { id: 10347, name: '佣兵营地', level: 20, red: 'SOLDIER_STORE', fly: toBottom(5) },
  { id: 501, name: '矿洞', level: 22, red: 'MINECAVE_BTN', fly: toBottom(5) },
  { id: 354, name: '宝石', level: 24, red: 'ROLE_GEM', fly: toBottom(2) },
  { id: 10600, name: '宝石密室', level: 24, red: 'LOTTERY_TREASURE' },
  { id: 10336, name: '每周目标', level: 26, side: RIGHT, sort: 3, red: 'WEEKLY_TARGET', fly: TO_RIGHT },
  { id: 10392, name: '酒馆客人', level: 28, red: 'LOBBY_BTN_BARTENDER' },
  { id: 10393, name: '酒馆客人', level: 28 },
  { id: 511, name: '藏宝海湾', level: 30, fly: toBottom(5) },
  { id: 10302, name: '英雄共鸣', level: 32 },
  { id: 512, name: '暗潮秘境', level: 36, fly: toBottom(5) },
  { id: 10395, name: '时装', level: 40, fly: toBottom(2) },
  { id: 10387, name: '时装', level: 40 },

  // Offers
  { id: 700, name: '福利', level: 5, side: RIGHT, sort: 2, red: 'ACTIVITY_BTN' },
  { id: 701, name: '每日礼包', level: 5, red: 'GIFT_DAILY' },
  { id: 702, name: '每周礼包', level: 10, red: 'GIFT_WEEKLY' },
  { id: 703, name: '每月礼包', level: 15, red: 'GIFT_MONTHLY' },
  { id: 704, name: '累计充值', level: 5, red: 'GIFT_RECHARGE', paid: true },
  { id: 900, name: '通行证', level: 8, paid: true, red: 'PERMITS_BTN' },
  { id: 901, name: '体力通行证', level: 8, paid: true, red: 'PERMITS_PHYSICAL' },
  { id: 10344, name: '首充礼包', level: 4, side: RIGHT, sort: 4, red: 'FIRST_PAY', push: 40, paid: true },
  { id: 10348, name: '升级礼包', level: 10, side: RIGHT, sort: 5, push: 30, paid: true },
  { id: 10354, name: '限时礼包', level: 10, side: RIGHT, sort: 6, push: 60, paid: true },
  { id: 10356, name: '钻石圣杯', level: 12, side: RIGHT, sort: 7, paid: true },
  { id: 10397, name: '时装特卖', level: 40, side: RIGHT, sort: 8, paid: true },
  { id: 10382, name: '特权卡', level: 3, paid: true },
  { id: 10400, name: '月卡', level: 5, paid: true, red: 'LOBBY_MONTHCARD' },
  { id: 10384, name: '每日分享', level: 5 },
  { id: 10399, name: '入口奖励', level: 5 },
];

export const moduleOpenSetting: ModuleOpenSettingRow[] = sketches.map(
  ({ id, name, level = 0, side = '', sort = 0, red = '', fly = '', push, paid = false }) => ({
    id,
    name,
    conditions: level > 0 ? `1:${level}` : '-1',
    show: level > 0 ? `通关第${level}关后开启` : '',
    isRecharge: Number(paid),
    isShow: 1,
    param: fly,
    reward: Number(fly !== ''),
    push: push ? String(push) : '',
    redId: red,
    side,
    sort,
  }),
);
