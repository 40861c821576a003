// Entry point of the game after the login. Loaded by src/main.ts.

import * as game from './boot/mainEntry';
import { GMUtil } from './utils/gmUtil';

// The login starts the game through `MainEntry`. Host pages of publishing platforms use the other names.
const { MainEntry } = game;
Object.assign(globalThis, { game, MainEntry, _game_: game, _MainEntry_: MainEntry });

if (SIMULATES_PLATFORM) Object.assign(globalThis, { GMUtil });
