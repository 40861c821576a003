// The game's services, connected to the server's rules without a page or a network.

import { ByteReader } from '../../src/base/bytes';
import { ClockTimeDispatcher } from '../../src/base/clockTimeDispatcher';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { getTimer } from '../../src/base/getTimer';
import { type Frame, FrameKind, NO_REPLY, readFrame, writeFrame } from '../../src/base/socketFrames';
import { NetManager } from '../../src/framework/net/netManager';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { initGameState } from '../../src/game/boot/gameStateProviders';
import { MDispatchMgr } from '../../src/game/registry/mDispatchMgr';
import { coreServices, screenTable } from '../../src/game/registry/screenTable';
import { ServiceMgr, serviceOf } from '../../src/game/registry/serviceMgr';
import type { ServiceName } from '../../src/game/registry/serviceNames';
import { serviceClasses } from '../../src/game/services/serviceClasses';
import { Clock } from '../clock';
import { NOTICE } from '../content';
import { lastLine } from '../log';
import type { createTestGame } from './game';

/** All consequences of a change are visible after this many frames and ms. */
const SETTLE_FRAMES = 30;
const FRAME_MS = 16;
const SETTLE_MS = 12_000;

/**
 * Starts the services, once per process, because they are singletons. Requests and pushes are delivered
 * synchronously. Load the tables first. `passTimers` must advance timers by a number of ms.
 */
export function startServices(server: ReturnType<typeof createTestGame>, passTimers: (ms: number) => void) {
  const toasts: string[] = [];
  const rejected: string[] = [];
  const sent: Frame[] = [];
  const deliverImmediately = (arrive: () => void): void => arrive();
  /** Passes a message of the server to the client. `late` replaces it for a while. */
  let deliver = deliverImmediately;
  const addToast = (text: unknown): void => void toasts.push(String(text));
  Object.assign(FloatTipsManager.instance, { addFloatTips: addToast, addCustomTips: addToast });
  initGameState();
  // Listeners start at the time of the last frame.
  let now = getTimer();
  EnterFrameDispatcher.instance.tick(now);
  Object.assign(globalThis, {
    WebSocket: createSocketClass(server, sent, rejected, (arrive) => deliver(arrive)),
  });
  NetManager.instance.connectToServer('');
  NetManager.instance.markLogin();
  NetManager.instance.markChatLogin();

  registerServices();
  let started = false;
  ServiceMgr.me.startup(null, () => {
    started = true;
  });
  if (!started) throw new Error(`${ServiceMgr.me.startingServiceName} does not start`);
  const features = serviceOf('ModuleOpenService');
  const confirmAnnouncement = (): void => features.dispatchModuleOpen();
  features.on('SHOW_MODULE_OPEN', confirmAnnouncement);
  MDispatchMgr.me.startUp();

  const frames = (count: number): void => {
    for (let i = 0; i < count; i++) {
      now += FRAME_MS;
      EnterFrameDispatcher.instance.tick(now);
    }
  };
  return {
    toasts,
    sent,
    /** Log lines of rejected requests. */
    rejected,
    /** Advances animations only, not timers. */
    frames,
    /** Shows announcements of new features, which are confirmed immediately by default. */
    showAnnouncements: () => features.off('SHOW_MODULE_OPEN', confirmAnnouncement),
    /** Delays all responses to `work` until after `then`. */
    late(work: () => void, then: () => void): void {
      const delayedMessages: (() => void)[] = [];
      deliver = (arrive) => void delayedMessages.push(arrive);
      work();
      deliver = deliverImmediately;
      if (delayedMessages.length > 0) then();
      for (const arrive of delayedMessages) arrive();
    },
    /** Advances the time of server and client. The client renders some frames at the end. */
    wait(ms = 0): void {
      if (ms > 0) Clock.move(ms);
      ClockTimeDispatcher.instance.onEnterFrame();
      passTimers(Math.max(ms, SETTLE_MS));
      now += ms;
      frames(SETTLE_FRAMES);
    },
  };
}

function registerServices(): void {
  const serviceNames = Object.keys(coreServices) as ServiceName[];
  for (const { service } of screenTable)
    if (service && service !== 'StatelessService') serviceNames.push(service);
  for (const name of serviceNames) ServiceMgr.me.register(new serviceClasses[name]());
}

const MAX_REPETITIONS = 500;
/** Repeats an action while it is due. Throws if that doesn't end. */
export function repeatWhile(isDue: () => boolean, act: () => void): void {
  for (let count = 0; isDue(); count++) {
    if (count === MAX_REPETITIONS)
      throw new Error(`still due after ${count} times ${act}; the server's last line: ${lastLine}`);
    act();
  }
}

/** Returns true for replies with a negative result code. */
const isRejection = ({ seq, body }: Frame): boolean =>
  seq !== NO_REPLY && body.length >= 4 && new ByteReader(body).readInt() < 0;

/** Creates a replacement for `WebSocket` that passes messages directly to the server. */
function createSocketClass(
  { uid, game }: ReturnType<typeof createTestGame>,
  sent: Frame[],
  rejected: string[],
  deliver: (arrive: () => void) => void,
) {
  return class {
    readonly readyState = 1;
    onmessage: ((event: { data: ArrayBuffer }) => void) | null = null;
    private readonly _connection = {
      send: (frame: Frame) => {
        // The server has just logged the reason.
        if (isRejection(frame)) rejected.push(lastLine);
        const data = new Uint8Array(writeFrame(frame)).buffer;
        deliver(() => this.onmessage?.({ data }));
      },
      close() {},
    };
    constructor() {
      game.connect(uid, this._connection);
    }
    send(bytes: Uint8Array): void {
      const frame = readFrame(bytes);
      sent.push(frame);
      if (frame.kind === FrameKind.HTTP) {
        // The client retries web requests until a reply arrives. Only the request for the notice uses its contents.
        const reply = { notice: JSON.stringify(NOTICE) };
        this._connection.send({ ...frame, body: new TextEncoder().encode(JSON.stringify(reply)) });
        return;
      }
      game.handle(uid, frame, this._connection);
      game.store.transactions.commit();
    }
    close(): void {}
  };
}
