import { MainEntry } from './boot/mainEntry';

// The login finds the main part by this name.
Object.assign(globalThis, { MainEntry, _MainEntry_: MainEntry });
