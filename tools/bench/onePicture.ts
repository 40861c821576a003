// The least that a page with this renderer does: the game's start is measured beside it.

import { Application, Assets, Sprite } from 'pixi.js';

const app = new Application();
await app.init({ resizeTo: window, resolution: devicePixelRatio });
document.body.append(app.canvas);
app.stage.addChild(new Sprite(await Assets.load('picture.jpg')));
await new Promise(requestAnimationFrame);
await new Promise(requestAnimationFrame);
// Tells it as the game does.
(window as any).game_js_vars.funcMainBootEnd();
