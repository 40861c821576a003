import { getTimer } from '../../base/getTimer';
import { MD5 } from '../../base/md5';
import { setErrorSink } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import { UserInfo } from '../../protocol/records/userInfo';

/** Sends a log entry. Uses the socket if it is connected, otherwise an HTTP request. Ignores the response. */
export function postLog(path: string, content: object): void {
  try {
    const net = NetManager.instance;
    const message = { content: JSON.stringify(content) };
    if (net.connected) net.sendHttpLoginMsg(path, message);
    else net.sendHttpRequestJSON(path, message);
  } catch (error) {
    console.error(error);
  }
}

const DUPLICATE_WINDOW_MS = 1000;

/** Removes what differs between reports of the same error, and suppresses repeated ones. */
export const WebErrorFormatter = {
  MAX_MSG_LEN: 1000,
  _hashCache: new Map<string, number>(),

  /** Returns null if the same text was reported within the last second. */
  format(text: string | null | undefined): { hash: string; error: string } | null {
    try {
      const error = WebErrorFormatter.removeLineInfo(text ?? '').slice(0, WebErrorFormatter.MAX_MSG_LEN - 1);
      const hash = MD5.hex_md5(error);
      const lastSentAt = WebErrorFormatter.lastSendTime(hash);
      const isDuplicate = lastSentAt >= 0 && getTimer() - lastSentAt <= DUPLICATE_WINDOW_MS;
      if (isDuplicate) return null;
      WebErrorFormatter.markHadSend(hash);
      return { hash, error };
    } catch (error) {
      console.error(error);
      return null;
    }
  },

  /**
   * Removes the parts of a stack trace that differ between players or builds, so that equal errors look equal: the host
   * names of CDNs if there are any, otherwise all source positions, which are in brackets: "at run (main.js:1:20)".
   */
  removeLineInfo(text: string, openBracket = '(', closeBracket = ')'): string {
    if (UserInfo.cdnHosts?.length) {
      let result = text;
      for (const host of UserInfo.cdnHosts) result = result.replaceAll(host, '');
      return result;
    }
    return text
      .split(openBracket)
      .map((part) => part.slice(part.lastIndexOf(closeBracket) + 1))
      .join('');
  },
  lastSendTime(hash: string): number {
    return WebErrorFormatter._hashCache.get(hash) ?? -1;
  },
  markHadSend(hash: string): void {
    WebErrorFormatter._hashCache.set(hash, getTimer());
  },
};

/** Reports errors to the game's website and the console. Identical errors are reported at most once a second. */
export const Loggers = {
  error(title = '', error: unknown = undefined, channel = 'error'): void {
    // Without an error, the stack trace of this call shows where the report comes from.
    const source = error ?? new Error(title);
    const text = source instanceof Error ? (source.stack ?? source.message) : String(source);
    const report = WebErrorFormatter.format(text);
    if (!report) return;
    postLog('client/log/error.do', {
      title,
      channel,
      userUID: UserInfo.userUID,
      userId: UserInfo.userId,
      ...(error instanceof Error ? { message: error.message } : {}),
      stack: report,
    });
    console.error(`${title}|${text}`);
  },
};

/** Sends errors of the lower layers to `Loggers`, too. */
export function installErrorLog(): void {
  setErrorSink((title, error, channel) => Loggers.error(title, error, channel));
}
