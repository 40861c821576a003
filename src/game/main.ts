import { MainEntry } from './boot/mainEntry';
import { MemoryUtil } from './utils/memoryUtil';

// The login finds the main part by this name.
Object.assign(globalThis, { MainEntry, _MainEntry_: MainEntry });

/** For developers, in the browser's console. */
if (LOCAL_HOST) Object.assign(globalThis, { GMUtil: { memory: MemoryUtil.memory } });
