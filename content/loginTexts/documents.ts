// Legal texts before the login, in rich text: the user agreement (c0) and the privacy policy (c1).

const head = (text: string): string => `<font color="#8a4b1f" size="24"><b>${text}</b></font>`;

export const documents = {
  c0: `${head('用户协议')}

欢迎来到爪印王国。开始游戏即表示你同意以下约定。

${head('一、账号')}
1. 在自己的电脑上游玩时，账号由本机服务器创建并保存在你的浏览器中。
2. 清除浏览器数据会失去账号，请留意。

${head('二、行为')}
1. 请友善待人，不发布伤害他人的名字或言论。
2. 请勿使用破坏公平的工具。

${head('三、虚拟物品')}
1. 游戏内的货币与道具只用于游戏本身，不能兑换现金。
2. 本机试玩中的支付不会真的扣款。

${head('四、素材')}
1. 图标：Game Icons（game-icons.net），CC BY 3.0，颜色有改动；Fluent Emoji，MIT。
2. 字体：Lilita One、猫啃什锦黑、Noto Sans SC，SIL OFL 1.1。`,
  c1: `${head('隐私政策')}

我们只保存让游戏运行所必需的内容。

${head('一、保存什么')}
1. 随机生成的账号名、你取的昵称与游戏进度。
2. 出错时的技术信息，用来修复问题。

${head('二、保存在哪里')}
全部保存在运行本游戏的服务器上；在自己的电脑上游玩时，就是你的电脑。

${head('三、你的选择')}
在自己的电脑上游玩时，删除游戏的数据目录即可删除全部内容；在别人的服务器上，请联系管理服务器的人。`,
};
