// A page of the player's bag, below the player.

import { Image, List } from '#screen/elements';
import { tag } from '../../kit/marks';
import { panel } from '../../kit/surfaces';

interface BagProps {
  /** Name of the list. */
  name: string;
  item: string;
  /** Between the rows. */
  gap: number;
  empty: string;
}
export const Bag = ({ name, item, gap, empty }: BagProps) => [
  <Image name="img_panel" src={panel()} at={[6, 0]} size={[628, 400]} follow={['width', 'height']} />,
  <Image name="img_null" src={tag(empty, 'off', 24)} at={[208, 130]} visible={false} />,
  <List
    name={name}
    item={item}
    layout="flowRow"
    perLine={5}
    gap={[15, gap]}
    scroll="vertical"
    margin={[4, 0, 12, 6]}
    at={[34, 20]}
    size={[584, 282]}
    follow="height"
  />,
];
