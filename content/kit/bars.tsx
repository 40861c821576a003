import { Component, Image, Text } from '#screen/elements';
import type { ProgressData, XY } from '../../src/engine/ui/format';
import { type BarColor, barFill, barTrack } from './panels';
import { style } from './text';

interface ProgressBarProps {
  name: string;
  size: XY;
  color: BarColor;
  /** What the words on the bar tell. By default there are none. */
  title?: ProgressData['title'];
  fontSize?: number;
}
/** A component that shows how far something is. */
export const ProgressBar = ({ name, size: [width, height], color, title, fontSize }: ProgressBarProps) => (
  <Component name={name} size={[width, height]} progress={title ? { title } : true} opaque={false}>
    <Image name="img_track" src={barTrack(height)} size={[width, height]} />
    <Image name="bar" src={barFill(color, height)} at={[3, 3]} size={[width - 6, height - 6]} />
    {title && <Text name="title" {...style.hud} {...(fontSize && { fontSize })} size={[width, height - 2]} />}
  </Component>
);
