// Presents a new hero.

import {
  Component,
  DynamicImage,
  Group,
  ImageItem,
  Instance,
  List,
  Package,
  Shape,
  StateController,
} from '#screen/elements';
import { HeroMaxQuality } from '../../src/data/qualities';
import { BACKGROUND_OVERSCAN } from '../art/landscape';
import { TitleRibbon } from '../uiKit/components';
import { qualityName } from '../uiKit/frames';
import { MENU_OVERSCAN } from '../uiKit/panels';
import { AnimationAnchor, TapToContinue } from './common/components';

const PINNED_TO_CENTER = 'middle-middle';

export default (
  <Package name="HeroShow" id="gulry16g">
    {Array.from({ length: HeroMaxQuality }, (_, i) => (
      <ImageItem name={`q_${i + 1}`} image={qualityName(i + 1)} />
    ))}
    <Component name="HeroShowMain" id="nw3r0" size={[640, 1136]}>
      {/* Layout of the attributes. Code always selects the new one. */}
      <StateController name="ver_ctrl" states={['new', 'old']} />
      {/* Extends the dark background behind the camera notch of tall phones. */}
      <Shape
        shape="rect"
        color="#1d1650"
        position={[0, -MENU_OVERSCAN]}
        size={[640, 1136 + 2 * MENU_OVERSCAN]}
        constraints={['width', 'height']}
        touchable={false}
      />
      <DynamicImage
        name="img_bg"
        position={[0, -BACKGROUND_OVERSCAN]}
        size={[640, 1136 + 2 * BACKGROUND_OVERSCAN]}
        fit="cover"
        constraints={PINNED_TO_CENTER}
      />
      {/* Rotating light behind the hero. */}
      <AnimationAnchor name="gp_role3" position={[320, 530]} scale={2.3} constraints={PINNED_TO_CENTER} />
      <TitleRibbon
        text="新英雄"
        position={[150, 132]}
        width={340}
        height={80}
        color="gold"
        constraints={PINNED_TO_CENTER}
      />
      <DynamicImage
        name="img_banner"
        position={[140, 250]}
        size={[40, 120]}
        fit="fill"
        constraints={PINNED_TO_CENTER}
        touchable={false}
      />
      <DynamicImage
        name="img_job"
        position={[130, 236]}
        size={[60, 60]}
        fit="contain"
        constraints={PINNED_TO_CENTER}
        touchable={false}
      />
      <DynamicImage
        name="img_name"
        position={[190, 240]}
        size={[260, 58]}
        fit="contain"
        constraints={PINNED_TO_CENTER}
        touchable={false}
      />
      <DynamicImage
        name="img_q"
        position={[260, 304]}
        size={[120, 45]}
        fit="contain"
        constraints={PINNED_TO_CENTER}
        touchable={false}
      />
      <AnimationAnchor name="gp_hero" position={[320, 694]} scale={2.6} constraints={PINNED_TO_CENTER} />
      {/* Burst of light in front of the hero. */}
      <AnimationAnchor name="gp_role2" position={[320, 560]} scale={1.7} constraints={PINNED_TO_CENTER} />
      <List
        name="list_attr"
        item="Common/C_AttrNum3"
        layout="flowRow"
        perLine={2}
        gap={[12, 10]}
        position={[54, 790]}
        size={[534, 104]}
        constraints={PINNED_TO_CENTER}
        touchable={false}
        show={{ ver_ctrl: ['new'] }}
      />
      <Group name="gp_info" show={{ ver_ctrl: ['old'] }}>
        {[0, 1, 2, 3].map((i) => (
          <Instance
            name={`comp_info${i}`}
            is="Common/C_HeroComp0"
            position={[80, 780 + i * 34]}
            constraints={PINNED_TO_CENTER}
            touchable={false}
          />
        ))}
      </Group>
      <TapToContinue y={936} constraints={PINNED_TO_CENTER} />
    </Component>
  </Package>
);
