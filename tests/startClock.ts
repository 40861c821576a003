// Starts the server's clock at the date of the test run (`DAY`). Timers and file times keep the system clock, and pages
// get the time from the server.

import { Clock } from '../server/clock';

const { DAY = '' } = process.env;
const start = Date.parse(DAY);
if (Number.isNaN(start)) throw new Error(`DAY is not a valid date: "${DAY}"`);
Clock.move(start - Clock.now());
