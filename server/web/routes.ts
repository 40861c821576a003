// Requests before the game starts: login, zones, versions, announcements and client logs. They arrive over HTTP or the
// WebSocket.

import { createHash } from 'node:crypto';
import { HOUR_MS } from '../../src/base/dateUtil';
import { findNameError } from '../../src/data/nameValidation';
import type { LoginReply, WebReplies, ZoneInfo } from '../../src/protocol/webReplies';
import { type Accounts, constantTimeEquals } from '../accounts';
import { Clock } from '../clock';
import { getZones, NOTICE } from '../content';
import type { GameServer } from '../game';
import { logError, logLine } from '../log';
import { logLimitReached, subnetOf } from '../net/connectionFilter';
import { readRulesVersionFromPage } from '../pageVersions';
import type { Platform } from '../platform';
import { generateNames } from '../rules/common/names';
import { isPublic, type Settings } from '../settings';

/** Connection on which a login arrived. */
interface LoginSocket {
  bind(uid: number): void;
}

type RequestBody = Record<string, unknown>;
interface ClientInfo {
  address: string;
  socket: LoginSocket | null;
}
type Route<R = object> = (body: RequestBody, caller: ClientInfo) => R | Promise<R>;
type Routes = { [P in keyof WebReplies]: Route<WebReplies[P]> } & Record<string, Route>;

/** Reasons for a failed login, as the client knows them. */
const LoginCode = {
  BAD_TOKEN: -10001,
  NO_ZONE: -10002,
  ZONE_CLOSED: -10003,
  NO_SOCKET: -10004,
  NAME_REJECTED: -10008,
  TOO_MANY_NEW_PLAYERS: -10009,
  CLIENT_OUTDATED: -10010,
};
/** Number of free names that are suggested if the chosen one is taken. */
const NAME_SUGGESTIONS = 30;
/** Limit of new guests per hour and network. */
const MAX_NEW_GUESTS = 100;
/** Time in which repeated logins share one request to the platform. After that, the request is treated as lost. */
const PLATFORM_REQUEST_MS = 30_000;

export class WebRoutes {
  private readonly _routes: Routes = {
    'user/login.do': (body, caller) => this.login(body, caller),
    'user/version.do': ({ version }) => ({
      version: this.versionFor(version),
      message: this.isServerOutdated(version) ? '服务器还是旧版本，\n重新启动后就能进入。' : undefined,
      // Features that this server doesn't have.
      splitZone: '0',
      enableCertCheck: '0',
      weakCertCheckZones: '',
    }),
    'zone/getMine.do': (body) => this.getOwnZones(body),
    'zone/get.do': ({ startZoneId, endZoneId }) => ({
      zoneInfos: getZones().filter(
        ({ zoneId }) => zoneId >= Number(startZoneId) && zoneId <= Number(endZoneId),
      ),
    }),
    'notice/get.do': () => ({ notice: JSON.stringify(NOTICE) }),
    'client/log/error.do': (body) => this.log('client error', body),
    // Statistics are accepted, but not stored.
    'client/log/behavior.do': () => ({ result: 0 }),
    'client/douyin/actionReport.do': () => ({ result: 0 }),
  };

  private readonly _newGuestCounts = new Map<string, number>();
  private _countedHour = 0;
  /** Answers of the platform by request. */
  private readonly _platformAnswers = new Map<string, Promise<string | null>>();

  constructor(
    private readonly _accounts: Accounts,
    private readonly _game: GameServer,
    private readonly _settings: Settings,
  ) {}

  async handle(path: string, text: string, address: string, socket: LoginSocket | null): Promise<object> {
    const route = Object.hasOwn(this._routes, path) ? this._routes[path] : undefined;
    if (!route) {
      logLine('unknown web request', path);
      return { result: -1, message: 'unknown request' };
    }
    try {
      const body: unknown = text ? JSON.parse(text) : {};
      if (typeof body !== 'object' || body === null) throw new SyntaxError('not an object');
      return await route(body as RequestBody, { address, socket });
    } catch (error) {
      if (error instanceof SyntaxError) logLine('unreadable web request', path);
      else logError('web request', error, path);
      return { result: -1, message: 'bad request' };
    }
  }

  /** Returns the rules version that a page needs. Pages reload if they have another one. */
  private versionFor(clientVersion: unknown): string {
    // Pages of earlier releases don't send their version, but reload if the answer changes. The time always does.
    if (clientVersion === undefined) return String(Date.now());
    // Without a version, the server accepts every page.
    return this._settings.version ?? String(clientVersion);
  }

  /** Returns true if the game was rebuilt while the server was running, which still has the old rules. */
  private isServerOutdated(clientVersion: unknown): boolean {
    const { version } = this._settings;
    const isOutdated =
      version !== undefined && clientVersion !== version && clientVersion === readRulesVersionFromPage();
    if (isOutdated) logLine('outdated server', 'the game was rebuilt, restart the server');
    return isOutdated;
  }

  /** Returns the account whose credentials are in a request, or null if they are wrong. */
  private async accountOf(body: RequestBody): Promise<string | null> {
    const { username, token, sessionKey, _superLoginKey_, _superLoginPlatformKey_ } = body;
    const { superLoginKey, platform } = this._settings;
    // The master key logs in to any account.
    if (superLoginKey && _superLoginKey_ && constantTimeEquals(String(_superLoginKey_), superLoginKey))
      return String(_superLoginPlatformKey_ ?? '') || null;
    if (this._accounts.verifyToken(username, token)) return username;
    if (!platform) return null;
    // Check the session first, because the platform may accept the page's parameters only once.
    return this._accounts.verifySession(sessionKey) ?? this.askPlatform(platform, body);
  }
  /** Asks the platform once, although clients repeat a request until they get the response. */
  private askPlatform(platform: Platform, body: RequestBody): Promise<string | null> {
    // A hash, because the timer below keeps the key in memory, and strangers can send large requests.
    const key = createHash('sha256').update(JSON.stringify(body)).digest('base64');
    const previousAnswer = this._platformAnswers.get(key);
    if (previousAnswer) return previousAnswer;
    const answer = Promise.resolve(platform.accountOf(body));
    this._platformAnswers.set(key, answer);
    const forget = (): void => void this._platformAnswers.delete(key);
    setTimeout(forget, PLATFORM_REQUEST_MS).unref();
    // Forget refusals and errors, because the platform may accept the next attempt.
    answer.then((account) => account ?? forget(), forget);
    return answer;
  }

  private async login(body: RequestBody, { address, socket }: ClientInfo): Promise<LoginReply> {
    const { version } = this._settings;
    if (version && version !== body.version)
      return { result: LoginCode.CLIENT_OUTDATED, message: '游戏已更新，正在载入新版本…' };
    const account = await this.accountOf(body);
    if (!account) return { result: LoginCode.BAD_TOKEN, message: '账号校验失败' };
    if (!socket) return { result: LoginCode.NO_SOCKET, message: '连接已断开，正在重试' };
    const zone = this.chooseZone(body.subZoneId);
    if (!zone) return { result: LoginCode.NO_ZONE, message: '区服不存在' };
    if (zone.zoneStatus <= 0) return { result: LoginCode.ZONE_CLOSED, message: '区服维护中' };
    const { store } = this._game;
    let player = store.findPlayer(account, zone.zoneId);
    const isFirstLogin = !player;
    if (!player) {
      const name = String(body.nickname ?? '').trim();
      const refusal = this.refuseNewPlayer(account, name, address);
      if (refusal) return refusal;
      player = store.findByUid(this._game.createPlayer(account, zone.zoneId, name))!;
    }
    const { uid, createdAt } = player;
    socket.bind(uid);
    return {
      result: 0,
      message: '',
      subZoneId: zone.zoneId,
      // 0 means that the zone wasn't merged into another one.
      masterZoneId: zone.masterZoneId || zone.zoneId,
      userId: uid,
      userUID: uid,
      registTime: Clock.clampToNow(createdAt),
      isFirstLogin,
      ip: address,
    };
  }

  /** Returns why a player with this name can't be created, or null if it can. */
  private refuseNewPlayer(account: string, name: string, address: string): LoginReply | null {
    const { store } = this._game;
    if (findNameError(name) || store.findByName(name))
      return {
        result: LoginCode.NAME_REJECTED,
        message: '昵称不可用',
        names: generateNames(store, NAME_SUGGESTIONS),
      };
    if (isPublic(this._settings) && this._accounts.isGuest(account) && !this.allowNewGuest(address))
      return { result: LoginCode.TOO_MANY_NEW_PLAYERS, message: '新城主太多了，\n请一小时后再来。' };
    return null;
  }

  /** Limits the new guests of each network, because players are stored permanently. */
  private allowNewGuest(address: string): boolean {
    const hour = Math.floor(Date.now() / HOUR_MS);
    if (hour !== this._countedHour) this._newGuestCounts.clear();
    this._countedHour = hour;
    const subnet = subnetOf(address);
    const count = (this._newGuestCounts.get(subnet) ?? 0) + 1;
    this._newGuestCounts.set(subnet, count);
    if (count > MAX_NEW_GUESTS) logLimitReached('too many new guests', subnet);
    return count <= MAX_NEW_GUESTS;
  }

  /** Returns the chosen zone, by default the newest open one. */
  private chooseZone(id: unknown): ZoneInfo | undefined {
    if (id === undefined) return getZones().findLast(({ zoneStatus }) => zoneStatus > 0);
    return getZones().find(({ zoneId, zoneStatus }) => zoneId === Number(id) && zoneStatus >= 0);
  }

  /** Returns the zones in which the account has players, the last one first. */
  private async getOwnZones(body: RequestBody): Promise<WebReplies['zone/getMine.do']> {
    const account = await this.accountOf(body);
    const players = account ? this._game.store.findPlayersOf(account) : [];
    const mineZones = players.flatMap(({ zone, lastSeenAt }) => {
      const info = getZones().find(({ zoneId }) => zoneId === zone);
      return info ? [{ ...info, onlineTime: lastSeenAt }] : [];
    });
    return {
      // `lastZoneId` is the highest ID of all zones. The client requests the zones up to it.
      zoneResult: { lastZoneId: getZones().at(-1)!.zoneId, mineZones },
      sessionInfo: account && this._settings.platform ? this.sessionFor(account, body.sessionKey) : undefined,
    };
  }
  /** Returns the current session if it is valid, so that it isn't renewed and always expires. Else creates one. */
  private sessionFor(account: string, sessionKey: unknown): string {
    const isValid = this._accounts.verifySession(sessionKey) === account;
    return isValid ? String(sessionKey) : this._accounts.createSession(account);
  }

  private log(kind: string, body: RequestBody): object {
    logLine(kind, String(body.content));
    return { result: 0 };
  }
}
