import type { Reporter, TestModule } from 'vitest/node';

/** Reports the running test files to the parent process (tools/test.ts), which prints them if the tests take long. */
export default class RunningFiles implements Reporter {
  private readonly _files = new Set<string>();

  onTestModuleStart({ relativeModuleId }: TestModule): void {
    this._files.add(relativeModuleId);
    process.send!([...this._files]);
  }
  onTestModuleEnd({ relativeModuleId }: TestModule): void {
    this._files.delete(relativeModuleId);
    process.send!([...this._files]);
  }
}
