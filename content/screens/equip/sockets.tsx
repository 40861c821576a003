// Gem slot of an item: as a row with the gem's effect, or as one of five sockets in a row.

import { Component, Image, Instance, type JsxNode, StateController, Text } from '#screen/elements';
import { LightPanel } from '../../uiKit/components';
import { emptyCell } from '../../uiKit/frames';
import { style } from '../../uiKit/text';

const ROW_HEIGHT = 68;
const SOCKET_SIZE = 60;

interface GemSlotProps {
  name: string;
  id: string;
  /** Width of a row, also of an empty one. */
  width: number;
  /** Width of the space for buttons at the right end of a row. */
  buttonAreaWidth?: number;
  children?: JsxNode;
}
export const GemSlot = ({ name, id, width, buttonAreaWidth = 0, children }: GemSlotProps) => (
  <Component name={name} id={id} size={[width, ROW_HEIGHT]}>
    <StateController name="ctrl" states={['empty', 'gem']} />
    <Image
      name="img_socket"
      src={emptyCell()}
      position={[(width - SOCKET_SIZE) / 2, 2]}
      size={[SOCKET_SIZE, SOCKET_SIZE + 2]}
      constraints="center-center"
      show={{ ctrl: ['empty'] }}
    />
    <LightPanel position={[0, 0]} size={[width, ROW_HEIGHT - 4]} show={{ ctrl: ['gem'] }} />
    <Instance
      name="comp_gem"
      is="Common/C_GemBox"
      position={[10, 5]}
      scale={0.54}
      show={{ ctrl: ['gem'] }}
      touchable={buttonAreaWidth > 0}
    />
    <Text
      name="txt_effect"
      {...style.body}
      fontSize={18}
      leading={4}
      valign="middle"
      position={[78, 4]}
      size={[width - 90 - buttonAreaWidth, ROW_HEIGHT - 12]}
      autoSize="shrink"
      show={{ ctrl: ['gem'] }}
    />
    {children}
  </Component>
);
