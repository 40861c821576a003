// Random names combine an entry of the first list with one of the second.

const FIRST_NAMES =
  '软糖 奶油 焦糖 薄荷 抹茶 布丁 可可 蜂蜜 椰果 柠檬 团团 圆圆 绒绒 毛毛 暖暖 呼呼 咕噜 喵喵 汪汪 嘟嘟 勇敢 机灵 贪睡 爱笑 迷糊 慢吞 闪亮 认真 快乐 神气 月光 星尘 晨露 晚风 落叶 彩云 山谷 森林 溪边 雪原';
const SECOND_NAMES =
  '爪爪 小猫 小狗 狐狸 熊熊 兔兔 松鼠 刺猬 水獭 浣熊 骑士 剑客 射手 法师 队长 船长 守卫 旅人 学徒 大王 面包 饼干 汤圆 丸子 团子 蘑菇 橡果 铃铛 灯笼 风筝';

export const randomNames = [FIRST_NAMES.split(' '), SECOND_NAMES.split(' ')];
