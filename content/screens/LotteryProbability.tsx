// Draw probabilities.

import {
  Component,
  DynamicImage,
  Image,
  ImageItem,
  List,
  Package,
  RichText,
  StateController,
  Text,
} from '#screen/elements';
import { LotteryType } from '../../src/data/featureData';
import { outlinedText } from '../art/outlinedText';
import { svgImage } from '../art/svg';
import { recruitLibrary } from '../tables/recruit';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { color, QUALITIES } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const ROW_WIDTH = 512;

/** Names of the loot tables. The last digit of a table's ID is the quality: 4 for epic heroes, 14 for epic gems. */
const names = recruitLibrary.map(({ recruitID, qualityLibraryID }) => {
  const { name: qualityName, frame } = QUALITIES[qualityLibraryID % 10]!;
  const itemName = recruitID === LotteryType.Normal ? '英雄' : '宝石';
  const text = outlinedText(qualityName + itemName, { size: 26, fill: frame.light, outlineWidth: 7 });
  return (
    <ImageItem
      name={`q${recruitID}_${qualityLibraryID}`}
      image={svgImage(124, 40, text, { topLeft: [-62, -20] })}
    />
  );
});

export default (
  <Package name="LotteryProbability" id="g3vfkerw">
    {names}
    {/* Quality with its probability and the possible heroes. */}
    <Component name="LotteryProbabilityItem" id="nw3rd" size={[ROW_WIDTH, 180]}>
      <StateController name="cntr_type" states={['heroes', 'gems']} />
      <Image name="img_bg" src={lightPanel()} size={[ROW_WIDTH, 176]} constraints="height" />
      <DynamicImage name="img_q" position={[14, 12]} size={[124, 40]} fit="none" />
      <Text
        name="lb_prob"
        {...style.heading}
        color={color.accent}
        align="right"
        position={[320, 12]}
        size={[174, 40]}
      />
      <List
        name="list"
        item="Common/C_ItemB"
        layout="flowRow"
        perLine={5}
        gap={[14, 8]}
        position={[16, 62]}
        size={[558, 108]}
        scale={0.86}
        show={{ cntr_type: ['heroes'] }}
      />
    </Component>
    <Component name="LotteryProbabilityMain" id="nw3r0" size={[588, 920]}>
      <PopupPanel title="概率公示" size={[588, 920]} />
      <RichText name="txt1" {...style.heading} align="center" position={[34, 50]} size={[520, 36]} />
      <RichText name="txt2" {...style.heading} align="center" position={[34, 88]} size={[520, 36]} />
      <InsetPanel position={[28, 134]} size={[532, 746]} />
      <List
        name="list"
        item="LotteryProbabilityItem"
        layout="column"
        gap={[0, 6]}
        scroll="vertical"
        position={[38, 144]}
        size={[ROW_WIDTH, 726]}
      />
    </Component>
  </Package>
);
