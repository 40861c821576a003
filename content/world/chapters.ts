// The way of the campaign: lands, who holds them, and names of the places.

export interface Chapter {
  id: number;
  name: string;
  /** Number of the ground under res/img/battlebg. */
  ground: number;
  /** Weak ones first: each level brings four of them, further down the list from level to level. */
  monsters: number[];
  /** Waits in the middle of the chapter … */
  captain: number;
  /** … and at its end. */
  master: number;
  places: string[];
}

export const chapters: Chapter[] = [
  {
    id: 1,
    name: '青草村',
    ground: 1,
    monsters: [2001, 2002, 2003, 2005, 2004, 2006, 2007],
    captain: 3001,
    master: 3001,
    places: [
      '村口栅栏',
      '胡萝卜地',
      '老磨坊',
      '蜂蜜林',
      '断桥渡口',
      '向日葵坡',
      '风车山丘',
      '野猪小径',
      '守望树屋',
      '鬼王的营火',
    ],
  },
  {
    id: 2,
    name: '枫叶林',
    ground: 2,
    monsters: [2003, 2008, 2016, 2014, 2009, 2015, 2007, 2013],
    captain: 3001,
    master: 3002,
    places: [
      '落叶小道',
      '橡果仓库',
      '南瓜田',
      '狐狸驿站',
      '红叶吊桥',
      '迷雾树洞',
      '稻草人谷',
      '猎人小屋',
      '枫糖工坊',
      '南瓜王的宝座',
    ],
  },
  {
    id: 3,
    name: '白骨荒原',
    ground: 4,
    monsters: [2006, 2016, 2014, 2021, 2007, 2012, 2018, 2023],
    captain: 3002,
    master: 3004,
    places: [
      '风沙关口',
      '干涸河床',
      '骆驼客栈',
      '巨兽肋骨',
      '沉睡石像',
      '流沙陷阱',
      '亡者集市',
      '断剑坟场',
      '白骨高塔',
      '元帅的军帐',
    ],
  },
  {
    id: 4,
    name: '霜雪山口',
    ground: 3,
    monsters: [2010, 2020, 2011, 2012, 2022, 2023, 2025, 2029],
    captain: 3004,
    master: 3003,
    places: [
      '雪线哨所',
      '冰湖渔村',
      '雪兔温泉',
      '冻结瀑布',
      '雪崩峡谷',
      '极光平台',
      '冰晶洞窟',
      '石人山脊',
      '北风神殿',
      '青鬼将军的雪堡',
    ],
  },
  {
    id: 5,
    name: '熔岩裂谷',
    ground: 5,
    monsters: [2019, 2017, 2024, 2031, 2032, 2030, 2035, 2036],
    captain: 3003,
    master: 3006,
    places: [
      '焦土前哨',
      '黑曜石桥',
      '火山温泉',
      '硫磺矿道',
      '龙骨熔炉',
      '火雨平原',
      '灰烬神庙',
      '恶龙旧巢',
      '裂谷深渊',
      '熔岩巨人的心脏',
    ],
  },
  {
    id: 6,
    name: '暗影王城',
    ground: 6,
    monsters: [2026, 2028, 2034, 2033, 2037, 2038, 2039, 2040],
    captain: 3005,
    master: 3008,
    places: [
      '外城城墙',
      '无月长街',
      '盗火者广场',
      '叹息回廊',
      '永夜图书馆',
      '禁军校场',
      '巫王高塔',
      '镜之大厅',
      '王座阶梯',
      '暗影王座',
    ],
  },
];
export const LEVELS_IN_CHAPTER = 10;
