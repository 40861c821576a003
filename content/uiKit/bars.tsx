import { Component, Image, Text } from '#screen/elements';
import type { ProgressData, Vec2 } from '../../src/engine/ui/format';
import { type BarColor, barFill, barTrack } from './panels';
import { style } from './text';

interface ProgressBarProps {
  name: string;
  size: Vec2;
  color: BarColor;
  /** Format of the label on the bar. By default there is no label. */
  title?: ProgressData['title'];
  fontSize?: number;
}
/** Progress bar component, with an optional label. */
export const ProgressBar = ({ name, size: [width, height], color, title, fontSize }: ProgressBarProps) => (
  <Component name={name} size={[width, height]} progress={title ? { title } : true} blocksTouches={false}>
    <Image name="img_track" src={barTrack(height)} size={[width, height]} />
    <Image name="bar" src={barFill(color, height)} position={[3, 3]} size={[width - 6, height - 6]} />
    {title && <Text name="title" {...style.hud} {...(fontSize && { fontSize })} size={[width, height - 2]} />}
  </Component>
);
