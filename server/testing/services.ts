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
import type { TestGame } from './game';

/** All consequences of a change are visible after this many frames and ms. */
const SETTLE_FRAMES = 30;
const FRAME_MS = 16;
const SETTLE_MS = 12_000;

/** Confirms the announcement of new features immediately. */
const confirmAnnouncement = (): void => serviceOf('ModuleOpenService').dispatchModuleOpen();

/** The client of a test's player. Requests are answered synchronously. */
export class TestClient {
  readonly toasts: string[] = [];
  /** All requests. */
  readonly sent: Frame[] = [];
  /** Log lines of rejected requests. */
  readonly rejected: string[] = [];
  /** Time of the last frame. */
  private _frameTime = getTimer();
  /** Messages of the server that `late` holds back. Null while messages arrive immediately. */
  private _delayedMessages: (() => void)[] | null = null;

  constructor(private readonly _passTimers: (ms: number) => void) {
    // Frame listeners start at the time of the last frame.
    EnterFrameDispatcher.instance.tick(this._frameTime);
  }

  /** Advances the time of server and client. The client renders some frames at the end. */
  wait(ms = 0): void {
    if (ms > 0) Clock.move(ms);
    ClockTimeDispatcher.instance.onEnterFrame();
    this._passTimers(Math.max(ms, SETTLE_MS));
    this._frameTime += ms;
    this.frames(SETTLE_FRAMES);
  }
  /** Advances animations only, not timers. */
  frames(count: number): void {
    for (let i = 0; i < count; i++) {
      this._frameTime += FRAME_MS;
      EnterFrameDispatcher.instance.tick(this._frameTime);
    }
  }

  /** Runs `work`, and `meanwhile` before the responses arrive. Skips `meanwhile` if `work` has sent nothing. */
  late(work: () => void, meanwhile: () => void): void {
    const delayedMessages: (() => void)[] = [];
    this._delayedMessages = delayedMessages;
    work();
    this._delayedMessages = null;
    if (delayedMessages.length > 0) meanwhile();
    for (const deliver of delayedMessages) deliver();
  }
  /** Called with each message of the server. */
  receive(deliver: () => void): void {
    if (this._delayedMessages) this._delayedMessages.push(deliver);
    else deliver();
  }

  /** Shows announcements of new features, which are confirmed immediately by default. */
  showAnnouncements(): void {
    serviceOf('ModuleOpenService').off('SHOW_MODULE_OPEN', confirmAnnouncement);
  }
}

/**
 * Starts the services, once per process, because they are singletons. Load the tables first. `passTimers` must advance timers
 * by a number of ms.
 */
export function startServices(server: TestGame, passTimers: (ms: number) => void): TestClient {
  const client = new TestClient(passTimers);
  const addToast = (text: unknown): void => void client.toasts.push(String(text));
  Object.assign(FloatTipsManager.instance, { addFloatTips: addToast, addCustomTips: addToast });
  initGameState();
  // Services request their data when they start, so connect first.
  connect(server, client);
  startRegisteredServices();
  serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', confirmAnnouncement);
  // Drops the events that the services have queued while they started.
  MDispatchMgr.me.startUp();
  return client;
}

function connect(server: TestGame, client: TestClient): void {
  Object.assign(globalThis, { WebSocket: createSocketClass(server, client) });
  NetManager.instance.connectToServer('');
  NetManager.instance.markLogin();
  NetManager.instance.markChatLogin();
}

function startRegisteredServices(): void {
  const serviceNames = Object.keys(coreServices) as ServiceName[];
  for (const { service } of screenTable)
    if (service && service !== 'StatelessService') serviceNames.push(service);
  for (const name of serviceNames) ServiceMgr.me.register(new serviceClasses[name]());
  let hasStarted = false;
  ServiceMgr.me.startup(null, () => {
    hasStarted = true;
  });
  if (!hasStarted) throw new Error(`${ServiceMgr.me.startingServiceName} does not start`);
}

/** Returns true for replies with a negative result code. */
const isRejection = ({ seq, body }: Frame): boolean =>
  seq !== NO_REPLY && body.length >= 4 && new ByteReader(body).readInt() < 0;

/** Creates a replacement for `WebSocket` that passes messages directly to the server. */
function createSocketClass({ uid, game }: TestGame, client: TestClient) {
  return class {
    readonly readyState = 1;
    onmessage: ((event: { data: ArrayBuffer }) => void) | null = null;
    private readonly _connection = {
      send: (frame: Frame) => {
        // The server has just logged the reason.
        if (isRejection(frame)) client.rejected.push(lastLine);
        const data = new Uint8Array(writeFrame(frame)).buffer;
        client.receive(() => this.onmessage?.({ data }));
      },
      close() {},
    };
    constructor() {
      game.connect(uid, this._connection);
    }
    send(bytes: Uint8Array): void {
      const frame = readFrame(bytes);
      client.sent.push(frame);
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

const MAX_REPETITIONS = 500;
/** Repeats an action while it is due. Throws if that doesn't end. */
export function repeatWhile(isDue: () => boolean, act: () => void): void {
  for (let count = 0; isDue(); count++) {
    if (count === MAX_REPETITIONS)
      throw new Error(`still due after ${count} times ${act}; the server's last line: ${lastLine}`);
    act();
  }
}
