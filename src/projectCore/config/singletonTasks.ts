type Task = (done: () => void) => void;
type Callback = (() => void) | null;

interface Entry {
  task: Task;
  state: 'new' | 'running' | 'finished';
  waiting: (() => void)[];
}

const tasks = new Map<number, Entry>();

/** Work of the start that several steps need and that runs once. */
export const SingletonTaskUtils = {
  registerTask(id: number, task: Task): void {
    tasks.set(id, { task, state: 'new', waiting: [] });
  },
  doSingleTask(id: number, callback: Callback = null): void {
    const entry = tasks.get(id);
    if (!entry) throw new Error(`boot task ${id} is not registered`);
    if (entry.state === 'finished') {
      callback?.();
      return;
    }
    if (callback) entry.waiting.push(callback);
    if (entry.state === 'running') return;
    entry.state = 'running';
    entry.task(() => {
      entry.state = 'finished';
      for (const call of entry.waiting.splice(0)) call();
    });
  },
  doTask(ids: number[], callback: Callback = null): void {
    let left = ids.length;
    if (left === 0) callback?.();
    for (const id of ids) {
      SingletonTaskUtils.doSingleTask(id, () => {
        if (--left === 0) callback?.();
      });
    }
  },
};

export const BootTask = {
  SERVER_CFG: 0,
  LOGIN_VERSION: 1,
  MAIN_SCRIPT: 2,
  CONFIG_DATA: 3,
  BATTLE_CFG: 4,
} as const;
