// Small popup with an image, a thank-you text and rewards.

import { DynamicImage, Image, Instance, Text } from '#screen/elements';
import { icon } from '../../uiKit/badges';
import { InsetPanel, PopupPanel } from '../../uiKit/components';
import { lightPanel } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { ItemRow } from '../common/components';

export const THANK_YOU_SIZE: [number, number] = [520, 520];

interface ThanksProps {
  title: string;
  symbol: string;
  text: string;
  /** Name of the list of rewards. */
  list: string;
}
export const ThankYouPopup = ({ title, symbol, text, list }: ThanksProps) => [
  <PopupPanel title={title} size={THANK_YOU_SIZE} />,
  <DynamicImage
    name="loader_bg"
    url={lightPanel()}
    position={[34, 54]}
    size={[452, 176]}
    fit="fill"
    touchable={false}
  />,
  <Image name="img_symbol" src={icon(symbol, 110)} position={[205, 62]} touchable={false} />,
  <Text
    text={text}
    {...style.heading}
    align="center"
    position={[44, 180]}
    size={[432, 38]}
    autoSize="shrink"
  />,
  <InsetPanel position={[34, 244]} size={[452, 130]} />,
  <ItemRow name={list} gap={12} position={[44, 260]} size={[432, 102]} />,
  <Instance name="btn_close" is="Common/ButtonClose" position={[THANK_YOU_SIZE[0] - 52, -20]} />,
];
