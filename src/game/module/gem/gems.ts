import { serviceOf } from '../../framework/serviceMgr';

export const gems = () => serviceOf('GemService');
