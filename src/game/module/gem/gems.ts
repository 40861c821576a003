import { serviceOf } from '../../registry/serviceMgr';

export const gemService = () => serviceOf('GemService');
