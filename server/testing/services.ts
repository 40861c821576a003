// The game's own services, joined to the server's rules without a page or a network.

import { ByteReader } from '../../src/base/bytes';
import { ClockTimeDispatcher } from '../../src/base/clockTimeDispatcher';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { getTimer } from '../../src/base/getTimer';
import { type Frame, FrameKind, NO_REPLY, readFrame, writeFrame } from '../../src/base/wire';
import { NetManager } from '../../src/framework/net/netManager';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { connectGameState } from '../../src/game/boot/gameStateLinks';
import { MDispatchMgr } from '../../src/game/framework/mDispatchMgr';
import { coreServices, moduleTable } from '../../src/game/framework/moduleTable';
import { ServiceMgr, serviceOf } from '../../src/game/framework/serviceMgr';
import type { ServiceName } from '../../src/game/framework/serviceNames';
import { serviceClasses } from '../../src/game/services/serviceClasses';
import { Clock } from '../clock';
import { lastLine } from '../log';
import type { testGame } from './game';

/** Within so many frames, and after so many ms, all that follows from a change has happened. */
const FRAMES = 30;
const FRAME_MS = 16;
const SECONDS = 12_000;

/**
 * Once in a process: the services are the game's only ones. Afterwards `serviceOf` answers them, requests reach the
 * server and its pushes come back at once. The tables are there already; `passTimers` lets timers run for so many ms.
 */
export function startServices(server: ReturnType<typeof testGame>, passTimers: (ms: number) => void) {
  const tips: string[] = [];
  const refused: string[] = [];
  const sent: Frame[] = [];
  const line: Line = { late: null };
  const tell = (text: unknown): void => void tips.push(String(text));
  Object.assign(FloatTipsManager.instance, { addFloatTips: tell, addCustomTips: tell });
  connectGameState();
  Object.assign(globalThis, { WebSocket: joinedSocket(server, sent, refused, line) });
  NetManager.instance.connectToServer('');
  NetManager.instance.markLogin();
  NetManager.instance.markChatLogin();

  const named = moduleTable.flatMap(({ service }) => (service && service !== 'EmptyService' ? service : []));
  for (const name of [...(Object.keys(coreServices) as ServiceName[]), ...named])
    ServiceMgr.me.register(new serviceClasses[name]());
  let started = false;
  ServiceMgr.me.startup(null, () => {
    started = true;
  });
  if (!started) throw new Error(`${ServiceMgr.me.starting} does not start`);
  // Its announcement is read at once.
  serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', () =>
    serviceOf('ModuleOpenService').dispatchModuleOpen(),
  );
  MDispatchMgr.me.startUp();

  let now = getTimer();
  const frames = (count: number): void => {
    for (let i = 0; i < count; i++) EnterFrameDispatcher.instance.tick((now += FRAME_MS));
  };
  return {
    tips,
    sent,
    /** What the server says of the requests that it has refused. */
    refused,
    /** Moves what is seen, and nothing else. */
    frames,
    /** What the server answers to the work comes after `then`. */
    late(work: () => void, then: () => void): void {
      const late: (() => void)[] = [];
      line.late = late;
      work();
      line.late = null;
      if (late.length > 0) then();
      for (const arrive of late) arrive();
    },
    /** Time passes for the server and, frame by frame at its end, for the client. */
    wait(ms = 0): void {
      if (ms > 0) Clock.move(ms);
      ClockTimeDispatcher.instance.onEnterFrame();
      passTimers(Math.max(ms, SECONDS));
      now += ms;
      frames(FRAMES);
    },
  };
}

const MOST_PRESSES = 500;
/** Presses as long as there is a reason to; a press that changes nothing would go on for ever. */
export function pressWhile(due: () => boolean, press: () => void): void {
  for (let presses = 0; due(); presses++) {
    if (presses === MOST_PRESSES)
      throw new Error(`still due after ${presses} presses of ${press}; the server's last line: ${lastLine}`);
    press();
  }
}

interface Line {
  /** Messages that are held back. */
  late: (() => void)[] | null;
}
function joinedSocket(
  { uid, game }: ReturnType<typeof testGame>,
  sent: Frame[],
  refused: string[],
  line: Line,
) {
  return class {
    readonly readyState = 1;
    onmessage: ((event: { data: ArrayBuffer }) => void) | null = null;
    private readonly _line = {
      send: (frame: Frame) => {
        if (frame.seq !== NO_REPLY && frame.body.length >= 4 && new ByteReader(frame.body).readInt() < 0)
          refused.push(lastLine);
        const data = new Uint8Array(writeFrame(frame)).buffer;
        const arrive = (): void => this.onmessage?.({ data });
        if (line.late) line.late.push(arrive);
        else arrive();
      },
      close() {},
    };
    constructor() {
      game.connect(uid, this._line);
    }
    send(bytes: Uint8Array): void {
      const frame = readFrame(bytes);
      sent.push(frame);
      // Nobody answers web requests here.
      if (frame.kind === FrameKind.WEB) return;
      game.handle(uid, frame, this._line);
      game.store.commits.commit();
    }
    close(): void {}
  };
}
