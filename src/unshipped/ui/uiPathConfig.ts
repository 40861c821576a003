// For a platform with localised images. The names of their atlases end with "_tw".

import { SystemPanels } from '../../framework/panels/systemPanels';
import { AppEnvironment } from '../../projectCore/starter/environment';

const VARIANT = 'tw';
const SUFFIX = `_${VARIANT}`;

export const UIPathConfig = {
  get systemUI(): string {
    return UIPathConfig.getAtlasRes(SystemPanels.SYSTEM_UI_NAME);
  },
  getAtlasRes: (name: string): string =>
    AppEnvironment.platformType !== VARIANT || name.endsWith(SUFFIX) ? name : name + SUFFIX,
  getAtlasResList: (names: readonly string[]): string[] => names.map(UIPathConfig.getAtlasRes),
};
