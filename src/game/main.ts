import { MainEntry } from './boot/mainEntry';
import { GMUtil } from './utils/gmUtil';

// The login finds the main part by this name.
Object.assign(globalThis, { MainEntry, _MainEntry_: MainEntry });

if (LOCAL_HOST) Object.assign(globalThis, { GMUtil });
