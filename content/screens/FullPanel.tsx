// Full-screen frame for features with tabs: currencies at the top, tabs and back button at the bottom.

import {
  Component,
  DynamicImage,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  StateController,
} from '#screen/elements';
import { FeatureId } from '../../src/data/features';
import { featureLabel } from '../art/files/featureIcons';
import { outlinedText } from '../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { NotificationBadge } from './common/components';
import { BackButton, MenuBackground, MenuBottom, MenuTop } from './common/menu';

/** Features whose tabs appear in this frame. */
const FEATURE_IDS = [
  FeatureId.ChapterReward,
  FeatureId.Lottery,
  FeatureId.LotteryTreasure,
  FeatureId.FurnaceBattle,
  FeatureId.FurnaceEco,
  FeatureId.GiftDaily,
  FeatureId.GiftWeekly,
  FeatureId.GiftMonthly,
  FeatureId.GiftRecharge,
  FeatureId.PhysicalPermits,
  FeatureId.Medal,
  FeatureId.Bartender,
  FeatureId.Fashion,
];
const TAB_WIDTH = 100;
const icons = FEATURE_IDS.map((id) => {
  const { icon, name } = featureLabel(id, 54);
  return (
    <ImageItem
      name={String(id)}
      image={svgImage(
        TAB_WIDTH,
        96,
        transform(icon, { x: TAB_WIDTH / 2, y: 36 }) +
          transform(outlinedText(name, { size: 22, outlineWidth: 5.4 }), { x: TAB_WIDTH / 2, y: 78 }),
      )}
    />
  );
});
/** Rounded only at the top, because the rectangles extend beyond the bottom edge. */
const selectedTab = svgImage(
  TAB_WIDTH,
  110,
  draw((defs) => {
    const outline = `<rect x="0" y="0" width="${TAB_WIDTH}" height="140" rx="22" fill="${OUTLINE_COLOR}" />`;
    const highlight = `<rect x="4" y="4" width="${TAB_WIDTH - 8}" height="140" rx="18" fill="#fffbe0" />`;
    const body = `<rect x="4" y="7" width="${TAB_WIDTH - 8}" height="140" rx="17" fill="${defs.gradient('#ffe98a', '#ffa51f')}" />`;
    return `
    ${outline}${highlight}${body}`;
  }),
);

export default (
  <Package name="FullPanel" id="k4wj4de7">
    {icons}
    <Component
      name="C_ButtonP8"
      id="u3nux76"
      size={[TAB_WIDTH, 110]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Image name="img_selected" src={selectedTab} show={{ button: ['down'] }} />
      <DynamicImage name="icon" position={[0, 8]} size={[TAB_WIDTH, 96]} fit="none" />
      <NotificationBadge corner={[TAB_WIDTH - 4, 12]} />
    </Component>
    <BackButton />
    <Component name="PageContainer" size={[640, 1136]} blocksTouches={false} />

    <Component name="FullPanelMain" id="igrex6h" size={[640, 1136]}>
      <MenuBackground />
      <Instance name="panel_container" is="PageContainer" constraints={['width', 'height']} />
      <MenuTop />
      <MenuBottom />
      <List
        name="list"
        item="C_ButtonP8"
        layout="row"
        gap={[8, 0]}
        selection="single"
        position={[110, 1026]}
        size={[520, 110]}
        constraints="bottom-bottom"
      />
      <Instance name="btn_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
