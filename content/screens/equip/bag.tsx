// Page of the player's bag, below the role.

import { Image, List, Text } from '#screen/elements';
import { panel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';

/**
 * Returns the panel, a notice and a scrolling grid with five items per row, for a page to include
 * among its own children. The notice `img_null` starts hidden, so code has to show it when the
 * list is empty.
 */
interface BagProps {
  /** Name of the list. */
  name: string;
  item: string;
  /** Gap between rows. */
  gap: number;
  emptyText: string;
}
export const Bag = ({ name, item, gap, emptyText }: BagProps) => [
  <Image name="img_panel" src={panel()} at={[6, 0]} size={[628, 400]} constraints={['width', 'height']} />,
  <Text
    name="img_null"
    text={emptyText}
    {...style.body}
    align="center"
    at={[34, 130]}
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
    margin={[4, 0, 12, 6]}
    at={[34, 20]}
    size={[584, 270]}
    constraints="height"
  />,
];
