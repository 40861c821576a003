// Time goes on from the day that the test run names. Only the game's clock is moved: files, limits and pauses keep the
// machine's, and pages ask the server.

import { Clock } from '../server/clock';

const { DAY = '' } = process.env;
const start = Date.parse(DAY);
if (Number.isNaN(start)) throw new Error(`DAY is no date: "${DAY}"`);
Clock.move(start - Clock.now());
