// What comes after the login. src/main.ts loads it.

import * as game from './boot/mainEntry';
import { GMUtil } from './utils/gmUtil';

// The login starts the game through `MainEntry`. Pages of publishing platforms look for the other names.
const { MainEntry } = game;
Object.assign(globalThis, { game, MainEntry, _game_: game, _MainEntry_: MainEntry });

if (LOCAL_HOST) Object.assign(globalThis, { GMUtil });
