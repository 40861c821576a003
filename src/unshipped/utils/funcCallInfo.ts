// For deferred function calls.

/** A deferred call: function, `thisArg` and arguments. */
export class FuncCallInfo {
  private static readonly _callbackPool: FuncCallInfo[] = [];
  callback: ((...values: never[]) => unknown) | null = null;
  thisObj: unknown = null;
  params: unknown[] | null = null;

  static fromPool(
    callback: FuncCallInfo['callback'],
    thisObj: unknown = null,
    params: unknown[] | null = null,
  ): FuncCallInfo {
    return (FuncCallInfo._callbackPool.pop() ?? new FuncCallInfo()).reset(callback, thisObj, params);
  }
  static toPool(info: FuncCallInfo): void {
    info.clear();
    FuncCallInfo._callbackPool.push(info);
  }

  reset(callback: FuncCallInfo['callback'], thisObj: unknown = null, params: unknown[] | null = null): this {
    this.callback = callback;
    this.thisObj = thisObj;
    this.params = params;
    return this;
  }
  clear(): void {
    this.reset(null);
  }
  invoke(): unknown {
    return this.callback?.apply(this.thisObj, (this.params ?? []) as never[]);
  }
  equal(other: FuncCallInfo): boolean {
    return this.callback === other.callback;
  }
}
