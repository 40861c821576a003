import type { ScriptNode, TimelineActionBase } from './actionBase';

export type ActionClass = new (node: ScriptNode<never>) => TimelineActionBase;

const builtInActions = new Map<string, ActionClass>();
const gameActions = new Map<string, ActionClass>();

/** Creates actions by type. Classes of the game override built-in ones. */
export const TimelineActionFactory = {
  buildAction(type: string, node: ScriptNode): TimelineActionBase {
    const Action = gameActions.get(type) ?? builtInActions.get(type);
    if (!Action) throw new Error(`unknown action "${type}"`);
    return new Action(node as ScriptNode<never>);
  },
  regAction(type: string, cls: ActionClass): void {
    gameActions.set(type, cls);
  },
  registerBuiltIn(type: string, cls: ActionClass): void {
    builtInActions.set(type, cls);
  },

  // All below is unused so far, meant for tools that check action types or replace all actions of the game.
  checkSupportActionType(type: string): boolean {
    return gameActions.has(type) || builtInActions.has(type);
  },
  clearGameCls(): void {
    gameActions.clear();
  },
};
