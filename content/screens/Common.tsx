// Components that most packages share: buttons, cells, heroes, currencies, panels, and images that code loads
// by name.

import { Package, SoundItem } from '#screen/elements';
import { buttons } from './common/buttons';
import { cells } from './common/cells';
import { heroes } from './common/heroes';
import { images } from './common/images';
import { money } from './common/money';
import { attributes, panels } from './common/panels';

export default (
  <Package name="Common" id="5cl76jj4">
    {buttons}
    {cells}
    {heroes}
    {money}
    {panels}
    {attributes}
    <SoundItem name="click" file="res/sound/click.mp3" />
    {images}
  </Package>
);
