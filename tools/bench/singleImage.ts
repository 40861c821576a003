// Baseline of the start benchmark: a page that only shows a single image, with the same renderer as the game.

import { Application, Assets, Sprite } from 'pixi.js';

const app = new Application();
await app.init({ resizeTo: window, resolution: devicePixelRatio });
document.body.append(app.canvas);
app.stage.addChild(new Sprite(await Assets.load('image.jpg')));
// The second frame begins after the first one has rendered the image.
await new Promise(requestAnimationFrame);
await new Promise(requestAnimationFrame);
// Report the end of the start like the game.
(window as unknown as { game_js_vars: { funcMainBootEnd(): void } }).game_js_vars.funcMainBootEnd();
