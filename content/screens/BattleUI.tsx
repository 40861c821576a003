// Battle UI, displayed over the battlefield.

import { Package } from '#screen/elements';
import { cards } from './battle/cards';
import { fonts, images } from './battle/components';
import { hints } from './battle/hints';
import { hud } from './battle/hud';
import { panels } from './battle/panels';

export default (
  <Package name="BattleUI" id="f4s2vnn5">
    {fonts}
    {images}
    {cards}
    {hud}
    {hints}
    {panels}
  </Package>
);
