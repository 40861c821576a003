// Full-screen menus: background, top and bottom bars, back button.

import { DynamicImage, Image, Instance } from '#screen/elements';
import { BACKGROUND_OVERSCAN } from '../../art/landscape';
import { menuWallpaper } from '../../art/paw';
import { SquareButton } from '../../uiKit/buttons';
import { MENU_OVERSCAN, menuEdge } from '../../uiKit/panels';

/** On tall phones, screens start below the round corners, so that their centre is this far below that of the phone. */
const CENTER_OFFSET = 6;

export const MenuBackground = ({ name = 'img_wall' }: { name?: string }) => (
  <Image
    name={name}
    src={{ ...menuWallpaper(), file: 'fguibg/menu/wall.jpg' }}
    position={[0, -BACKGROUND_OVERSCAN - CENTER_OFFSET]}
    constraints="middle-middle"
  />
);

/** Top bar with the player's currencies. */
export const MenuTop = () => [
  <DynamicImage
    name="img_top"
    url={menuEdge(62, 'top')}
    position={[-4, -MENU_OVERSCAN]}
    size={[648, 62 + MENU_OVERSCAN]}
    fit="fill"
    touchable={false}
  />,
  <Instance name="money_comp" is="Common/C_TopMoneyComp" position={[8, 10]} />,
];

export const MenuBottom = () => (
  <DynamicImage
    name="img_bottom"
    url={menuEdge(100, 'bottom')}
    position={[-4, 1036]}
    size={[648, 100 + MENU_OVERSCAN]}
    fit="fill"
    constraints="bottom-bottom"
    touchable={false}
  />
);

/** Back button. Each package needs its own component. */
export const BackButton = () => <SquareButton name="BackButton" kind="danger" size={72} symbol="left" />;
