// Inventory page below the player's role.

import { Image, List, Text } from '#screen/elements';
import { panel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';

interface InventoryProps {
  /** Name of the list. */
  name: string;
  item: string;
  /** Gap between rows. */
  gap: number;
  emptyText: string;
}
export const Inventory = ({ name, item, gap, emptyText }: InventoryProps) => [
  <Image
    name="img_panel"
    src={panel()}
    position={[6, 0]}
    size={[628, 400]}
    constraints={['width', 'height']}
  />,
  <Text
    name="img_null"
    text={emptyText}
    {...style.body}
    align="center"
    position={[34, 130]}
    size={[572, 40]}
    visible={false}
  />,
  <List
    name={name}
    item={item}
    layout="flowRow"
    perLine={5}
    gap={[15, gap]}
    scroll="vertical"
    padding={[4, 0, 12, 6]}
    position={[34, 20]}
    size={[584, 270]}
    constraints="height"
  />,
];
