// Attributes of an item: a title and rows.

import { Component, Image, List, Text } from '#screen/elements';
import { color } from '../../uiKit/palette';
import { fadingLine } from '../../uiKit/panels';
import { style } from '../../uiKit/text';

/**
 * Produces a pair of components for one width: a row with name and value, and a block whose list
 * creates such rows by `rowName`. The caller supplies both names and IDs, so several pairs can
 * exist side by side if these differ.
 */
interface AttributeBlockProps {
  name: string;
  id: string;
  /** Name and ID of the component for rows. */
  rowName: string;
  rowId: string;
  width: number;
}
/**
 * Name and value each get half of the width, with 6 free at the outer edges: at width 300, the
 * value's box runs from 150 to 294. The list is 60 high, enough for two rows of 28.
 */
export const AttributeBlock = ({ name, id, rowName, rowId, width }: AttributeBlockProps) => [
  <Component name={rowName} id={rowId} size={[width, 28]} blocksTouches={false}>
    <Text
      name="txt_name"
      {...style.bodySecondary}
      weight={700}
      valign="middle"
      position={[6, 0]}
      size={[width / 2, 28]}
    />
    <Text
      name="txt_value"
      {...style.attribute}
      color={color.positive}
      align="right"
      position={[width / 2, 0]}
      size={[width / 2 - 6, 28]}
    />
  </Component>,
  <Component name={name} id={id} size={[width, 100]} blocksTouches={false}>
    <Text
      name="txt_title"
      {...style.attribute}
      color={color.heading}
      position={[4, 0]}
      size={[width - 8, 30]}
    />
    <Image name="img_line" src={fadingLine('right')} position={[0, 30]} size={[width, 3]} touchable={false} />
    <List name="list_attr" item={rowName} layout="column" position={[0, 36]} size={[width, 60]} />
  </Component>,
];
