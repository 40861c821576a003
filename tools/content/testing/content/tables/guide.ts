import { ModuleId } from '../../../../../src/data/features';

export const guideSetting = [
  {
    id: 1,
    funcId: ModuleId.Lobby,
    param: '["btn_ok","title"]',
    paramtarget: '["list",{"childindex":0},"icon"]',
  },
];
