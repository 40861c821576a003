import { waitForAll } from '../../base/waitForAll';

type Task = (done: () => void) => void;
type Callback = (() => void) | null;

interface TaskEntry {
  task: Task;
  state: 'new' | 'running' | 'finished';
  callbacks: (() => void)[];
}

const tasks = new Map<number, TaskEntry>();

/** Startup tasks that several steps need, and that run only once. */
export const SingletonTaskUtils = {
  registerTask(id: number, task: Task): void {
    tasks.set(id, { task, state: 'new', callbacks: [] });
  },
  /** Runs a task, unless it was started before. Calls back when it has finished. */
  doSingleTask(id: number, callback: Callback = null): void {
    const entry = tasks.get(id);
    if (!entry) throw new Error(`boot task ${id} is not registered`);
    if (entry.state === 'finished') {
      callback?.();
      return;
    }
    if (callback) entry.callbacks.push(callback);
    if (entry.state === 'running') return;
    entry.state = 'running';
    entry.task(() => {
      entry.state = 'finished';
      for (const callback of entry.callbacks.splice(0)) callback();
    });
  },
  /** Runs several tasks in parallel, each at most once. */
  doTask(ids: number[], callback: Callback = null): void {
    const onTaskDone = waitForAll(ids.length, () => callback?.());
    for (const id of ids) SingletonTaskUtils.doSingleTask(id, onTaskDone);
  },
};

export const BootTask = {
  SERVER_CFG: 0,
  LOGIN_VERSION: 1,
  MAIN_SCRIPT: 2,
  CONFIG_DATA: 3,
  BATTLE_CFG: 4,
} as const;
