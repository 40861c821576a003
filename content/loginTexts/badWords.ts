// Words that names and chat messages can't contain: insults, gambling, and scams.

export const badWords = (
  '傻逼 煞笔 沙比 妈的 他妈 操你 草你 尼玛 滚蛋 去死 贱人 婊子 王八蛋 混蛋 垃圾人 脑残 智障 废物 白痴 ' +
  '赌博 赌场 博彩 六合彩 时时彩 外挂 私服 代练 代充 刷钻 刷金 加微信 加扣扣 加群领 送钻石 卖号 买号 ' +
  '色情 裸聊 约炮 援交 毒品 冰毒 大麻 枪支 炸弹 客服 官方 管理员 fuck shit bitch asshole admin'
).split(' ');
