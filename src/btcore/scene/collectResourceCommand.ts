// Brings everything that a battle needs into memory before its first tick: a script that came later would start at
// another moment in a replay.

import { reportError } from '../../framework/base/report';
import { BattleCommandBase } from './battleCommands';

export type BattleFileKind = 'json' | 'image';
/** Answers once for each file, at once when it has it. */
export type BattleFileLoader = (path: string, kind: BattleFileKind, done: (loaded: boolean) => void) => void;

let loader: BattleFileLoader | null = null;
/** Set by the side that can fetch files. Without it all of them count as loaded. */
export function setBattleFileLoader(next: BattleFileLoader | null): void {
  loader = next;
}

interface BattleFiles {
  campInfo?: Record<string, { roleInfoList?: SkillOwner[] }>;
  bgPath?: string;
  pathHandler?: (path: string) => string;
}
interface SkillOwner {
  skillInfo?: { skillInfoList?: { timelinePath?: string }[] };
}

export class CollectResourceCommand extends BattleCommandBase {
  private readonly _files = new Map<string, BattleFileKind>();
  private readonly _later = new Map<string, BattleFileKind>();

  override execute(): void {
    this.loadBattleUI();
    this.loadSkillTimelineAssets();
    this.loadBgAsset();
    this.startLoad();
  }
  protected loadBattleUI(): void {}
  protected loadSkillTimelineAssets(): void {
    for (const camp of Object.values(this.param.campInfo ?? {}))
      for (const role of camp.roleInfoList ?? [])
        for (const skill of role.skillInfo?.skillInfoList ?? [])
          if (skill.timelinePath) this.addGeneralAsset(skill.timelinePath, 'json');
  }
  protected loadBgAsset(): void {
    if (this.param.bgPath) this.addGeneralAsset(this.param.bgPath, 'image');
  }
  protected addGeneralAsset(path: string, kind: BattleFileKind): void {
    if (!this._later.has(path)) this._files.set(path, kind);
  }
  /** Fetched when the battle has begun; nobody waits for it. */
  protected addDelayAddAsset(path: string, kind: BattleFileKind): void {
    if (!this._files.has(path)) this._later.set(path, kind);
  }
  /** The share that has come. */
  protected onResLoaded(_progress: number): void {}

  private get param(): BattleFiles {
    return this.content.enterParam;
  }
  private fetch(path: string, kind: BattleFileKind, done: (loaded: boolean) => void): void {
    const { pathHandler } = this.param;
    if (loader) loader(pathHandler ? pathHandler(path) : path, kind, done);
    else done(true);
  }
  /** Without a script there is no fair fight; without the background there is only less to see. */
  private startLoad(): void {
    const total = this._files.size;
    let pending = total;
    let failed = false;
    const finish = (): void => {
      for (const [path, kind] of this._later) this.fetch(path, kind, () => {});
      this.success();
    };
    for (const [path, kind] of this._files)
      this.fetch(path, kind, (loaded) => {
        if (failed || this.hasDisposed()) return;
        if (!loaded && kind === 'json') {
          failed = true;
          this.fail(`no file ${path}`);
          return;
        }
        if (!loaded) reportError(`battle without ${path}`);
        pending--;
        this.onResLoaded((total - pending) / total);
        if (pending === 0) finish();
      });
    if (total === 0) finish();
  }
}
