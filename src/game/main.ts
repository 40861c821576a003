import * as game from './boot/mainEntry';
import { GMUtil } from './utils/gmUtil';

// The login finds the main part by its entry's name, the host's page by the others.
const { MainEntry } = game;
Object.assign(globalThis, { game, MainEntry, _game_: game, _MainEntry_: MainEntry });

if (LOCAL_HOST) Object.assign(globalThis, { GMUtil });
