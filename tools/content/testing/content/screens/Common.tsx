import {
  ClipItem,
  Component,
  FontItem,
  Image,
  ImageItem,
  Package,
  SoundItem,
  StateController,
  Text,
} from '#screen/elements';
import { BLUE, GREEN, RED, rect } from '../shapes';

export default (
  <Package name="Common" id="common00">
    <ImageItem name="job_1" image={RED} />
    <ImageItem name="Star_1" image={rect([8, 8], '#0ff', [0, 0, 8, 8])} />
    <ImageItem
      name="wide"
      image={{
        kind: 'svgImage',
        size: [120, 120],
        svg: '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 20"><rect x="18" y="8" width="4" height="6" fill="#f00"/></svg>',
      }}
    />
    <ClipItem name="blink" id="blink" frameRate={8} frames={[GREEN, BLUE, GREEN]} />
    <FontItem name="digits" fontSize={20} isTintable glyphs={{ 1: BLUE, 2: GREEN }} />
    <SoundItem name="click" file="res/sound/beep.mp3" />
    <Component name="Key" id="key01" size={[80, 40]} button={{ mode: 'check', pressEffect: 'dark' }}>
      <StateController name="button" states={['up', 'down']} />
      <Image name="img_face" src={rect([80, 40], '#fff', [0, 0, 80, 40], { nineSlice: [8, 8, 64, 24] })} />
      <Text name="title" text="OK" size={[80, 40]} />
    </Component>
    <Component name="Bar" size={[100, 10]} progress={{ title: 'percent' }}>
      <Image name="bar" src={BLUE} size={[100, 10]} />
    </Component>
  </Package>
);
