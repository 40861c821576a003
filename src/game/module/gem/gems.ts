import { serviceOf } from '../../framework/serviceMgr';

export const gemService = () => serviceOf('GemService');
